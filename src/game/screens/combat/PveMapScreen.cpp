#include "game/screens/combat/PveMapScreen.h"

#include "display/TouchEvent.h"
#include "game/assets/AssetLink.h"
#include "game/assets/GameTexturesManager.h"
#include "game/combat/model/CombatScreenParams.h"
#include "game/combat/model/PveManager.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/screens/combat/PveMapNode.h"
#include "game/screens/combat/PveNodeInfoWindow.h"
#include "game/ui/buttons/PictureButton.h"
#include "proto/dictionary/campaign.pb.h"
#include "toolkit/component/groups/HorizontalGroup.h"
#include "toolkit/component/groups/scrollable/HorizontalScrollableGroup.h"

#include <algorithm>
#include <set>

namespace game::screens {

using combat::PveManager;
using toolkit::Anchor;
using toolkit::ButtonComponent;
using ui::HeaderCounterTypes;

namespace {

constexpr double PICTURE_HEIGHT = 1080; // Combats have their places on pictures of this height.
constexpr double NEAR = 400;

} // namespace

/// A part of the country. As long as the player is far from it, it only keeps its place: each takes 11 MB.
class PveMapScreen::Picture : public toolkit::SmartImage {
public:
    void show() {
        if (!std::exchange(_isShown, true))
            setTexture(assets::GameTexturesManager::getInstance().getTextureByDicLink(_link, {.hasMipMaps = false}));
    }

protected:
    explicit Picture(std::string dicLink) : _link(std::move(dicLink)) {}
    void initInstance() override {
        SmartImage::initInstance();
        const auto link = assets::AssetLink::parse(_link);
        if (link && link->width > 0 && link->height > 0)
            setSize(link->width, link->height);
        else
            show(); // Only it knows its size.
    }

private:
    std::string _link;
    bool _isShown = false;
};

PveMapScreen::PveMapScreen() {
    header.needHeaderBg = false;
    header.counterTypes = {HeaderCounterTypes::COINS, HeaderCounterTypes::DIAMONDS};
    setBackground("world.bg");
    setPlaylist("pve");
    setOpaque(true);
}

void PveMapScreen::createChildren() {
    BaseScreen::createChildren();
    _window = add<toolkit::HorizontalScrollableGroup>();
    _window->fill();
    _window->setHAlign(toolkit::HorizontalAlign::CENTER);
    _window->offsetChangedCallback = {this, [this] { showPictures(-_window->scrollOffset(), NEAR); }};
    _window->addEventListener(display::TouchEvent::TOUCH, {this, &PveMapScreen::handleTouch});
    _map = platform::create<toolkit::SimpleGroup>();
    _country = _map->add<toolkit::HorizontalGroup>();
    _window->addContentObject(_map);
    addButtons();
    toolkit::StageSizeProcessor::registerListener(this);
    handleStageResize(toolkit::StageSizeProcessor::width(), toolkit::StageSizeProcessor::height());
}

/// A phone may be unfolded while the map is open.
void PveMapScreen::handleStageResize(int, int height) {
    _map->setScale(std::max(1.0, height / PICTURE_HEIGHT));
}

void PveMapScreen::addButtons() {
    const auto arena = add<ui::PictureButton>("arena_button");
    arena->place(Anchor::BOTTOM_LEFT, {.left = 30, .bottom = 30});
    arena->addEventListener(ButtonComponent::TRIGGERED, {this, &PveMapScreen::close});
    _arenaButton = arena;
    const auto play = add<ui::PictureButton>("pve_play_button");
    play->place(Anchor::BOTTOM_RIGHT, {.right = 30, .bottom = 30});
    play->addEventListener(
        ButtonComponent::TRIGGERED, {this, [this] { platform::create<PveNodeInfoWindow>(_playCombat)->open(); }});
    _playButton = play;
}

void PveMapScreen::applyParams(std::shared_ptr<navigation::BaseScreenParams> params) {
    BaseScreen::applyParams(params);
    const auto* own = dynamic_cast<const combat::PveMapScreenParams*>(params.get());
    _segment = dic().getPveSegment(own ? own->segmentId : PveManager::getTutorialSegmentId());
    for (const auto& node : std::exchange(_nodes, {}))
        node->removeFromParent(true);
    _country->removeAllChildren(true);
    _pictures.clear();
    if (!_segment)
        return;
    for (const auto& picture : _segment->pictures())
        _pictures.push_back(_country->add<Picture>(picture));
    for (const auto& combat : dic().getPveCombatsBySegment(_segment->segment_id()))
        addNode(combat);
}

void PveMapScreen::addNode(const CombatPtr& combat) {
    const auto node = _map->add<PveMapNode>(combat);
    node->addEventListener(ButtonComponent::TRIGGERED, whileAlive([combat](platform::Event& event) {
        event.stopPropagation();
        platform::create<PveNodeInfoWindow>(combat)->open();
    }));
    _nodes.push_back(node);
}

void PveMapScreen::prepareForShow() {
    BaseScreen::prepareForShow();
    showPlayCombat();
    _arenaButton->setVisible(
        PveManager::getInstance().isCombatCompleted(dic().getParameterInt("combat.pve.last_tutorial_combat")));
}

/// Whoever looked elsewhere finds the map as he left it, until the journey goes on.
void PveMapScreen::showPlayCombat() {
    const auto before = std::exchange(_playCombat, findPlayCombat());
    _playButton->setVisible(_playCombat != nullptr);
    double windowBegin = -_window->scrollOffset();
    if (_playCombat && (!before || before->combat_id() != _playCombat->combat_id())) {
        const double place = _playCombat->point().x() * _map->scaleX();
        _window->scrollToPosition(place);
        windowBegin = place - toolkit::StageSizeProcessor::halfWidth();
    }
    showPictures(windowBegin, NEAR); // The screen waits for them.
}

/// A quick finger would be there before the picture.
void PveMapScreen::handleTouch(display::TouchEvent& event) {
    if (event.touch().phase == display::TouchPhase::BEGAN)
        showPictures(-_window->scrollOffset(), toolkit::StageSizeProcessor::width());
}

/// Those in a window that begins there, and as far beside it.
void PveMapScreen::showPictures(double windowBegin, double distance) {
    const double scale = _map->scaleX();
    double length = 0;
    for (const auto& picture : _pictures)
        length += picture->width() * scale;
    const double window = toolkit::StageSizeProcessor::width();
    const double begin = std::clamp(windowBegin, 0.0, std::max(0.0, length - window));
    double left = 0;
    for (const auto& picture : _pictures) {
        const double right = left + picture->width() * scale;
        if (left < begin + window + distance && right > begin - distance)
            picture->show();
        left = right;
    }
}

PveMapScreen::CombatPtr PveMapScreen::findPlayCombat() const {
    if (!_segment)
        return nullptr;
    const auto& campaign = PveManager::getInstance();
    std::set<int> visited;
    for (int id = _segment->last_combat_id(); visited.insert(id).second;) {
        const auto combat = dic().getPveCombat(id);
        if (!combat || combat->segment_id() != _segment->segment_id() || campaign.isCombatCompleted(id))
            break;
        if (campaign.isCombatUnlocked(id))
            return combat;
        id = combat->prev_combat_id();
    }
    return dic().getPveCombat(_segment->last_combat_id());
}

void PveMapScreen::completeShow() {
    BaseScreen::completeShow();
    const int last = PveManager::getInstance().lastCompletedCombatId();
    for (const auto& node : _nodes) {
        const auto& combat = *node->pveCombat();
        if (combat.combat_id() == last || (combat.has_prev_combat_id() && combat.prev_combat_id() == last))
            node->updateStateAnimated();
        else
            node->updateState();
    }
}

} // namespace game::screens
