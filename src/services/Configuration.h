#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

namespace pugi {
class xml_document;
}

namespace services {

/// Where everything is: the document that the web host gives each client, with launch parameters going before it.
/// Set once at the start, between the game's first request and all others.
class Configuration {
public:
    static Configuration& getInstance();
    /// Tests begin without one.
    static void destroyInstance();
    Configuration(const Configuration&) = delete;
    ~Configuration();

    /// False when it is no XML: then the one before stays.
    bool processConfig(std::string_view xml);
    /// Settles all values below; after `processConfig`.
    void init();

    const std::string& applicationVersion() const { return _applicationVersion; }
    /// Base addresses. Empty until `init`: whoever downloads must look.
    const std::string& staticPath() const { return _staticPath; }
    const std::string& clientPath() const { return _clientPath; }
    const std::string& dictionariesPath() const { return _dictionariesPath; }
    const std::string& serverHost() const { return _serverHost; }
    uint32_t serverPort() const { return _serverPort; }
    /// With its colon: "https:".
    const std::string& protocol() const { return _protocol; }
    const std::string& ip() const { return _ip; }
    const std::string& configUrl() const { return _configUrl; }

    std::string locale() const { return text("locale"); }
    std::string internetTestUrl() const { return text("urls", "internetTest"); }
    std::string manifestUrl() const { return text("urls", "manifest"); }
    std::string tipsUrl() const { return text("urls", "tips"); }
    std::string textsUrl() const { return text("urls", "texts"); }
    std::string kayakoUrl() const { return text("urls", "kayako"); }
    std::string applicationType() const { return text("application", "type"); }
    std::string mainApplicationUrl() const { return text("application", "main"); }
    std::string dataProviderUrl() const { return text("application", "dataProvider"); }
    /// The oldest client that may still play.
    std::string minimalVersion() const { return text("application", "version"); }

private:
    Configuration();
    /// Of an element of the document, empty when there is none.
    std::string text(const char* element, const char* inner = nullptr) const;
    std::string withScheme(const std::string& path) const;

    std::unique_ptr<pugi::xml_document> _document;
    std::string _applicationVersion;
    std::string _staticPath;
    std::string _clientPath;
    std::string _dictionariesPath;
    std::string _serverHost;
    uint32_t _serverPort = 0;
    std::string _protocol = "https:";
    std::string _ip;
    std::string _configUrl;
};

} // namespace services
