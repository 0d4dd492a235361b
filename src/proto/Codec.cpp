#include "proto/Codec.h"

#include <array>
#include <cstdint>
#include <google/protobuf/descriptor.h>
#include <google/protobuf/message.h>
#include <memory>
#include <mutex>
#include <unordered_map>
#include <unordered_set>
#include <vector>

namespace proto {

namespace {

using google::protobuf::Descriptor;
using google::protobuf::FieldDescriptor;
using google::protobuf::Message;

constexpr int MOST_NESTED = 64;

// What the scan must know of a message type, indexed by field number.
struct TypePlan {
    struct Field {
        bool isKnown = false;
        bool isSingle = false;
        bool isPackable = false;
        const TypePlan* message = nullptr;
        const FieldDescriptor* descriptor = nullptr;
    };
    std::vector<Field> fields;
    const Descriptor* descriptor = nullptr;

    static const TypePlan& of(const Descriptor* type) {
        static std::mutex mutex; // The dictionary is read on a worker.
        static std::unordered_map<const Descriptor*, std::unique_ptr<TypePlan>> plans;
        const std::scoped_lock lock(mutex);
        return make(type, plans);
    }

private:
    static const TypePlan& make(const Descriptor* type,
                                std::unordered_map<const Descriptor*, std::unique_ptr<TypePlan>>& plans) {
        auto& plan = plans[type];
        if (plan)
            return *plan;
        plan = std::make_unique<TypePlan>();
        auto& made = *plan; // The map may grow meanwhile; what it points to stays.
        made.descriptor = type;
        for (int i = 0; i < type->field_count(); ++i) {
            const auto* field = type->field(i);
            if (made.fields.size() <= size_t(field->number()))
                made.fields.resize(size_t(field->number()) + 1);
            const bool isMessage = field->type() == FieldDescriptor::TYPE_MESSAGE;
            made.fields[size_t(field->number())] = {true, !field->is_repeated(), field->is_packable(),
                                                    isMessage ? &make(field->message_type(), plans) : nullptr, field};
        }
        return made;
    }
};

// Looks over the bytes before the library reads them: it would quietly take the last of two values.
class Scan {
public:
    std::string run(std::string_view bytes, const TypePlan& plan) {
        scanMessage(reinterpret_cast<const uint8_t*>(bytes.data()),
                    reinterpret_cast<const uint8_t*>(bytes.data()) + bytes.size(), plan, 0);
        return std::move(_error);
    }

private:
    bool fail(std::string error) {
        _error = std::move(error);
        return false;
    }

    bool readNumber(const uint8_t*& at, const uint8_t* end, uint64_t& value) {
        if (at < end && *at < 0x80) [[likely]] {
            value = *at++;
            return true;
        }
        value = 0;
        for (int shift = 0; shift < 70; shift += 7) {
            if (at == end)
                return fail("The data ends too early");
            const uint8_t byte = *at++;
            value |= uint64_t(byte & 0x7F) << (shift & 63);
            if (byte < 0x80)
                return true;
        }
        return fail("A number is too long");
    }

    bool scanMessage(const uint8_t* at, const uint8_t* end, const TypePlan& plan, int depth) {
        if (depth > MOST_NESTED)
            return fail("Messages are nested too deep");
        std::array<uint64_t, 4> seen{}; // Field numbers end at 255.
        while (at < end) {
            uint64_t key = 0;
            if (!readNumber(at, end, key))
                return false;
            const auto kind = unsigned(key & 7);
            const uint64_t number = uint32_t(key) >> 3;
            const auto* field = number < plan.fields.size() && plan.fields[number].isKnown ? &plan.fields[number] : nullptr;
            if (field && field->isSingle) {
                auto& bits = seen[number / 64 % 4];
                const uint64_t bit = uint64_t(1) << (number % 64);
                if (bits & bit)
                    return fail("Bad data format: " + plan.descriptor->name() + "." + field->descriptor->camelcase_name() +
                                " cannot be set twice.");
                bits |= bit;
            }
            if (!scanValue(at, end, kind, field, depth))
                return false;
        }
        return true;
    }

    bool scanValue(const uint8_t*& at, const uint8_t* end, unsigned kind, const TypePlan::Field* field, int depth) {
        uint64_t size = 0;
        switch (kind) {
        case 0:
            return readNumber(at, end, size);
        case 1:
            size = 8;
            break;
        case 5:
            size = 4;
            break;
        case 2:
            if (!readNumber(at, end, size))
                return false;
            if (size > uint64_t(end - at))
                return fail("Invalid message length: " + std::to_string(size));
            if (field && field->message && !scanMessage(at, at + size, *field->message, depth + 1))
                return false;
            break;
        default:
            return fail("Invalid wire type: " + std::to_string(kind));
        }
        if (size > uint64_t(end - at))
            return fail("The data ends too early");
        at += size;
        return true;
    }

