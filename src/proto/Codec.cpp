#include "proto/Codec.h"

#include <google/protobuf/descriptor.h>
#include <google/protobuf/message.h>
#include <google/protobuf/wire_format_lite.h>

#include <array>
#include <charconv>
#include <cstdint>
#include <memory>
#include <mutex>
#include <unordered_map>
#include <unordered_set>
#include <vector>

namespace proto {

namespace {

using google::protobuf::Descriptor;
using google::protobuf::EnumDescriptor;
using google::protobuf::FieldDescriptor;
using google::protobuf::Message;
using google::protobuf::internal::WireFormatLite;

constexpr int MOST_NESTED = 64;

// What the scan must know of a message type, indexed by field number.
struct TypePlan {
    struct Field {
        const FieldDescriptor* descriptor = nullptr; // Null for a number that the type doesn't have.
        const TypePlan* message = nullptr;
        bool isSingle = false;
        bool isPackable = false;
        WireFormatLite::WireType wireType = WireFormatLite::WIRETYPE_VARINT;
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
    static const TypePlan& make(
        const Descriptor* type, std::unordered_map<const Descriptor*, std::unique_ptr<TypePlan>>& plans) {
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
            made.fields[size_t(field->number())] = {field, isMessage ? &make(field->message_type(), plans) : nullptr,
                !field->is_repeated(), field->is_packable(),
                WireFormatLite::WireTypeForFieldType(static_cast<WireFormatLite::FieldType>(field->type()))};
        }
        return made;
    }
};

// Looks over the bytes before the library reads them: it would quietly take the last of two values.
class Scan {
public:
    /// Empty when the bytes may be read.
    std::string run(std::string_view bytes, const TypePlan& plan) {
        const auto* begin = reinterpret_cast<const uint8_t*>(bytes.data());
        scanMessage(begin, begin + bytes.size(), plan, 0);
        return std::move(_error);
    }

    /// There are fields that the message type doesn't have.
    bool hasForeignFields() const { return _hasForeignFields; }

private:
    bool fail(std::string error) {
        _error = std::move(error);
        return false;
    }

    // What ends too early is told by what it is a part of.
    bool failAtEnd(int depth) { return fail(depth > 0 ? "Invalid nested message" : "The data ends too early"); }

    static bool readNumber(const uint8_t*& at, const uint8_t* end, uint64_t& value) {
        if (at < end && *at < 0x80) [[likely]] {
            value = *at++;
            return true;
        }
        value = 0;
        for (int shift = 0; shift < 70 && at < end; shift += 7) {
            const uint8_t byte = *at++;
            value |= uint64_t(byte & 0x7F) << shift;
            if (byte < 0x80)
                return true;
        }
        return false;
    }

    bool scanMessage(const uint8_t* at, const uint8_t* end, const TypePlan& plan, int depth) {
        if (depth > MOST_NESTED)
            return fail("Messages are nested too deep");
        std::array<uint64_t, 4> seen{}; // Field numbers end below 256.
        while (at < end) {
            uint64_t key = 0;
            if (!readNumber(at, end, key))
                return failAtEnd(depth);
            const auto wireType = unsigned(key & 7);
            const uint64_t number = uint32_t(key) >> 3;
            const auto* field =
                number < plan.fields.size() && plan.fields[number].descriptor ? &plan.fields[number] : nullptr;
            if (field && field->isSingle) {
                auto& bits = seen[number / 64];
                const uint64_t bit = uint64_t(1) << (number % 64);
                if (bits & bit)
                    return fail("Bad data format: " + plan.descriptor->name() + "." +
                                field->descriptor->camelcase_name() + " cannot be set twice.");
                bits |= bit;
            }
            if (!scanValue(at, end, wireType, field, depth))
                return false;
        }
        return true;
    }

    bool scanValue(const uint8_t*& at, const uint8_t* end, unsigned wireType, const TypePlan::Field* field, int depth) {
        const bool isPacked = field && field->isPackable && wireType == WireFormatLite::WIRETYPE_LENGTH_DELIMITED;
        if (!field || (wireType != field->wireType && !isPacked))
            _hasForeignFields = true;

        uint64_t size = 0;
        switch (wireType) {
        case WireFormatLite::WIRETYPE_VARINT:
            return readNumber(at, end, size) || failAtEnd(depth);
        case WireFormatLite::WIRETYPE_FIXED64:
            size = 8;
            break;
        case WireFormatLite::WIRETYPE_FIXED32:
            size = 4;
            break;
        case WireFormatLite::WIRETYPE_LENGTH_DELIMITED:
            if (!readNumber(at, end, size))
                return failAtEnd(depth);
            if (size > uint64_t(end - at) && (isPacked || (field && field->message)))
                return fail("Invalid message length: " + std::to_string(size));
            break;
        default:
            return fail("Invalid wire type: " + std::to_string(wireType));
        }
        if (size > uint64_t(end - at))
            return failAtEnd(depth);
        const auto* begin = at;
        at += size;
        if (isPacked)
            return scanPacked(begin, at, *field);
        return wireType != WireFormatLite::WIRETYPE_LENGTH_DELIMITED || !field || !field->message ||
               scanMessage(begin, at, *field->message, depth + 1);
    }

