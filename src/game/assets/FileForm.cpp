#include "game/assets/FileForm.h"

#include "platform/Files.h"
#include "services/AtfHelper.h"
#include "services/files/MobileFilesManager.h"

namespace game::assets {

void FileForm::choose() {
    choose(_url.empty() ? services::AtfHelper::getInstance().modifyUrl(_plainUrl) : _url);
}

void FileForm::choose(const std::string& url) {
    _url = url;
    _wasStored = platform::Files::size(platform::FileRoot::STORAGE, services::FileRequestData::cleanUrl(url)) > 0;
}

bool FileForm::chooseNext(bool hasCome) {
    if (hasCome) {
        services::MobileFilesManager::removeFromStorage(_url);
        if (std::exchange(_wasStored, false))
            return true; // The host has a sound one.
    }
    if (isPlain()) {
        _url.clear(); // The next time begins from the beginning.
        return false;
    }
    choose(_plainUrl);
    return true;
}

} // namespace game::assets
