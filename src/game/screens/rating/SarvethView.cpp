#include "game/screens/rating/SarvethView.h"

#include "game/dictionary/DictionariesManager.h"
#include "game/screens/rating/LadderLayers.h"
#include "game/ui/GameImage.h"
#include "game/ui/text/GameTextField.h"
#include "proto/dictionary/progress.pb.h"

namespace game::screens {

void SarvethView::createChildren() {
    VerticalGroup::createChildren();
    const auto rank = dic().getRatingRank(dic().getParameterInt("rating.id_sarveth_league"));
    const auto title = add<ui::GameTextField>(ui::BitmapTextFormats::MEDIUM_60_GOLD);
    title->setText(rank ? rank->title() : "");
    title->onLayer(LadderLayers::NUMBERS);
    add<ui::GameImage>("sarveth.isle")->onLayer(LadderLayers::MARKS);
}

void SarvethView::initInstance() {
    VerticalGroup::initInstance();
    setSize(LadderSizes::WIDTH, HEIGHT);
}

} // namespace game::screens
