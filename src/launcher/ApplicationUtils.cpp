#include "launcher/ApplicationUtils.h"

#include "corelib/StringUtil.h"
#include "platform/Application.h"
#include "platform/Timer.h"
#include "platform/formats/NumberText.h"
#include "services/MobilePlatformInfo.h"

#include <array>

namespace launcher {

using corelib::StringUtil;

namespace {

constexpr std::string_view ANDROID_PAGE = "/store/apps/details?id=$(id)$";
constexpr std::string_view IOS_PAGE =
    "/WebObjects/MZStore.woa/wa/viewContentsUserReviews?onlyLatestVersion=false&type=Purple+Software&id=$(id)$";

/// Empty where there is no store that knows us.
std::string storePage() {
    const auto& application = platform::Application::getInstance();
    const auto page = [&](std::string_view host, std::string_view id, std::string_view path) {
        const auto& address = application.descriptor(host);
        return address.empty()
                   ? ""
                   : address + StringUtil::replacer(std::string(path), {{"id", application.descriptor(id)}});
    };
    if (services::MobilePlatformInfo::isAndroid())
        return page("androidStore", "androidApplicationId", ANDROID_PAGE);
    if (services::MobilePlatformInfo::isIOS())
        return page("iosStore", "iosApplicationId", IOS_PAGE);
    return "";
}

void open(const std::string& page) {
    if (!page.empty())
        platform::Application::getInstance().openAddress(page);
}

std::array<int, 3> numbersOf(const std::string& version) {
    std::array<int, 3> numbers{};
    const auto parts = StringUtil::split(version, '.');
    for (size_t i = 0; i < std::min(parts.size(), numbers.size()); ++i)
        numbers[i] = platform::parseInt(parts[i]);
    return numbers;
}

} // namespace

bool ApplicationUtils::isCurrentVersionActual(const std::string& currentVersion, const std::string& minimalVersion) {
    return currentVersion == minimalVersion || minimalVersion == "*.*.*" ||
           numbersOf(currentVersion) >= numbersOf(minimalVersion);
}

void ApplicationUtils::openApplicationPageInStore(int delayMS) {
    static platform::Timer delay;
    if (delayMS > 0)
        delay.start(delayMS, [] { open(storePage()); });
    else
        open(storePage());
}

void ApplicationUtils::rateApplicationInStore() {
    const std::string page = storePage();
    open(page.empty() || !services::MobilePlatformInfo::isAndroid() ? page : page + "&reviewId=0");
}

} // namespace launcher
