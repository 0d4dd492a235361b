#pragma once

#include "game/ui/text/GameTextField.h"
#include "toolkit/component/ScaleImage.h"
#include "toolkit/component/groups/SimpleGroup.h"

#include <string>

namespace game::screens {

/// One who takes part in a competition: place, name and score. The player's own is golden.
class PlaceView : public toolkit::SimpleGroup {
public:
    static constexpr double WIDTH = 780, HEIGHT = 88;

    struct Entry {
        std::string place;
        std::string nick;
        int score = 0;
        bool isPlayer = false;
    };
    void show(const Entry& entry);
    void setNick(const std::string& nick) { _nick->setText(nick); }

protected:
    explicit PlaceView(std::string scoreIconKey) : _scoreIconKey(std::move(scoreIconKey)) {}
    void createChildren() override;
    void initInstance() override;

private:
    std::string _scoreIconKey;
    bool _isPlayer = false;
    std::shared_ptr<toolkit::ScaleImage> _background;
    std::shared_ptr<ui::GameTextField> _place;
    std::shared_ptr<ui::GameTextField> _nick;
    std::shared_ptr<ui::GameTextField> _score;
};

} // namespace game::screens
