#pragma once

#include "toolkit/component/CutImage.h"

namespace toolkit {

/// Grows across only: buttons, ribbons, separators. Its height is the texture's.
class HScale3Bar : public CutImage {
public:
    void setHeight(double) override {}

protected:
    explicit HScale3Bar(TexturePtr texture, double first = -1, double middle = 2);
    void applySize() override;
};

} // namespace toolkit
