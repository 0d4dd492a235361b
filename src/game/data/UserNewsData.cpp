#include "game/data/UserNewsData.h"

#include "game/dictionary/DictionariesManager.h"

namespace game::data {

const UserNewsContentData& UserNewsData::contentData() {
    const std::string& language = dic().getCurrentLangCode();
    if (!_content || _contentLanguage != language) {
        _contentLanguage = language;
        _content = std::make_unique<UserNewsContentData>(_news.content(), language);
    }
    return *_content;
}

} // namespace game::data