    bool scanPacked(const uint8_t* begin, const uint8_t* end, const TypePlan::Field& field) {
        const bool endsWithAValue = field.wireType == WireFormatLite::WIRETYPE_FIXED32 ? (end - begin) % 4 == 0
                                                                                       : begin == end || end[-1] < 0x80;
        return endsWithAValue || fail("Invalid packed repeated data");
    }

    std::string _error;
    bool _hasForeignFields = false;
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
                access->SetFloat(&message, field, field->default_value_float());
                break;
            default:
                access->SetString(&message, field, "");
                break;
            }
        }
    }
}

const FieldDescriptor* fieldNamed(const std::string& name) {
    return google::protobuf::DescriptorPool::generated_pool()->FindFieldByName(name);
}

// Whoever has one of these can enter an account, or speak to its device.
bool isCredential(const FieldDescriptor* field) {
    static const std::unordered_set<const FieldDescriptor*> credentials{
        fieldNamed("proto.auth.loginByDevice.Request.key_string"),
        fieldNamed("proto.auth.loginSocial.Request.auth_hash"),
        fieldNamed("proto.auth.loginSocial.Request.auth_hash_base"),
        fieldNamed("proto.auth.registerSocial.Request.auth_hash"),
        fieldNamed("proto.auth.registerSocial.Request.auth_hash_base"),
        fieldNamed("proto.auth.registerByDevice.Response.key_string"),
        fieldNamed("proto.auth.LoginResponse.session_id"),
        fieldNamed("proto.auth.generateMergeKey.Response.merge_key"),
        fieldNamed("proto.auth.getUserIdByMergeKey.Request.merge_key"),
        fieldNamed("proto.auth.mergeTwoAccounts.Request.merge_key"),
        fieldNamed("proto.services.sendPushToken.Request.push_token"),
    };
    return credentials.contains(field);
}

// The few fields whose numbers have names. They are declared as numbers, so that values without a name arrive too.
const EnumDescriptor* enumerationOf(const FieldDescriptor* field) {
    const auto valuesNamed = [](const std::string& name) {
        return google::protobuf::DescriptorPool::generated_pool()->FindEnumTypeByName(name);
    };
    static const std::unordered_map<const FieldDescriptor*, const EnumDescriptor*> enumerations{
        {fieldNamed("proto.combat.adminCombatAction.Request.action"),
            valuesNamed("proto.combat.adminCombatAction.request.ActionType.Value")},
        {fieldNamed("proto.combat.GameInfo.attack_place"), valuesNamed("proto.combat.AttackPlace.Value")},
        {fieldNamed("proto.combat.PlayerInfo.state"), valuesNamed("proto.combat.playerInfo.State.Value")},
        {fieldNamed("proto.combat.PlayerChanges.state"), valuesNamed("proto.combat.playerInfo.State.Value")},
        {fieldNamed("proto.combat.GameOverEvent.combat_type"),
            valuesNamed("proto.combat.gameOverEvent.CombatType.Value")},
    };
    const auto found = enumerations.find(field);
    return found == enumerations.end() ? nullptr : found->second;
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
            writeInt(field, isOne ? access->GetInt32(message, field) : access->GetRepeatedInt32(message, field, index));
            break;
        case FieldDescriptor::CPPTYPE_UINT32:
            _text += std::to_string(
                isOne ? access->GetUInt32(message, field) : access->GetRepeatedUInt32(message, field, index));
            break;
        case FieldDescriptor::CPPTYPE_BOOL:
            _text += access->GetBool(message, field) ? "true" : "false";
            break;
        case FieldDescriptor::CPPTYPE_FLOAT:
            writeFloat(isOne ? access->GetFloat(message, field) : access->GetRepeatedFloat(message, field, index));
            break;
        case FieldDescriptor::CPPTYPE_MESSAGE:
            _text += '{';
            writeFields(isOne ? access->GetMessage(message, field) : access->GetRepeatedMessage(message, field, index));
            _text += '}';
            break;
        default:
            if (_isMasked && isCredential(field))
                _text += "***";
            else
                writeString(
                    isOne ? access->GetString(message, field) : access->GetRepeatedString(message, field, index));
            break;
        }
    }

    void writeInt(const FieldDescriptor* field, int value) {
        const auto* values = enumerationOf(field);
        const auto* constant = values ? values->FindValueByNumber(value) : nullptr;
        _text += constant ? constant->name() : std::to_string(value);
    }

    void writeFloat(float value) {
        std::array<char, 32> digits; // The shortest text of this very number: other numbers have other texts.
        const auto end = std::to_chars(digits.data(), digits.data() + digits.size(), value);
        _text.append(digits.data(), end.ptr);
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
    Scan scan;
    std::string error = scan.run(bytes, TypePlan::of(message.GetDescriptor()));
    if (!error.empty())
        return error;
    if (!message.ParsePartialFromArray(bytes.data(), int(bytes.size())))
        return "The data can't be read";
    if (scan.hasForeignFields())
        message.DiscardUnknownFields(); // Or they would travel on when the message is written again.
    return "";
}

std::string Codec::toText(const Message& message, Credentials credentials) {
    return TextWriter(credentials).write(message);
}

} // namespace proto
