#include "game/main/MissingFiles.h"

#include "game/assets/AssetLink.h"
#include "game/assets/GameTexturesManager.h"
#include "game/combat/model/PveManager.h"
#include "game/dictionary/DictionariesManager.h"
#include "proto/dictionary/avatars.pb.h"
#include "proto/dictionary/campaign.pb.h"
#include "proto/dictionary/media.pb.h"
#include "services/AtfHelper.h"
#include "services/MobilePlatformInfo.h"
#include "services/files/MobileFilesManager.h"

namespace game::main {

void fetchMissingFiles() {
    std::vector<std::string> urls;
    const auto add = [&](const std::string& dicLink) {
        if (const auto link = assets::AssetLink::parse(dicLink))
            urls.push_back(link->url());
    };
    add(dic().getAnimation("avatar_info.light"));
    for (auto& url : urls)
        url = services::AtfHelper::getInstance().modifyUrl(url);
    if (const auto url = assets::GameTexturesManager::getInstance().atlasUrlOf("matcher.vs"); !url.empty())
        urls.insert(urls.begin(), url);
    add(dic().getArt("matcher.unknown_avatar"));
    if (const auto country = dic().getPveSegment(combat::PveManager::getTutorialSegmentId()))
        for (const auto& picture : country->pictures())
            add(picture);
    for (const auto& cult : dic().cults())
        add(cult->big_icon());
    if (services::MobilePlatformInfo::isNetConnectedWithWiFi()) {
        const auto& dictionary = *dic().dictionary();
        for (const auto& [name, record] : dictionary.sounds.records())
            add(dictionary.sounds.find(name)->sound());
        for (const auto& track : dictionary.musicTracks.all())
            add(track->sound());
    }
    services::MobileFilesManager::getInstance().fetchMissingFiles(std::move(urls));
}

} // namespace game::main
