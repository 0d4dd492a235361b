#include "game/screens/settings/ShowMergeKeyWindow.h"

#include "corelib/StringUtil.h"
#include "game/data/TimeUtils.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/screens/settings/DarkPanel.h"
#include "game/ui/text/GameTextField.h"

namespace game::screens {

using ui::BitmapTextFormats;
using ui::GameTextField;

void ShowMergeKeyWindow::createChildren() {
    FramedWindow::createChildren();
    column->add<GameTextField>(BitmapTextFormats::MEDIUM_30_WHITE, "merge_accounts.show_key.alert");
    column->add<DarkPanel>(560, 120)
        ->column()
        .add<GameTextField>(ui::TextFormat{BitmapTextFormats::GOTHAM_MEDIUM_WHITE, 60, 0xFFFFFF, "center"})
        ->setText(_mergeKey);
    column->add<GameTextField>(BitmapTextFormats::MEDIUM_30_WHITE, "merge_accounts.show_key.description");
    const auto& dictionaries = dic();
    const int seconds = dictionaries.getParameterInt("auth.accounts_merge_key_life_time") / 1000;
    column->add<GameTextField>(BitmapTextFormats::MEDIUM_30_WHITE)
        ->setText(corelib::StringUtil::replacer(dictionaries.getText("merge_accounts.show_key.duration"),
            {{"time", data::TimeUtils::intervalToString(unsigned(seconds))}}));
}

} // namespace game::screens
