#include "game/combat/field/CellCanActionIndicator.h"

#include "game/combat/field/CellView.h"
#include "game/dictionary/DictionariesManager.h"

namespace game::combat {

void CellCanActionIndicator::initInstance() {
    SmartDisplayObjectContainer::initInstance();
    setTouchable(false);
    animation::ParticleManager::getParticles(
        dic().getAnimation("combat.indicator"), {this, &CellCanActionIndicator::applyParticles});
}

void CellCanActionIndicator::destroy() {
    stop();
    _particles = nullptr;
    SmartDisplayObjectContainer::destroy();
}

void CellCanActionIndicator::applyParticles(const std::shared_ptr<animation::ParticleAnimation>& particles) {
    if (!particles)
        return;
    _particles = particles;
    _particles->setColorHex(0xFF000000 | CellView::colorOf(_cellId));
    _particles->getView()->setPosition(CellView::HALF_SIZE, CellView::HALF_SIZE);
    if (_isStarted)
        showParticles();
}

void CellCanActionIndicator::start() {
    if (isDisposed() || std::exchange(_isStarted, true))
        return;
    if (_particles)
        showParticles();
}

void CellCanActionIndicator::stop() {
    if (!std::exchange(_isStarted, false))
        return;
    removeFromParent();
    if (_particles)
        _particles->stop();
}

void CellCanActionIndicator::showParticles() {
    addChild(_particles->getView());
    _particles->start();
}

} // namespace game::combat
