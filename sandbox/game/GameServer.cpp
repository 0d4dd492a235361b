#include "sandbox/game/GameServer.h"

#include "proto/Codec.h"
#include "proto/auth.pb.h"
#include "proto/main.pb.h"
#include "proto/system.pb.h"
#include "sandbox/game/modules/Modules.h"

#include <algorithm>
#include <fstream>
#include <nlohmann/json.hpp>

namespace sandbox::game {

namespace {

constexpr int FIRST_HUMAN_ID = 100'000; // Smaller ones are the opponents that the server plays itself.
constexpr size_t REMEMBERED_EVENTS = 1000;

uint32_t readNumber(std::string_view bytes, size_t at, int size) {
    uint32_t number = 0;
    for (int i = 0; i < size; ++i)
        number |= uint32_t(uint8_t(bytes[at + size_t(i)])) << (8 * i);
    return number;
}

void appendNumber(std::string& bytes, uint64_t number, int size) {
    for (int i = 0; i < size; ++i)
        bytes += char(number >> (8 * i) & 0xFF);
}

bool needsSession(int moduleId, int commandId) {
    using proto::auth::CommandIds;
    if (moduleId == proto::auth::ModId::MODULE_ID)
        return commandId > CommandIds::CHECK_NICK;
    return moduleId != proto::main::ModId::MODULE_ID || commandId != proto::main::CommandIds::GET_DICTIONARIES;
}

} // namespace

GameServer::GameServer(std::shared_ptr<const platform::Clock> clock, Options options)
    : _clock(std::move(clock)), _options(std::move(options)) {
    registerModules(*this);
    load();
}

GameServer::~GameServer() { save(); }

// --- Lines ---

void GameServer::handleBytes(Line& line, std::string_view bytes) {
    _lines[&line].received += bytes;
    for (;;) {
        const auto known = _lines.find(&line);
        if (known == _lines.end())
            return; // A command closed the line.
        const std::string received = known->second.received;
        Frame frame;
        const size_t size = readFrame(received, frame);
        if (size == 0)
            return;
        known->second.received.erase(0, size);
        carryOut(line, frame);
    }
}

void GameServer::handleClosed(Line& line) {
    const auto known = _lines.find(&line);
    if (known == _lines.end())
        return;
    if (known->second.session && known->second.session->line == &line)
        known->second.session->line = nullptr;
    _lines.erase(known);
}

size_t GameServer::readFrame(std::string_view bytes, Frame& frame) {
    if (bytes.size() < 2)
        return 0;
    const size_t session = readNumber(bytes, 0, 2);
    const size_t head = 2 + session;
    if (bytes.size() < head + 12)
        return 0;
    const size_t length = readNumber(bytes, head + 6, 4); // The command's id counts.
    if (bytes.size() < head + 10 + length)
        return 0;
    frame = {std::string(bytes.substr(2, session)), int16_t(readNumber(bytes, head, 2)), readNumber(bytes, head + 2, 4),
             int16_t(readNumber(bytes, head + 10, 2)), bytes.substr(head + 12, length - 2)};
    return head + 10 + length;
}

// --- Commands ---

void GameServer::carryOut(Line& line, const Frame& frame) {
    const auto known = _sessions.find(frame.sessionId);
    Session* session = known == _sessions.end() ? nullptr : known->second.get();
    _isSessionKnown = session || frame.sessionId.empty();
    if (!session && needsSession(frame.moduleId, frame.commandId)) {
        std::string content;
        appendNumber(content, proto::system::EventIds::CONNECTION_CLOSED, 1);
        appendNumber(content, proto::system::ModId::MODULE_ID, 1);
        appendNumber(content, proto::system::DisconnectCode::INVALID_SESSION_ID, 2);
        sendFrame(line, 0, nextTimestamp(), content);
        return;
    }
    if (session) {
        const auto answered = session->answers.find(frame.number);
        if (answered != session->answers.end()) {
            sendFrame(line, frame.number, nextTimestamp(), answered->second);
            return;
        }
    }
    if (trouble.ignore && trouble.ignore(frame.moduleId, frame.commandId))
        return;

    Player stranger;
    Player* player = session ? findPlayer(session->playerId) : nullptr;
    Call call(*this, player ? *player : stranger);
    std::string content;
    const auto command = _commands.find({frame.moduleId, frame.commandId});
    const int refusal = trouble.refuse ? trouble.refuse(frame.moduleId, frame.commandId) : 0;
    if (refusal != 0) {
        proto::common::DefaultResponse refused;
        refused.set_error_code(refusal);
        content = proto::Codec::encode(refused);
    } else if (command != _commands.end()) {
        const auto request = command->second.newRequest();
        const auto answer = command->second.newAnswer();
        if (proto::Codec::decode(frame.message, *request).empty()) {
            _callingLine = &line;
            command->second.function(call, *request, *answer);
            _callingLine = nullptr;
        }
        content = proto::Codec::encode(*answer);
    } // Otherwise an empty answer: the client waits for one whatever it asked.

    // The login may have opened the session just now.
    const auto state = _lines.find(&line);
    if (state == _lines.end())
        return;
    if (!session)
        session = state->second.session;
    if (session) {
        session->answers[frame.number] = content;
        ++session->carriedOut[frame.number];
    }
    sendFrame(line, frame.number, nextTimestamp(), content);
    if (session)
        for (const auto& event : call.events)
            sendEvent(*session, event.moduleId, event.eventId, event.message.get());
}

void GameServer::sendFrame(Line& line, uint32_t number, uint64_t timestamp, const std::string& content) {
    std::string frame;
    appendNumber(frame, number, 4);
    appendNumber(frame, timestamp, 8);
    appendNumber(frame, content.size(), 4);
    line.send(frame + content);
}

uint64_t GameServer::nextTimestamp() {
    // The client drops what is not newer than the last frame.
    return _lastTimestamp = std::max(_lastTimestamp + 1, uint64_t(_clock->wallMilliseconds()) * 1000);
}

// --- Events ---

void GameServer::tell(int playerId, int moduleId, int eventId, const Message* event) {
    for (const auto& [id, session] : _sessions)
        if (session->playerId == playerId)
            sendEvent(*session, moduleId, eventId, event);
}

void GameServer::sendEvent(Session& session, int moduleId, int eventId, const Message* event) {
    std::string content;
    appendNumber(content, uint64_t(eventId), 1);
    appendNumber(content, uint64_t(moduleId), 1);
    if (event) {
        const std::unique_ptr<Message> copy(event->New());
        copy->CopyFrom(*event);
        content += proto::Codec::encode(*copy);
    }
    const uint64_t timestamp = nextTimestamp();
    session.events.emplace_back(timestamp, content);
    if (session.events.size() > REMEMBERED_EVENTS)
        session.events.pop_front();
    if (session.line)
        sendFrame(*session.line, 0, timestamp, content);
}

void GameServer::repeatEvents(Line& line, Session& session) {
    // Which of them the lost connection delivered nobody knows here; the client drops those it has by their timestamps.
    for (const auto& [timestamp, content] : session.events)
        sendFrame(line, 0, timestamp, content);
}

// --- Players and sessions ---

std::string GameServer::openSession(Player& player) {
    auto& state = _lines[_callingLine];
    for (const auto& [id, session] : _sessions) {
        if (session->playerId != player.id)
            continue;
        if (session->line && session->line != _callingLine)
            _lines[session->line].session = nullptr;
        session->line = _callingLine;
        state.session = session.get();
        repeatEvents(*_callingLine, *session);
        return id;
    }
    auto session = std::make_unique<Session>();
    session->id = "session-" + std::to_string(player.id) + "-" + std::to_string(nextTimestamp());
    session->playerId = player.id;
    session->line = _callingLine;
    state.session = session.get();
    const std::string id = session->id;
    _sessions.emplace(id, std::move(session));
    return id;
}

Player* GameServer::findByDeviceKey(const std::string& key) {
    for (auto& [id, player] : _players)
        if (!key.empty() && (player.deviceKey == key || std::ranges::count(player.otherDeviceKeys, key) > 0))
            return &player;
    return nullptr;
}

Player* GameServer::findBySocialId(const std::string& socialId) {
    for (auto& [id, player] : _players)
        if (!socialId.empty() && player.socialId == socialId)
            return &player;
    return nullptr;
}

Player* GameServer::findPlayer(int id) {
    const auto found = _players.find(id);
    return found == _players.end() ? nullptr : &found->second;
}

Player& GameServer::createPlayer() {
    const int id = _players.empty() ? FIRST_HUMAN_ID : _players.rbegin()->first + 1;
    return _players.emplace(id, Player::newcomer(id)).first->second;
}

bool GameServer::isNickFree(const std::string& nick) const {
    return std::none_of(_players.begin(), _players.end(), [&](const auto& entry) { return entry.second.nick == nick; });
}

int GameServer::timesCarriedOut(const std::string& sessionId, uint32_t commandNumber) const {
    const auto session = _sessions.find(sessionId);
    if (session == _sessions.end())
        return 0;
    const auto count = session->second->carriedOut.find(commandNumber);
    return count == session->second->carriedOut.end() ? 0 : count->second;
}

void GameServer::load() {
    if (_options.stateFile.empty())
        return;
    std::ifstream file(_options.stateFile);
    const auto json = nlohmann::json::parse(file, nullptr, false);
    if (json.is_array())
        for (const auto& entry : json) {
            Player player = Player::fromJson(entry);
            _players.emplace(player.id, std::move(player));
        }
}

void GameServer::save() {
    if (_options.stateFile.empty())
        return;
    auto json = nlohmann::json::array();
    for (const auto& [id, player] : _players)
        json.push_back(player.toJson());
    std::ofstream(_options.stateFile) << json.dump(1);
}

} // namespace sandbox::game
