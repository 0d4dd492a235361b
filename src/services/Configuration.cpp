#include "services/Configuration.h"

#include "corelib/LaunchParams.h"

#include <pugixml.hpp>

#include <cstdlib>

namespace services {

using corelib::LaunchParams;

namespace {

uint32_t portOf(const std::string& text) {
    const long port = std::strtol(text.c_str(), nullptr, 10);
    return port > 0 && port <= 65535 ? uint32_t(port) : 0;
}

std::unique_ptr<Configuration>& slot() {
    static std::unique_ptr<Configuration> instance;
    return instance;
}

} // namespace

Configuration& Configuration::getInstance() {
    if (!slot())
        slot().reset(new Configuration);
    return *slot();
}

void Configuration::destroyInstance() {
    slot().reset();
}

Configuration::Configuration() : _document(std::make_unique<pugi::xml_document>()) {}
Configuration::~Configuration() = default;

bool Configuration::processConfig(std::string_view xml) {
    auto document = std::make_unique<pugi::xml_document>();
    constexpr unsigned WITHOUT_MARGINS = pugi::parse_default | pugi::parse_trim_pcdata; // Editors break long lines.
    if (!document->load_buffer(xml.data(), xml.size(), WITHOUT_MARGINS) || !document->document_element())
        return false;
    _document = std::move(document);
    return true;
}

void Configuration::init() {
    const auto choose = [](std::string_view parameter, std::string ofDocument) {
        std::string ofLaunch = LaunchParams::getAppParamValue(parameter);
        return ofLaunch.empty() ? ofDocument : ofLaunch;
    };
    _applicationVersion = LaunchParams::version();
    _configUrl = LaunchParams::getAppParamValue(LaunchParams::CONFIG_URL);
    _protocol = choose(LaunchParams::PROTOCOL, "https:");
    _ip = LaunchParams::getAppParamValue(LaunchParams::IP);
    _staticPath = withScheme(choose(LaunchParams::STATIC_PATH, text("content", "static")));
    _clientPath = choose(LaunchParams::CLIENT_PATH, text("content", "client"));
    _dictionariesPath = withScheme(choose(LaunchParams::DICTIONARIES_PATH, text("content", "dic")));
    _serverHost = choose(LaunchParams::SERVER_HOST, text("server", "host"));
    _serverPort = portOf(LaunchParams::getAppParamValue(LaunchParams::SERVER_PORT));
    if (_serverPort == 0)
        _serverPort = portOf(text("server", "port"));
}

std::string Configuration::text(const char* element, const char* inner) const {
    auto node = _document->document_element().child(element);
    if (inner)
        node = node.child(inner);
    return node.text().get();
}

std::string Configuration::withScheme(const std::string& path) const {
    if (path.starts_with("//"))
        return _protocol + path;
    return path.find("//") == std::string::npos ? _protocol + "//" + path : path;
}

} // namespace services
