#include "game/screens/main/StreakReward.h"

#include "game/ui/GameImage.h"
#include "game/ui/cards/ResourceCard.h"
#include "game/ui/text/GameTextField.h"
#include "proto/common.pb.h"
#include "toolkit/component/ScaleImage.h"

namespace game::screens {

using toolkit::SimpleGroup;

StreakReward::StreakReward(const Step& step) : VerticalGroup(20, toolkit::HorizontalAlign::CENTER), _step(step) {}

void StreakReward::createChildren() {
    VerticalGroup::createChildren();
    const auto counter = add<SimpleGroup>();
    counter->add<ui::GameImage>(_step.isReached ? "streak.counter.bg_active" : "streak.counter.bg")->center();
    const auto number = counter->add<ui::GameTextField>(ui::BitmapTextFormats::MEDIUM_50_GRADIENT);
    number->setText(std::to_string(_step.streak));
    number->center();

    const auto prize = add<SimpleGroup>();
    const auto card = prize->add<ui::ResourceCard>();
    card->setResourceId(proto::common::Resources::COINS);
    card->setAmount(_step.coins);
    if (_step.isNext) {
        const auto frame = prize->add<toolkit::ScaleImage>(ui::textureOf("streak.next_reward_bg"));
        frame->fill();
        frame->margin().setTo(-5, -5, -10, -2);
    }
}

} // namespace game::screens
