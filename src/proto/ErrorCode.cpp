#include "proto/ErrorCode.h"

#include <google/protobuf/message.h>

namespace proto {

namespace {

const google::protobuf::FieldDescriptor* findField(const google::protobuf::Message& answer) {
    for (const char* name : {"error_code", "error", "regen_backtimer"})
        if (const auto* field = answer.GetDescriptor()->FindFieldByName(name))
            return field;
    return nullptr;
}

} // namespace

int ErrorCode::of(const google::protobuf::Message& answer) {
    const auto* field = findField(answer);
    return field ? answer.GetReflection()->GetInt32(answer, field) : 0;
}

void ErrorCode::set(google::protobuf::Message& answer, int code) {
    if (const auto* field = findField(answer))
        answer.GetReflection()->SetInt32(&answer, field, code);
}

} // namespace proto
