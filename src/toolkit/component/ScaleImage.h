#pragma once

#include "toolkit/component/SlicedPicture.h"
#include "toolkit/component/Textured.h"

namespace toolkit {

/// Where an axis of a texture is cut: what lies before and behind the middle keeps its size.
struct Cut {
    double first;
    double middle;
    double last;

    /// -1 puts the middle in the middle.
    Cut(double textureLength, double firstLength, double middleLength)
        : first(firstLength < 0 ? std::trunc((textureLength - middleLength) / 2) : firstLength), middle(middleLength),
          last(textureLength - first - middle) {}

    /// The middle takes what is left of the length; a length without room for it squeezes the ends.
    Slices stretched(double length) const;
    /// The middle is repeated as often as it takes, all alike a little narrower.
    Slices repeated(double length) const;
    /// At which the repeated ones keep their size.
    int closestLength(double length) const;
};

/// The base of pictures that grow without distorting their rims.
class CutImage : public Textured<SlicedPicture> {
protected:
    CutImage(TexturePtr texture, double left, double top, double centerWidth, double centerHeight);

    /// Sizes set later keep the cuts, whatever texture comes.
    Cut horizontal;
    Cut vertical;
};

/// Corners keep their size, all between them stretches. The usual background of panels and windows.
class ScaleImage : public CutImage {
protected:
    explicit ScaleImage(TexturePtr texture, double left = -1, double top = -1, double centerWidth = 1,
                        double centerHeight = 1)
        : CutImage(std::move(texture), left, top, centerWidth, centerHeight) {}
    void applySize() override;
};

/// Corners keep their size, all between them is repeated.
class NewTiledImage : public CutImage {
public:
    int getClosestWidth(double width) const { return horizontal.closestLength(width); }
    int getClosestHeight(double height) const { return vertical.closestLength(height); }

protected:
    explicit NewTiledImage(TexturePtr texture, double left = -1, double top = -1, double centerWidth = 10,
                           double centerHeight = 10)
        : CutImage(std::move(texture), left, top, centerWidth, centerHeight) {}
    void applySize() override;
};

/// Grows across only: buttons, ribbons, separators. Its height is the texture's.
class HScale3Bar : public CutImage {
public:
    void setHeight(double) override {}

protected:
    explicit HScale3Bar(TexturePtr texture, double first = -1, double middle = 2);
    void applySize() override;
};

/// Grows down only.
class VScale3Bar : public CutImage {
public:
    void setWidth(double) override {}

protected:
    explicit VScale3Bar(TexturePtr texture, double first = -1, double middle = 2);
    void applySize() override;
};

} // namespace toolkit
