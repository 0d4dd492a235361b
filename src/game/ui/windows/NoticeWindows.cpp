#include "game/ui/windows/NoticeWindows.h"

#include "corelib/Logger.h"
#include "corelib/StringUtil.h"
#include "display/Image.h"
#include "display/Tween.h"
#include "game/core/Core.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/dictionary/Texts.h"
#include "game/managers/TriggersManager.h"
#include "game/managers/UserManager.h"
#include "game/ui/GameImage.h"
#include "proto/dictionary/items.pb.h"
#include "proto/dictionary/progress.pb.h"
#include "toolkit/popup/PopupOrganizer.h"

namespace game::ui {

using core::Core;
using managers::UserManager;
using platform::create;

namespace {

void compose(InfoWindow& window, const char* icon, const std::string& title, const std::string& description) {
    window.setTitle(title);
    window.setHeaderIcon(textureOf(icon));
    window.addContentText(description);
}

} // namespace

std::shared_ptr<InfoWindow> createErrorWindow(const std::string& title) {
    const auto localeText = [](const char* key) { return Core::platformLoader().localeText(key); };
    const auto window = create<InfoWindow>();
    window->setTitle(localeText("error_window.title"));
    if (dic().completed())
        window->setHeaderIcon(textureOf("exclamation_icon.big"));
    window->addContentText(title);
    window->addContentObject(createHorizontalSpacer());
    window->addContentText(localeText("error_window.description"));
    window->addButton(localeText("error_window.button"));
    window->addBackButton();
    return window;
}

std::shared_ptr<InfoWindow> createServerSoftStopModeWindow() {
    const auto window = create<InfoWindow>();
    compose(*window, "exclamation_icon.big", getText("info_window.server_stop_mode.title"),
        getText("info_window.server_stop_mode.description"));
    return window;
}

void SoftStopNoticeWindow::initInstance() {
    toolkit::PopupOrganizer::closeAllByClass<SoftStopNoticeWindow>();
    InfoWindow::initInstance();
    compose(*this, "exclamation_icon.big", getText("info_window.soft_stop.title"),
        getText("info_window.soft_stop.description"));
    addBackButton();
}

std::shared_ptr<InfoWindow> createNotEnoughResourceWindow(int resourceId) {
    const auto window = create<InfoWindow>();
    if (const auto resource = dic().getResource(resourceId)) {
        window->setTitle(resource->error_title());
        window->setHeaderIcon(textureOfLink(resource->big_icon()));
        window->addContentText(resource->error_description());
    } else {
        corelib::Logger::logWarning("NotEnoughResourceWindow", "Unknown resource " + std::to_string(resourceId));
        window->setTitle(Core::platformLoader().localeText("error_window.title"));
        window->setHeaderIcon(textureOf("exclamation_icon.big"));
    }
    if (UserManager::getInstance().canOpenBank(resourceId))
        window->addButton(getText("info_window.no_resources.buy"),
            {window.get(), [resourceId] { UserManager::getInstance().openBank(resourceId); }});
    window->addBackButton();
    return window;
}

std::shared_ptr<InfoWindow> createNewsExpiredWindow() {
    const auto window = create<InfoWindow>();
    window->setTitle(getText("info_window.news_expired.title"));
    window->addContentText(getText("info_window.news_expired.description"));
    window->addBackButton();
    return window;
}

std::shared_ptr<InfoWindow> createOfferExpiredWindow() {
    const auto window = create<InfoWindow>();
    compose(*window, "exclamation_icon.big", getText("info_window.event_expired.title"),
        getText("info_window.offer_expired.description", ""));
    window->addBackButton();
    return window;
}

std::shared_ptr<InfoWindow> createEventExpiredWindow() {
    const auto window = create<InfoWindow>();
    compose(*window, "event_icon.big", getText("info_window.event_expired.title"),
        getText("info_window.event_expired.description"));
    window->addBackButton();
    return window;
}

std::shared_ptr<InfoWindow> createStoreUnavailableWindow() {
    const auto window = create<InfoWindow>();
    compose(*window, "exclamation_icon.big", getText("mobile.iab.error_title"), getText("mobile.iab.no_product_info"));
    window->addButton("OK");
    return window;
}

std::shared_ptr<InfoWindow> createLockedContentWindow(int contentId) {
    const auto lock = dic().getContentLock(contentId);
    if (!lock) {
        corelib::Logger::logWarning("LockedContentWindow", "Unknown lock " + std::to_string(contentId));
        return nullptr;
    }
    int required = 0, current = 0;
    if (lock->restrictions_size() > 0) {
        required = lock->restrictions(0).lower_bound();
        current = managers::TriggersManager::getInstance().getTriggerValue(lock->restrictions(0).trigger_id());
    }
    const auto window = create<InfoWindow>();
    compose(*window, "lock.big", lock->title(),
        corelib::StringUtil::replacer(
            lock->description(), {{"required", std::to_string(required)}, {"current", std::to_string(current)},
                                     {"diff", std::to_string(required - current)}}));
    window->addBackButton();
    return window;
}

} // namespace game::ui
