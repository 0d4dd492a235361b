#pragma once

namespace google::protobuf {
class Message;
}

namespace proto {

/// Answers say that they refuse by a number below 0, in a field that is not called alike everywhere.
class ErrorCode {
public:
    /// 0 where the answer has no such field.
    static int of(const google::protobuf::Message& answer);
    static void set(google::protobuf::Message& answer, int code);
};

} // namespace proto
