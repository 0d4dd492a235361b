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
    /// The same at whole pixels, so that the rims stay sharp; only the far end stands where the length ends.
    Slices stretchedSharply(double length) const;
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

} // namespace toolkit
