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
    _session = ask<proto::auth::loginByDevice, proto::auth::LoginResponse>(request).session_id();
}

std::string DirectClient::send(int moduleId, int commandId, const std::string& request) {
    _answer.clear();
    _server.handleBytes(*this, ClientFrame{_session, moduleId, ++_lastNumber, commandId, request}.toBytes());
    return std::exchange(_answer, {});
}

std::string DirectClient::requestFor(int id) {
    proto::services::buyRewardOption::Request request; // As good as any other.
    request.set_option_id(id);
    return proto::Codec::encode(request);
}

void DirectClient::send(std::string bytes) {
    const bool isEvent = bytes.starts_with(std::string(4, '\0'));
    if (!isEvent)
        _answer = bytes.substr(HEAD);
}

} // namespace sandbox::game
