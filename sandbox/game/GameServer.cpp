#include "sandbox/game/GameServer.h"

#include "proto/Amounts.h"
#include "proto/Codec.h"
#include "proto/Dictionary.h"
#include "proto/ErrorCode.h"
#include "proto/Names.h"
#include "proto/auth.pb.h"
#include "proto/main.pb.h"
#include "proto/system.pb.h"
#include "sandbox/game/modules/Modules.h"
#include "sandbox/game/world/World.h"

#include <nlohmann/json.hpp>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iostream>

namespace sandbox::game {

namespace {

namespace fs = std::filesystem;

constexpr int FIRST_HUMAN_ID = 100'000; // Smaller ones are the opponents that the server plays itself.
constexpr size_t REMEMBERED_EVENTS = 1000;

void appendNumber(std::string& bytes, uint64_t number, int size) {
    for (int i = 0; i < size; ++i)
        bytes += char(number >> (8 * i) & 0xFF);
}

std::string frameOf(uint32_t number, uint64_t timestamp, const std::string& content) {
    std::string frame;
    appendNumber(frame, number, 4);
    appendNumber(frame, timestamp, 8);
    appendNumber(frame, content.size(), 4);
    return frame + content;
}

std::string contentOfEvent(int moduleId, int eventId, const Message* event) {
    std::string content;
    appendNumber(content, uint64_t(eventId), 1);
    appendNumber(content, uint64_t(moduleId), 1);
    if (const auto* closed = dynamic_cast<const proto::system::ConnectionClosedEvent*>(event)) {
        appendNumber(content, uint64_t(closed->disconnect_code()), 2); // The one event whose body is no message.
    } else if (event) {
        const std::unique_ptr<Message> copy(event->New());
        copy->CopyFrom(*event);
        content += proto::Codec::encode(*copy);
    }
    return content;
}

/// As commands do, events bear the names of their messages: `NewArtifactEvent` is NEW_ARTIFACT.
std::pair<int, int> numbersOf(const Message& event) {
    const auto* type = event.GetDescriptor();
    const int moduleId = proto::Names::moduleOf(type);
    for (int eventId = 0; eventId <= 0xFF; ++eventId)
        if (proto::Names::eventClass(moduleId, eventId) == type->full_name())
            return {moduleId, eventId};
    throw std::logic_error(type->full_name() + " is no event");
}

bool needsSession(int moduleId, int commandId) {
    using proto::auth::CommandIds;
    if (moduleId == proto::auth::ModId::MODULE_ID)
        return commandId > CommandIds::CHECK_NICK;
    return moduleId != proto::main::ModId::MODULE_ID || commandId != proto::main::CommandIds::GET_DICTIONARIES;
}

} // namespace

GameServer::GameServer(std::shared_ptr<const platform::Clock> clock) : GameServer(std::move(clock), Options{}) {}

GameServer::GameServer(std::shared_ptr<const platform::Clock> clock, Options options)
    : _clock(std::move(clock)), _options(std::move(options)) {
    registerModules(*this);
    _world = std::make_unique<World>(*this);
    load();
}

GameServer::~GameServer() {
    save();
}

// --- Lines ---

void GameServer::handleBytes(Line& line, std::string_view bytes) {
    _lines[&line] += bytes;
    ClientFrame frame;
    for (;;) {
        const auto known = _lines.find(&line);
        if (known == _lines.end())
            return; // A command closed the line.
        switch (frame.takeFrom(known->second)) {
        case ClientFrame::State::READY:
            carryOut(line, frame);
            break;
        case ClientFrame::State::INCOMPLETE:
            return;
        case ClientFrame::State::BROKEN:
            known->second.clear();
            line.close();
            return;
        }
    }
}

void GameServer::handleClosed(Line& line) {
    _lines.erase(&line);
    for (const auto& [id, session] : _sessions)
        if (session->line == &line) {
            session->line = nullptr;
            session->lastSign = _clock->milliseconds();
        }
}

// --- Commands ---

void GameServer::carryOut(Line& line, const ClientFrame& frame) {
    const auto known = _sessions.find(frame.sessionId);
    Session* session = known == _sessions.end() ? nullptr : known->second.get();
    _isSessionKnown = session || frame.sessionId.empty();
    if (!session && needsSession(frame.moduleId, frame.commandId)) {
        proto::system::ConnectionClosedEvent closed;
        closed.set_disconnect_code(proto::system::DisconnectCode::INVALID_SESSION_ID);
        line.send(frameOf(0, nextTimestamp(),
            contentOfEvent(proto::system::ModId::MODULE_ID, proto::system::EventIds::CONNECTION_CLOSED, &closed)));
        return;
    }
    if (session) {
        session->lastSign = _clock->milliseconds();
        // Who asks something has heard the answer to his login on this line, and all that was repeated before it.
        auto& events = session->events;
        while (session->line == &line && !events.empty() && events.front().first <= session->repeatedUntil)
            events.pop_front();
        const auto answered = session->answers.find(frame.number);
        if (answered != session->answers.end()) {
            line.send(frameOf(frame.number, nextTimestamp(), answered->second));
            return;
        }
    }
    const Trouble trouble = takeTrouble(frame.moduleId, frame.commandId);
    if (trouble.isIgnored)
        return;

    Player stranger;
    Player* player = session ? findPlayer(session->playerId) : nullptr;
    Call call{*this, player ? *player : stranger};
    _callingLine = &line;
    _callingSession = session;
    if (session)
        ++session->answersDue;
    const std::string content = contentOfAnswer(frame, call, trouble);
    if (!call.isAsking)
        save(); // Whatever becomes of the server now, a player keeps what he is told he has.
    _callingLine = nullptr;
    if (_callingSession != session) // A login.
        ++_callingSession->answersDue;
    if (_callingSession && !call.isAsking)
        _callingSession->answers[frame.number] = content;
    answer(line, _callingSession ? _callingSession->id : "", frame.number, content, trouble);
}

std::string GameServer::contentOfAnswer(const ClientFrame& frame, Call& call, const Trouble& trouble) {
    const auto command = _commands.find({frame.moduleId, frame.commandId});
    if (command == _commands.end() && !trouble.errorCode) {
        call.isAsking = true;
        return ""; // The client waits for an answer whatever it asked.
    }
    const std::unique_ptr<Message> answer =
        command == _commands.end() ? std::make_unique<proto::common::DefaultResponse>() : command->second.newAnswer();
    if (trouble.errorCode) {
        proto::ErrorCode::set(*answer, *trouble.errorCode);
    } else {
        const auto request = command->second.newRequest();
        const auto before = _witness ? call.player.toJson() : nlohmann::json();
        _paid.clear();
        if (proto::Codec::decode(frame.message, *request).empty())
            command->second.function(call, *request, *answer);
        if (_witness && call.player.toJson() != before)
            _witness({proto::Names::command(frame.moduleId, frame.commandId), request->ShortDebugString(), _paid});
    }
    return proto::Codec::encode(*answer);
}

void GameServer::answer(
    Line& line, const std::string& sessionId, uint32_t number, std::string content, const Trouble& trouble) {
    if (trouble.delayMilliseconds > 0) {
        auto later = trouble;
        later.delayMilliseconds = 0;
        auto& loop = platform::Loop::current();
        _delays.push_back(loop.at(loop.now() + trouble.delayMilliseconds,
            [=, this, &line] { answer(line, sessionId, number, content, later); }));
        return;
    }
    if (trouble.areEventsFirst)
        tellUntold(sessionId);
    if (_lines.contains(&line)) // Whoever has lost the line asks again on the next one.
        sendAnswer(line, number, std::move(content), trouble);
    if (!trouble.areEventsFirst)
        tellUntold(sessionId);
}

void GameServer::sendAnswer(Line& line, uint32_t number, std::string content, const Trouble& trouble) {
    if (trouble.isRepeatingFields)
        content += content;
    if (trouble.isOversized)
        content.resize(ClientFrame::MOST_CONTENT + 1);
    constexpr uint64_t YEAR = 31'536'000'000'000;
    const uint64_t timestamp = trouble.isOld ? 1 : nextTimestamp() + (trouble.isAhead ? YEAR : 0);
    const std::string frame = frameOf(number, timestamp, content);
    if (trouble.cutAfter) {
        line.send(frame.substr(0, *trouble.cutAfter));
        line.close();
        return;
    }
    line.send(frame);
    if (trouble.isTwice)
        line.send(frameOf(number, nextTimestamp(), content));
}

void GameServer::misbehave(int moduleId, int commandId, Trouble trouble) {
    _troubles[{moduleId, commandId}] = trouble;
}

void GameServer::behave() {
    _troubles.clear();
    _lostEvents.clear();
    _isMute = false;
    for (const auto& order : _lastingOrders)
        order("over");
}

GameServer::Trouble GameServer::takeTrouble(int moduleId, int commandId) {
    const auto found = _troubles.find({moduleId, commandId});
    if (found == _troubles.end() || found->second.times == 0)
        return {};
    if (found->second.times > 0)
        --found->second.times;
    return found->second;
}

uint64_t GameServer::nextTimestamp() {
    // Each frame has one of its own: by them the client knows which events a broken line has brought.
    return _lastTimestamp = std::max(_lastTimestamp + 1, uint64_t(_clock->wallMilliseconds()) * 1000);
}

// --- Events ---

bool GameServer::isLost(int moduleId, int eventId) {
    const bool isAboutTheLine =
        moduleId == proto::system::ModId::MODULE_ID || moduleId == proto::auth::ModId::MODULE_ID;
    if (_isMute && !isAboutTheLine)
        return true;
    const auto lost = _lostEvents.find({moduleId, eventId});
    if (lost == _lostEvents.end() || lost->second == 0)
        return false;
    lost->second -= lost->second > 0;
    return true;
}

void GameServer::tell(int playerId, const Message& event) {
    const auto [moduleId, eventId] = numbersOf(event);
    tell(playerId, moduleId, eventId, &event);
}

void GameServer::tellAll(const Message& event) {
    const auto [moduleId, eventId] = numbersOf(event);
    tellAll(moduleId, eventId, &event);
}

void GameServer::tell(int playerId, int moduleId, int eventId, const Message* event) {
    if (isLost(moduleId, eventId))
        return;
    const std::string content = contentOfEvent(moduleId, eventId, event);
    for (const auto& [id, session] : _sessions)
        if (session->playerId == playerId)
            sendEvent(*session, content);
}

void GameServer::tellAll(int moduleId, int eventId, const Message* event) {
    if (isLost(moduleId, eventId))
        return;
    const std::string content = contentOfEvent(moduleId, eventId, event);
    for (const auto& [id, session] : _sessions)
        sendEvent(*session, content);
}

void GameServer::sendEvent(Session& session, const std::string& content) {
    if (session.answersDue > 0) {
        session.untold.push_back(content);
        return;
    }
    const uint64_t timestamp = nextTimestamp();
    session.events.emplace_back(timestamp, content);
    if (session.events.size() > REMEMBERED_EVENTS)
        session.events.pop_front();
    if (session.line)
        session.line->send(frameOf(0, timestamp, content));
}

void GameServer::tellUntold(const std::string& sessionId) {
    const auto session = _sessions.find(sessionId);
    if (session == _sessions.end() || --session->second->answersDue > 0)
        return;
    for (const auto& content : std::exchange(session->second->untold, {}))
        sendEvent(*session->second, content);
}

void GameServer::repeatEvents(Line& line, Session& session) {
    // Which of them the lost connection delivered nobody knows here; the client drops those it has by their timestamps.
    std::string frames;
    for (const auto& [timestamp, content] : session.events)
        frames += frameOf(0, timestamp, content);
    if (!frames.empty())
        line.send(std::move(frames)); // In one piece: a bad line never brings hundreds in a row.
    session.repeatedUntil = _lastTimestamp;
}

// --- Players and sessions ---

std::string GameServer::openSession(Player& player) {
    if (!_callingSession || _callingSession->playerId != player.id) {
        // A client that was started anew counts its commands from 1 again: old answers are none of its business.
        endSessions(player.id);
        auto session = std::make_unique<Session>();
        session->id = "session-" + std::to_string(player.id) + "-" + std::to_string(nextTimestamp());
        session->playerId = player.id;
        session->lastSign = _clock->milliseconds();
        _callingSession = session.get();
        _sessions.emplace(session->id, std::move(session));
    }
    _callingSession->line = _callingLine;
    repeatEvents(*_callingLine, *_callingSession);
    return _callingSession->id;
}

void GameServer::endSessions(int playerId) {
    std::erase_if(_sessions, [&](const auto& entry) {
        Session& session = *entry.second;
        if (session.playerId != playerId)
            return false;
        if (session.line) {
            session.answersDue = 0; // Whatever it waits for, this ends it.
            if (session.line != _callingLine)
                sendEvent(session,
                    contentOfEvent(proto::auth::ModId::MODULE_ID, proto::auth::EventIds::CLOSE_SESSION, nullptr));
        }
        return true;
    });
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
    Player& player = _players.emplace(id, Player::newcomer(id)).first->second;
    player.cameAt = wallMilliseconds();
    if (_isTeaching) {
        player.beginTraining();
        player.balance = {400, 60, 0, 25, 0, 0, 0, 0, 20, 30, 0}; // Who knows the game already has more.
    }
    return player;
}

bool GameServer::isNickFree(const std::string& nick) const {
    return std::none_of(_players.begin(), _players.end(), [&](const auto& entry) { return entry.second.nick == nick; });
}

int64_t GameServer::lastSignOf(int playerId) const {
    int64_t latest = 0;
    for (const auto& [id, session] : _sessions)
        if (session->playerId == playerId)
            latest = std::max(latest, session->lastSign);
    return latest;
}

std::shared_ptr<const proto::Dictionary> GameServer::dictionary() {
    if (!_dictionary) {
        std::ifstream file(_options.dictionaryFile, std::ios::binary);
        const auto reading = proto::Dictionary::read(std::string(std::istreambuf_iterator<char>(file), {}));
        if (!reading.dictionary)
            throw std::runtime_error("No dictionary at \"" + _options.dictionaryFile + "\": " + reading.error);
        _dictionary = reading.dictionary;
    }
    return _dictionary;
}

void GameServer::countPayment(const google::protobuf::RepeatedField<int32_t>& price) {
    proto::Amounts::add(_paid, price);
}

World& GameServer::world() {
    _world->goOn(wallMilliseconds());
    return *_world;
}

void GameServer::load() {
    if (_options.stateFile.empty() || !fs::exists(_options.stateFile))
        return;
    try {
        std::ifstream file(_options.stateFile);
        read(nlohmann::json::parse(file));
    } catch (const nlohmann::json::exception& error) {
        std::string kept = _options.stateFile + ".damaged";
        for (int i = 2; fs::exists(kept); ++i)
            kept = _options.stateFile + ".damaged" + std::to_string(i);
        fs::rename(_options.stateFile, kept);
        std::cerr << "The players' file can't be read and is kept as " << kept << ": " << error.what() << std::endl;
    }
}

/// All players or none: what else is remembered speaks of them.
void GameServer::read(const nlohmann::json& state) {
    std::map<int, Player> players;
    for (const auto& entry : state.at("players")) {
        Player player = Player::fromJson(entry);
        players.emplace(player.id, std::move(player));
    }
    _players = std::move(players);
    for (const auto& [name, memory] : _memories)
        if (state.contains(name))
            memory.read(state.at(name));
}

void GameServer::save() {
    if (_options.stateFile.empty())
        return;
    nlohmann::json state;
    auto& players = state["players"] = nlohmann::json::array();
    for (const auto& [id, player] : _players)
        players.push_back(player.toJson());
    for (const auto& [name, memory] : _memories)
        state[name] = memory.write();
    std::string text = state.dump(1, ' ', false, nlohmann::json::error_handler_t::replace);
    if (text == _saved)
        return;

    const std::string unfinished = _options.stateFile + ".new"; // The server may be killed at any moment.
    std::ofstream file(unfinished);
    file << text;
    file.close();
    std::error_code error;
    if (file.good())
        fs::rename(unfinished, _options.stateFile, error);
    if (std::exchange(_isSaving, file.good() && !error) && !_isSaving)
        std::cerr << "Players can't be written down: what they do from now on may be lost" << std::endl;
    if (_isSaving)
        _saved = std::move(text);
    else
        fs::remove(unfinished, error);
}

} // namespace sandbox::game
