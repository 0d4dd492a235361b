#pragma once

#include "game/ui/cards/Card.h"

namespace proto::main::dictionaryData {
class Avatar;
}

namespace game::ui {

/// Another look of an avatar.
class SkinCard : public Card {
public:
    static int qualityId();

protected:
    explicit SkinCard(std::shared_ptr<const proto::main::dictionaryData::Avatar> avatar) : _avatar(std::move(avatar)) {}
    void createChildren() override;

private:
    std::shared_ptr<const proto::main::dictionaryData::Avatar> _avatar;
};

} // namespace game::ui