    std::string _error;
};

void setRequiredFields(Message& message) {
    const auto* type = message.GetDescriptor();
    const auto* access = message.GetReflection();
    for (int i = 0; i < type->field_count(); ++i) {
        const auto* field = type->field(i);
        const bool isMessage = field->type() == FieldDescriptor::TYPE_MESSAGE;
        if (field->is_repeated()) {
            for (int k = 0; isMessage && k < access->FieldSize(message, field); ++k)
                setRequiredFields(*access->MutableRepeatedMessage(&message, field, k));
            continue;
        }
        const bool isSet = access->HasField(message, field);
        if (isMessage) {
            if (isSet || field->is_required())
                setRequiredFields(*access->MutableMessage(&message, field));
        } else if (!isSet && field->is_required()) {
            switch (field->cpp_type()) {
            case FieldDescriptor::CPPTYPE_INT32:
                access->SetInt32(&message, field, 0);
                break;
            case FieldDescriptor::CPPTYPE_UINT32:
                access->SetUInt32(&message, field, 0);
                break;
            case FieldDescriptor::CPPTYPE_BOOL:
                access->SetBool(&message, field, false);
                break;
            case FieldDescriptor::CPPTYPE_FLOAT:
                access->SetFloat(&message, field, 0);
                break;
            default:
                access->SetString(&message, field, "");
                break;
            }
        }
    }
}

// Whoever has one of these can enter an account.
bool isCredential(const FieldDescriptor& field) {
    static const std::unordered_set<std::string> names{
        "proto.auth.loginByDevice.Request.key_string",     "proto.auth.loginSocial.Request.auth_hash",
        "proto.auth.loginSocial.Request.auth_hash_base",   "proto.auth.registerSocial.Request.auth_hash",
        "proto.auth.registerSocial.Request.auth_hash_base", "proto.auth.registerByDevice.Response.key_string",
        "proto.auth.LoginResponse.session_id",             "proto.auth.generateMergeKey.Response.merge_key",
        "proto.auth.getUserIdByMergeKey.Request.merge_key", "proto.auth.mergeTwoAccounts.Request.merge_key",
        "proto.services.sendPushToken.Request.push_token",
    };
    return names.contains(field.full_name());
}

class TextWriter {
public:
    explicit TextWriter(Codec::Credentials credentials) : _isMasked(credentials == Codec::Credentials::MASKED) {}

    std::string write(const Message& message) {
        writeFields(message);
        return std::move(_text);
    }

private:
    void writeFields(const Message& message) {
        const auto* type = message.GetDescriptor();
        const auto* access = message.GetReflection();
        bool isFirst = true;
        for (int i = 0; i < type->field_count(); ++i) {
            const auto* field = type->field(i);
            const int count = field->is_repeated() ? access->FieldSize(message, field) : 0;
            if (field->is_repeated() ? count == 0 : !field->is_required() && !access->HasField(message, field))
                continue;
            if (!std::exchange(isFirst, false))
                _text += ' ';
            _text += field->name();
            if (!field->is_repeated()) {
                if (field->type() != FieldDescriptor::TYPE_MESSAGE)
                    _text += ':';
                writeValue(message, field, -1);
                continue;
            }
            _text += ":[";
            for (int k = 0; k < count; ++k) {
                if (k > 0)
                    _text += ',';
                writeValue(message, field, k);
            }
            _text += ']';
        }
    }

    void writeValue(const Message& message, const FieldDescriptor* field, int index) {
        const auto* access = message.GetReflection();
        const bool isOne = index < 0;
        switch (field->cpp_type()) {
        case FieldDescriptor::CPPTYPE_INT32:
            _text += std::to_string(isOne ? access->GetInt32(message, field) : access->GetRepeatedInt32(message, field, index));
            break;
        case FieldDescriptor::CPPTYPE_UINT32:
            _text += std::to_string(isOne ? access->GetUInt32(message, field) : access->GetRepeatedUInt32(message, field, index));
            break;
        case FieldDescriptor::CPPTYPE_BOOL:
            _text += access->GetBool(message, field) ? "true" : "false";
            break;
        case FieldDescriptor::CPPTYPE_FLOAT:
            _text += std::to_string(isOne ? access->GetFloat(message, field) : access->GetRepeatedFloat(message, field, index));
            break;
        case FieldDescriptor::CPPTYPE_MESSAGE:
            _text += '{';
            writeFields(isOne ? access->GetMessage(message, field) : access->GetRepeatedMessage(message, field, index));
            _text += '}';
            break;
        default:
            if (_isMasked && isCredential(*field))
                _text += "***";
            else
                writeString(isOne ? access->GetString(message, field) : access->GetRepeatedString(message, field, index));
            break;
        }
    }

    void writeString(const std::string& value) {
        constexpr std::string_view SPECIAL = "\a\b\f\n\r\t\v\\'\"";
        constexpr std::string_view LETTERS = "abfnrtv\\'\"";
        _text += '"';
        for (const char c : value) {
            const size_t place = SPECIAL.find(c);
            if (place == std::string_view::npos) {
                _text += c;
            } else {
                _text += '\\';
                _text += LETTERS[place];
            }
        }
        _text += '"';
    }

    bool _isMasked;
    std::string _text;
};

} // namespace

std::string Codec::encode(Message& message) {
    setRequiredFields(message);
    return message.SerializePartialAsString();
}

std::string Codec::decode(std::string_view bytes, Message& message) {
    message.Clear();
    std::string error = Scan().run(bytes, TypePlan::of(message.GetDescriptor()));
    if (error.empty() && !message.ParsePartialFromArray(bytes.data(), int(bytes.size())))
        error = "The data can't be read";
    return error;
}

std::string Codec::toText(const Message& message, Credentials credentials) { return TextWriter(credentials).write(message); }

} // namespace proto
