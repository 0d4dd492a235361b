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
        : Cut(textureLength, firstLength, middleLength, middleLength) {}
    /// As if the middle had another length when it is put there.
    Cut(double textureLength, double firstLength, double middleLength, double centeredLength);

    /// Another texture, or its picture has come: the near cuts stay, and the far part is what is left.
    void fit(double textureLength);

    /// The middle takes what is left of the length; a length without room for it squeezes the ends.
    Slices stretched(double length) const;
    /// The same at whole pixels, so that the rims stay sharp; only the far end stands where the length ends.
    Slices stretchedSharply(double length) const;
    /// The middle is repeated as often as it takes, all alike a little narrower.
    Slices repeated(double length) const;
    /// At which the repeated ones keep their size.
    int closestLength(double length) const;

private:
    bool _isCentered;
    double _centeredLength;
};

/// The base of pictures that grow without distorting their rims.
class CutImage : public Textured<SlicedPicture> {
protected:
    CutImage(TexturePtr texture, double left, double top, double centerWidth, double centerHeight);

    void applySize() final;
    virtual Slices columns(double width) const = 0;
    virtual Slices rows(double height) const = 0;

    Cut horizontal;
    Cut vertical;
};

} // namespace toolkit
