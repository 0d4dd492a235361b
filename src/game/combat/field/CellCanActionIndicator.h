#pragma once

#include "game/animation/ParticleManager.h"
#include "toolkit/display/SmartDisplayObjectContainer.h"

namespace game::combat {

/// Sparks in the colour of a stone that a swap or a spell would take.
class CellCanActionIndicator : public toolkit::SmartDisplayObjectContainer {
public:
    void start();
    /// It leaves its cell.
    void stop();

protected:
    explicit CellCanActionIndicator(int cellId) : _cellId(cellId) {}
    void initInstance() override;
    void destroy() override;

private:
    void applyParticles(const std::shared_ptr<animation::ParticleAnimation>& particles);
    void showParticles();

    int _cellId;
    bool _isStarted = false;
    std::shared_ptr<animation::ParticleAnimation> _particles;
};

} // namespace game::combat
