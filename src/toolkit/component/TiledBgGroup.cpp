#include "toolkit/component/TiledBgGroup.h"

#include "toolkit/component/NewTiledImage.h"
#include "toolkit/component/groups/SimpleLayout.h"

namespace toolkit {

/// The background fills the group and so has no say in its size but this.
class TiledBgGroup::Layout : public SimpleLayout {
public:
    std::shared_ptr<NewTiledImage> background;

    void calculateWrapSizes(const Group& group) override {
        // The padding keeps the content off the rim, not the background.
        Borders& margin = background->margin();
        margin.setLeft(-group.padding().left()), margin.setRight(-group.padding().right());
        margin.setTop(-group.padding().top()), margin.setBottom(-group.padding().bottom());
        SimpleLayout::calculateWrapSizes(group);
        _width = std::max(_width, double(background->getClosestWidth(_width)));
        _height = std::max(_height, double(background->getClosestHeight(_height)));
    }
};

TiledBgGroup::TiledBgGroup(TexturePtr texture, double left, double top, double centerWidth, double centerHeight)
    : Group(std::make_unique<Layout>()), _texture(std::move(texture)), _left(left), _top(top),
      _centerWidth(centerWidth), _centerHeight(centerHeight) {}

void TiledBgGroup::createChildren() {
    Group::createChildren();
    auto background = platform::create<NewTiledImage>(_texture, _left, _top, _centerWidth, _centerHeight);
    static_cast<Layout&>(layout()).background = background;
    background->fill();
    addChild(background);
}

} // namespace toolkit
