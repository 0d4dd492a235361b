#include "sandbox/game/GameControl.h"

#include "proto/auth.pb.h"
#include "proto/system.pb.h"
#include "sandbox/game/GameHost.h"
#include "sandbox/game/modules/Modules.h"

#include <cstdio>
#include <cstdlib>

namespace sandbox::game {

namespace {

constexpr const char* HELP =
    "\n"
    "command=2/9     this command of the game server goes wrong, by these, which go together:\n"
    "  code=-401  ignored  delay=MS  twice  old  eventsfirst  doublefields  oversized  cut=BYTES  times=N\n"
    "event=3/12      this event is never told; times=N\n"
    "line=cut        all connections break\n"
    "disconnect=5    the server closes all connections and tells why: 1 to 9\n"
    "session=over    everybody is logged in elsewhere\n"
    "server=stopping it will stop soon\n"
    "dictionary=new  clients load the dictionary again\n";

} // namespace

std::string GameControl::help(const GameServer& server) {
    std::string help = HELP;
    for (const auto& [name, order] : server.orders())
        help += name + "=  " + order.first + "\n";
    return help;
}

void GameControl::obey(GameServer& server, GameHost& host, const std::map<std::string, std::string>& fields) {
    const auto number = [&](const char* name, int otherwise = 0) {
        const auto field = fields.find(name);
        return field == fields.end() ? otherwise : std::atoi(field->second.c_str());
    };
    if (fields.contains("over")) {
        server.behave();
        host.setLine({});
    }
    int moduleId = 0;
    int commandId = 0;
    int eventId = 0;
    if (fields.contains("command") && std::sscanf(fields.at("command").c_str(), "%d/%d", &moduleId, &commandId) == 2) {
        GameServer::Trouble trouble{.times = number("times", GameServer::Trouble::ALWAYS),
            .isIgnored = fields.contains("ignored"),
            .delayMilliseconds = number("delay"),
            .isTwice = fields.contains("twice"),
            .isOld = fields.contains("old"),
            .isAhead = fields.contains("ahead"),
            .areEventsFirst = fields.contains("eventsfirst"),
            .isRepeatingFields = fields.contains("doublefields"),
            .isOversized = fields.contains("oversized")};
        if (fields.contains("code"))
            trouble.errorCode = number("code");
        if (fields.contains("cut"))
            trouble.cutAfter = size_t(std::max(0, number("cut")));
        server.misbehave(moduleId, commandId, trouble);
    }
    if (fields.contains("event") && std::sscanf(fields.at("event").c_str(), "%d/%d", &moduleId, &eventId) == 2)
        server.loseEvents(moduleId, eventId, number("times", GameServer::Trouble::ALWAYS));
    for (const auto& [name, order] : server.orders())
        if (fields.contains(name))
            order.second(fields.at(name));
    if (fields.contains("line")) {
        const auto quality = LineQuality::all().find(fields.at("line"));
        if (quality != LineQuality::all().end())
            host.setLine(quality->second);
        else
            host.cutLines();
    }
    if (fields.contains("disconnect")) {
        proto::system::ConnectionClosedEvent event;
        event.set_disconnect_code(number("disconnect"));
        server.tellAll(event);
    }
    if (fields.contains("session"))
        server.tellAll(proto::auth::CloseSessionEvent());
    if (fields.contains("server"))
        server.tellAll(proto::system::ServerIsReadyToStopEvent());
    if (fields.contains("dictionary"))
        announceDictionaries(server);
}

} // namespace sandbox::game
