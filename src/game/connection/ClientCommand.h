#pragma once

#include "platform/Callback.h"

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace google::protobuf {
class Message;
}

namespace game::connection {

using google::protobuf::Message;

class ClientCommand;

/// Gets the answer, decoded into the class that was asked for; handlers may name that class and keep what is in it:
/// `void showBalance(proto::main::getBalance::Response& answer)`.
using AnswerCallback = platform::Callback<void(Message& answer, ClientCommand& command)>;

/// What becomes of a command when the line breaks before its answer.
enum class CommandKind {
    WISH,       ///< It goes out again under its number, and so is done once.
    REFRESHING, ///< It asks how things stand, and does so anew.
    LOGIN,      ///< It ends with the line, as all that is asked before there is a session. The next line has its own.
    KEEP_ALIVE, ///< It ends with the line.
};

/// One command on its way to the server and back.
class ClientCommand {
public:
    /// Without a message the command's id is all that travels.
    ClientCommand(int moduleId, int commandId, std::shared_ptr<Message> message = nullptr);
    ~ClientCommand();

    /// Answers of other classes than this are never seen.
    template <class Answer>
    void setCallback(AnswerCallback callback) {
        setCallback(std::move(callback), Answer::default_instance());
    }
    void setCallback(AnswerCallback callback, const Message& answerClass);

    int moduleId() const { return _moduleId; }
    int commandId() const { return _commandId; }
    /// Counts all commands of the process from 1; it stays when the command is sent again.
    uint32_t commandNumber() const { return _commandNumber; }
    /// "GetBalance", for logs and reports.
    const std::string& uniqName() const { return _uniqName; }
    /// The message in one line, without secrets.
    const std::string& logText() const { return _logText; }
    std::string encodedMessage() const { return _bytes; }

    bool isDuplicateWith(const ClientCommand& other) const;
    bool isRefreshing() const { return kind == CommandKind::REFRESHING; }
    bool endsWithLine() const { return kind == CommandKind::LOGIN || kind == CommandKind::KEEP_ALIVE; }
    /// It was sent before anybody wished for it: whoever does now gets its answer.
    void takeWish(const ClientCommand& equal);
    /// What it was answered, if it was, is old by now.
    void askAnew() { _commandNumber = nextNumber(); }
    /// An equal command: it is sent once, and both callers get the answer.
    void join(std::shared_ptr<ClientCommand> duplicate) { _duplicates.push_back(std::move(duplicate)); }

    /// Decodes the answer for everybody who waits for it. An error of one is reported and does not reach the others.
    /// What can't be read reaches them as a refusal. False when anything went wrong.
    bool answer(const std::string& content);

    /// No code of the server's: who asked takes it for a refusal that has no name. It has been reported already.
    static constexpr int UNREADABLE = -1000;
    /// Below 0 the answer was a refusal, or could not be read.
    int errorCode() const { return _errorCode; }

    // Whoever asks may say:
    /// Nobody waits for its answer, and no line is given up for it.
    bool isOptional = false;
    /// Equal ones are not one: what was wished between them has undone the first.
    bool countsEachTime = false;

    // The connection notes:
    CommandKind kind = CommandKind::WISH;
    /// Goes before those that are not.
    bool isUrgent = false;
    int64_t sentAt = 0;
    /// A line on which all else went well was given up for its answer.
    bool wasMissed = false;

private:
    static uint32_t nextNumber();

    int _moduleId;
    int _commandId;
    uint32_t _commandNumber;
    std::string _uniqName;
    std::string _logText;
    std::string _bytes;
    int _errorCode = 0;
    AnswerCallback _answerCallback;
    const Message* _answerClass = nullptr;
    std::vector<std::shared_ptr<ClientCommand>> _duplicates;
};

} // namespace game::connection
