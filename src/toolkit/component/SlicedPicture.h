#pragma once

#include "display/DisplayObject.h"
#include "display/Painter.h"

#include <vector>

namespace toolkit {

/// One axis of a piece: where it stands, and what of the texture it shows. Pixels; the texture's are those before its
/// empty border was trimmed.
struct Slice {
    double begin;
    double end;
    double textureBegin;
    double textureEnd;
};
using Slices = std::vector<Slice>;

/// A texture cut into pieces that are stretched or repeated each for itself.
class SlicedPicture : public display::DisplayObject {
public:
    const display::TexturePtr& texture() const { return _texture; }
    virtual void setTexture(display::TexturePtr texture) { _texture = std::move(texture), changed(); }
    uint32_t color() const { return _color; }
    void setColor(uint32_t rgb) { set(_color, rgb); }

    void render(display::Painter& painter) override;

protected:
    explicit SlicedPicture(display::TexturePtr texture) : _texture(std::move(texture)) {}

    void clearPieces() { _pieces.clear(), changed(); }
    /// Every column with every row.
    void addPieces(const Slices& columns, const Slices& rows);

private:
    std::vector<std::array<display::Vertex, 4>> _pieces;
    display::TexturePtr _texture;
    uint32_t _color = 0xFFFFFF;
};

} // namespace toolkit
