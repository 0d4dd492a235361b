#pragma once

#include <string>

namespace services {

/// Which kind of device this is, and in which compressed form its GPU takes textures.
class AtfHelper {
public:
    static AtfHelper& getInstance();
    AtfHelper(const AtfHelper&) = delete;

    bool isIOS() const { return _isIOS; }
    bool isAndroid() const { return _isAndroid; }
    bool isDesktop() const { return _isDesktop; }
    bool isWeb() const { return !_isIOS && !_isAndroid && !_isDesktop; }

    /// "pvrtc", "etc1", "etc2" or "dxt".
    const std::string& compressionFormat() const { return _compressionFormat; }
    void detectFormatByOpenGlVersion(const std::string& openGlVersion);

    /// While off, atlases and archives are fetched in their plain form.
    bool canUseAtfTextures() const { return _canUseAtfTextures; }
    void setCanUseAtfTextures(bool canUse) { _canUseAtfTextures = canUse; }
    /// "ui/main_atlas.png" becomes "ui/main_atlas.etc2.atf", "hero.zip" "hero.etc2.zip". Add the query afterwards.
    std::string modifyResourcePathForCurrentPlatform(const std::string& originPath) const;
    /// The same for the path before an address's query.
    std::string modifyUrl(const std::string& originUrl) const;

private:
    AtfHelper();

    bool _isIOS;
    bool _isAndroid;
    bool _isDesktop;
    bool _canUseAtfTextures = true;
    std::string _compressionFormat;
};

} // namespace services
