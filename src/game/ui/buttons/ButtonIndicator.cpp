#include "game/ui/buttons/ButtonIndicator.h"

namespace game::ui {

namespace {

constexpr double SIZE = 51;

} // namespace

void ButtonIndicator::initInstance() {
    SimpleGroup::initInstance();
    setSize(SIZE, SIZE);
    _image = add<GameImage>();
    _image->center();
    _marks = platform::create<ContentMarks>();
    _marks->setHandler({this, &ButtonIndicator::update});
    update();
}

void ButtonIndicator::update() {
    setVisible(_marks->isLocked() || _marks->haveChanges());
    if (visible())
        _image->setTextureKey(_marks->isLocked() ? "lock.blue.s" : "indicator");
}

} // namespace game::ui
