#include "game/connection/ClientCommand.h"

#include "corelib/Logger.h"
#include "game/connection/ConnectionConsts.h"
#include "platform/Error.h"
#include "platform/Guard.h"
#include "proto/Codec.h"
#include "proto/ErrorCode.h"
#include "proto/Names.h"
#include "proto/common.pb.h"

namespace game::connection {

ClientCommand::ClientCommand(int moduleId, int commandId, std::shared_ptr<Message> message)
    : _moduleId(moduleId), _commandId(commandId), _commandNumber(nextNumber()),
      _uniqName(proto::Names::command(moduleId, commandId)) {
    if (message) {
        // As it is now: the sender may use the message again.
        _bytes = proto::Codec::encode(*message);
        _logText = proto::Codec::toText(*message);
    }
}

ClientCommand::~ClientCommand() = default;

uint32_t ClientCommand::nextNumber() {
    static uint32_t lastNumber = 0; // 0 marks events and never goes out.
    return ++lastNumber;
}

void ClientCommand::setCallback(AnswerCallback callback, const Message& answerClass) {
    _answerCallback = std::move(callback);
    _answerClass = &answerClass;
}

bool ClientCommand::isDuplicateWith(const ClientCommand& other) const {
    return _moduleId == other._moduleId && _commandId == other._commandId && _bytes == other._bytes;
}

void ClientCommand::takeWish(const ClientCommand& equal) {
    _answerCallback = equal._answerCallback;
    _answerClass = equal._answerClass;
    isOptional = equal.isOptional;
}

bool ClientCommand::answer(const std::string& content) {
    const Message& answerClass = _answerClass ? *_answerClass : proto::common::EmptyResponse::default_instance();
    const std::unique_ptr<Message> message(answerClass.New());
    const std::string error = proto::Codec::decode(content, *message);
    bool isSound = error.empty();
    if (isSound) {
        corelib::Logger::logInfo(
            ConnectionConsts::TAG_RESPONSE, _uniqName + "\ncommand: " + std::to_string(_commandNumber) +
                                                "\nmessage: " + proto::Codec::toText(*message) + "\n");
    } else {
        platform::Guard::run([&] { throw platform::Error(_uniqName + ": " + error); });
        message->Clear();
        proto::ErrorCode::set(*message, UNREADABLE);
    }
    _errorCode = isSound ? proto::ErrorCode::of(*message) : UNREADABLE;
    isSound &= platform::Guard::run([&] { _answerCallback(*message, *this); });
    for (const auto& duplicate : std::exchange(_duplicates, {}))
        isSound &= duplicate->answer(content);
    return isSound;
}

} // namespace game::connection
