#pragma once

#include "game/navigation/IScreen.h"
#include "game/navigation/ScreenNames.h"
#include "game/ui/header/HeaderData.h"
#include "toolkit/component/groups/SimpleGroup.h"
#include "toolkit/textures/TexturesManager.h"

#include <set>

namespace game::screens {

/// The base of all screens: what surrounds one while it is shown, and how it comes and goes.
class BaseScreen : public toolkit::SimpleGroup, public navigation::IScreen {
public:
    const std::string& screenName() const override { return _name; }
    void setScreenName(std::string name) { _name = std::move(name); }

    /// Read each time that the screen is shown.
    const ui::HeaderData& headerData() const { return header; }
    /// Null: none.
    virtual toolkit::TexturePtr bgTexture() const;
    bool isBgCovering() const { return _isBgCovering; }
    bool isShaded() const { return _isShaded; }
    /// Empty: the music goes on.
    const std::string& playlist() const { return _playlist; }
    /// Covers everything: the background need not be drawn.
    bool isOpaque() const { return _isOpaque; }

    void applyParams(std::shared_ptr<navigation::BaseScreenParams> params) override { _params = std::move(params); }
    /// Before each time that it is shown.
    virtual void prepareForShow() {}
    virtual void show(platform::Callback<void()> callback);
    virtual void hide(platform::Callback<void()> callback);

    void callOpenCallback() const;
    platform::Callback<void()> takeCloseCallback() override;
    void disposeScreen() override { dispose(); }
    bool admits(navigation::PopupWindowTypes type) const override { return _admitted.contains(type); }

protected:
    BaseScreen() = default;
    void initInstance() override;
    void destroy() override;
    virtual void completeShow() { std::exchange(_shown, nullptr)(); }
    virtual void completeHide() { std::exchange(_hidden, nullptr)(); }

    /// Also while another screen lies above it.
    virtual void close();

    // For the layout, to be said before the screen is shown.
    ui::HeaderData header{.needShowHeader = true, .needBackButton = true, .needHeaderBg = true};
    void setBackground(std::string textureKey, bool isCovering = true) {
        _bgTextureKey = std::move(textureKey), _isBgCovering = isCovering;
    }
    /// Dusk lies over the background: what stands before it is to be read.
    void setShaded() { _isShaded = true; }
    void setPlaylist(std::string name) { _playlist = std::move(name); }
    void setOpaque(bool isOpaque) { _isOpaque = isOpaque; }
    /// These open over it by themselves, as over the main screen.
    void admit(std::set<navigation::PopupWindowTypes> types) { _admitted = std::move(types); }

private:
    void slide(double fromY, double toY, double toAlpha, void (BaseScreen::*complete)());

    std::string _name;
    std::string _bgTextureKey;
    bool _isBgCovering = true;
    bool _isShaded = false;
    std::string _playlist;
    bool _isOpaque = false;
    std::set<navigation::PopupWindowTypes> _admitted;
    std::shared_ptr<navigation::BaseScreenParams> _params;
    platform::Callback<void()> _shown;
    platform::Callback<void()> _hidden;
};

} // namespace game::screens
