#pragma once

#include "display/Container.h"
#include "display/RenderTexture.h"
#include "toolkit/component/SmartImage.h"

namespace game::combat {

/// A picture that blows away from the right to the left, with the edge that a mask gives it.
class DisappearingImage : public toolkit::SmartImage {
public:
    double progress() const { return _progress; }
    /// 0: all of it is there. 1: hardly anything.
    void setProgress(double progress);

protected:
    /// The mask covers what is kept at its right end.
    DisappearingImage(toolkit::TexturePtr source, toolkit::TexturePtr mask);
    void initInstance() override;

private:
    void draw();

    toolkit::TexturePtr _source;
    toolkit::TexturePtr _maskTexture;
    display::RenderTexture _target;
    std::shared_ptr<display::Container> _content;
    std::shared_ptr<display::Container> _edge;
    double _progress = 0;
};

} // namespace game::combat
