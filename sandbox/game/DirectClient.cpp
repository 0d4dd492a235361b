#include "sandbox/game/DirectClient.h"

#include "proto/auth.pb.h"
#include "proto/services.pb.h"

namespace sandbox::game {

namespace {

constexpr size_t HEAD = 16; // Of a frame: its number, its time and its size.

} // namespace

DirectClient::DirectClient(GameServer& server, const std::string& deviceKey) : _server(server) {
    proto::auth::loginByDevice::Request request;
    request.set_key_string(deviceKey + "|1.0.0");
    _session = ask<proto::auth::LoginResponse>(
        proto::auth::ModId::MODULE_ID, proto::auth::CommandIds::LOGIN_BY_DEVICE, request)
                   .session_id();
}

std::string DirectClient::askForBytes(int moduleId, int commandId, const std::string& message) {
    _answer.clear();
    _server.handleBytes(*this, ClientFrame{_session, moduleId, ++_lastNumber, commandId, message}.toBytes());
    return std::exchange(_answer, {});
}

int DirectClient::order(int moduleId, int commandId, int id) {
    proto::services::buyRewardOption::Request request; // As good as any other.
    request.set_option_id(id);
    return ask<proto::common::DefaultResponse>(moduleId, commandId, request).error_code();
}

void DirectClient::send(std::string bytes) {
    const bool isEvent = bytes.starts_with(std::string(4, '\0'));
    if (!isEvent)
        _answer = bytes.substr(HEAD);
}

} // namespace sandbox::game
