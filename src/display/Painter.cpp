#include "display/Painter.h"

#include "display/Container.h"
#include "display/Filter.h"
#include "display/Gpu.h"
#include "platform/Guard.h"

#include <GLES2/gl2.h>

#include <cmath>
#include <cstddef>

namespace display {

namespace {

// Blending is switched off for opaque pictures of at least this many pixels; smaller ones are worth more in one call
// with their neighbours.
constexpr double LARGE_AREA = 128 * 128;

// As many as 16-bit indices reach.
constexpr size_t QUADS_IN_A_CALL = 65536 / 4;

// Wide enough for whatever an object draws in its own coordinates.
constexpr double EVERYWHERE = 1e6;

constexpr std::string_view ONE_TEXTURE = R"(
    void main() {
        vec4 c = texture2D(t0, uv);
        gl_FragColor = vec4(c.rgb * tint.rgb + c.a * added, c.a * tint.a);
    })";

constexpr std::string_view FOUR_TEXTURES = R"(
    void main() {
        vec4 c;
        if (slot < 0.5) c = texture2D(t0, uv);
        else if (slot < 1.5) c = texture2D(t1, uv);
        else if (slot < 2.5) c = texture2D(t2, uv);
        else c = texture2D(t3, uv);
        gl_FragColor = vec4(c.rgb * tint.rgb + c.a * added, c.a * tint.a);
    })";

constexpr std::string_view ONE_COLOR = "void main() { gl_FragColor = data[0]; }";

// Leaves no trace where the mask is transparent.
constexpr std::string_view MASK_TEXTURES = R"(
    void main() {
        vec4 c;
        if (slot < 0.5) c = texture2D(t0, uv);
        else if (slot < 1.5) c = texture2D(t1, uv);
        else if (slot < 2.5) c = texture2D(t2, uv);
        else c = texture2D(t3, uv);
        if (c.a * tint.a < 0.02) discard;
        gl_FragColor = c;
    })";

TextureStorage& white() {
    static const auto texture = Texture::fromColor(1, 1, 0xFFFFFFFF);
    return *texture->storage();
}

GLenum factor(BlendFactor factor) {
    switch (factor) {
    case BlendFactor::ZERO:
        return GL_ZERO;
    case BlendFactor::ONE:
        return GL_ONE;
    case BlendFactor::SOURCE_COLOR:
        return GL_SRC_COLOR;
    case BlendFactor::ONE_MINUS_SOURCE_COLOR:
        return GL_ONE_MINUS_SRC_COLOR;
    case BlendFactor::DESTINATION_COLOR:
        return GL_DST_COLOR;
    case BlendFactor::ONE_MINUS_DESTINATION_COLOR:
        return GL_ONE_MINUS_DST_COLOR;
    case BlendFactor::SOURCE_ALPHA:
        return GL_SRC_ALPHA;
    case BlendFactor::ONE_MINUS_SOURCE_ALPHA:
        return GL_ONE_MINUS_SRC_ALPHA;
    case BlendFactor::DESTINATION_ALPHA:
        return GL_DST_ALPHA;
    case BlendFactor::ONE_MINUS_DESTINATION_ALPHA:
        return GL_ONE_MINUS_DST_ALPHA;
    }
    return GL_ONE;
}

uint64_t lastPass = 0; // Of all painters.

std::array<float, 4> premultipliedShares(uint32_t argb) {
    const auto share = [&](int shift) { return float(argb >> shift & 0xFF) / 255; };
    return {share(16) * share(24), share(8) * share(24), share(0) * share(24), share(24)};
}

bool isUpright(const Matrix& matrix) {
    return matrix.b == 0 && matrix.c == 0;
}

Rectangle scaled(const Rectangle& area, const Painter::Target& target) {
    const double x = target.viewPort.width / target.area.width;
    const double y = target.viewPort.height / target.area.height;
    return {target.viewPort.x + (area.x - target.area.x) * x, target.viewPort.y + (area.y - target.area.y) * y,
            area.width * x, area.height * y};
}

} // namespace

Painter::Painter() = default;
Painter::~Painter() = default;

// --- The tree ---

void Painter::draw(DisplayObject& child) {
    if (!child.hasVisibleArea())
        return;
    const Matrix parentMatrix = _matrix;
    const double parentAlpha = _alpha;
    const BlendMode parentMode = _blendMode;
    _matrix = parentMatrix * child.matrix();
    _alpha *= child._alpha;
    if (!child._blendMode.isInherited)
        _blendMode = child._blendMode;
    if (child._isSpecial) [[unlikely]]
        drawSpecial(child);
    else if (child._isContainer)
        drawContainer(static_cast<Container&>(child));
    else
        child.render(*this);
    _matrix = parentMatrix;
    _alpha = parentAlpha;
    _blendMode = parentMode;
}

/// An error in a view ends its own drawing, and not that of its neighbours.
void Painter::render(DisplayObject& object) {
    const size_t depth = _passes.size();
    const int clip = _clip, effect = _effect, projection = _projectionIndex;
    if (platform::Guard::run([&] { object.render(*this); }))
        return;
    while (_passes.size() > depth) { // What it had begun goes with it.
        dropCovered();
        end();
    }
    _stencilUse = StencilUse::TEST;
    while (_clip != clip)
        popClip();
    _effect = effect;
    _added = 0;
    _projectionIndex = projection;
    _projection = _pass->projections[size_t(projection)];
    _isInSpace = projection > 0;
    handleNewState();
}

void Painter::drawContainer(Container& container) {
    auto& drawn = container._drawn;
    const auto& pass = *_pass;
    const bool isPlain = _passes.size() == 1 && _effect < 0 && !_isInSpace;
    if (isPlain && drawn.picture == _former->number &&
        std::max(container.lastChange(), DisplayObject::_allChangedAt) <= _former->lookedAt &&
        drawn.matrix == _matrix && drawn.alpha == _alpha && drawn.blendMode == _blendMode && drawn.added == _added &&
        drawn.view == _view) {
        drawAgain(container);
        return;
    }
    const uint64_t number = pass.number;
    const size_t circumstances = pass.circumstances();
    const int missing = _missingPictures;
    const size_t firstCommand = std::max<size_t>(pass.commands.size(), 1) - 1;
    const size_t firstVertex = pass.vertices.size();
    render(container);
    if (isPlain && number == pass.number && circumstances == pass.circumstances() && missing == _missingPictures)
        drawn = {number, _matrix, _view, _alpha, _blendMode, _added, firstCommand, firstVertex, pass.vertices.size()};
    else
        drawn.picture = 0;
}

void Painter::drawAgain(Container& container) {
    auto& drawn = container._drawn;
    auto& pass = *_pass;
    const size_t firstCommand = std::max<size_t>(pass.commands.size(), 1) - 1;
    const size_t firstVertex = pass.vertices.size();
    size_t from = drawn.firstVertex;
    for (size_t i = drawn.firstCommand; from < drawn.endVertex; ++i) {
        const Command& command = _former->commands[i];
        const size_t end = std::min(_former->endOf(i), drawn.endVertex);
        while (from < end) {
            // Neighbours of one picture go together.
            const uint32_t slot = _former->vertices[from].extra >> 24;
            size_t next = from + 4;
            while (next < end && _former->vertices[next].extra >> 24 == slot)
                next += 4;
            uint32_t extra = 0;
            GpuVertex* to = addCorners(command.textures[slot], command.blendMode, next - from, extra);
            std::copy(&_former->vertices[from], &_former->vertices[from] + (next - from), to);
            if (extra >> 24 != slot)
                for (size_t corner = 0; corner < next - from; ++corner)
                    to[corner].extra = (to[corner].extra & 0xFFFFFF) | (extra & 0xFF000000);
            from = next;
        }
    }
    drawn.picture = pass.number;
    drawn.firstCommand = firstCommand;
    drawn.firstVertex = firstVertex;
    drawn.endVertex = pass.vertices.size();
}

void Painter::drawSpecial(DisplayObject& child) {
    if (child._isMask)
        return;
    const auto mask = child.mask();
    if (mask)
        pushMask(*mask, _matrix * (mask->parent() ? mask->matrixTo(&child) : mask->matrix()));
    if (child.filter())
        drawFiltered(child);
    else
        render(child);
    if (mask)
        popMask();
}

void Painter::drawFiltered(DisplayObject& child) {
    if (!Gpu::hasContext())
        return;
    auto& filter = *child.filter();
    const auto& outer = target();
    const double growth = filter.isStill() ? 1 : std::hypot(_matrix.a, _matrix.b);
    const double sharpness = growth * filter.resolution() * outer.viewPort.width / outer.area.width;
    auto& cache = child._extras->filtered;
    const uint64_t lastChange =
        std::max({child.lastChange(), DisplayObject::_picturesChangedAt, DisplayObject::_allChangedAt});
    if (lastChange > cache.lookedAt || cache.context != Gpu::contextNumber() || cache.sharpness != sharpness) {
        cache = {nullptr, {}, sharpness, DisplayObject::lookAtChanges(), Gpu::contextNumber()};
        const int missing = _missingPictures;
        const Rectangle everywhere{-EVERYWHERE, -EVERYWHERE, 2 * EVERYWHERE, 2 * EVERYWHERE};
        begin({.viewPort = Matrix::scaling(sharpness, sharpness).bounds(everywhere),
               .area = everywhere,
               .eye = _matrix.inverted().apply(outer.eye)});
        render(child);
        // Its size follows from what was drawn: views may reach beyond the bounds that they tell. Whole pixels, so that
        // the picture lies on the screen as the object would.
        const Rectangle area = drawnArea();
        const double margin = filter.margin();
        const double left = std::floor((area.x - margin) * sharpness), top = std::floor((area.y - margin) * sharpness);
        const double right = std::ceil((area.right() + margin) * sharpness);
        const double bottom = std::ceil((area.bottom() + margin) * sharpness);
        const int width = std::min(int(right - left), Gpu::maxTextureSize());
        const int height = std::min(int(bottom - top), Gpu::maxTextureSize());
        if (!area.isEmpty()) {
            const auto storage = borrowPicture(width, height);
            cache.area = {left / sharpness, top / sharpness, (right - left) / sharpness, (bottom - top) / sharpness};
            cache.picture = std::make_shared<Texture>(storage);
            auto& inner = _pass->target;
            inner = {storage.get(), width, height, {0, 0, double(width), double(height)}, cache.area};
        }
        end();
        if (_missingPictures != missing)
            cache.context = 0; // Good for this frame only.
    }
    if (cache.picture)
        filter.draw(*this, cache.picture, cache.area);
}

Rectangle Painter::drawnArea() const {
    const auto& pass = *_pass;
    Rectangle all;
    for (size_t i = 0; i < pass.commands.size(); ++i) {
        const auto& command = pass.commands[i];
        if (command.stencilUse != StencilUse::TEST)
            continue;
        Point least{EVERYWHERE, EVERYWHERE}, most{-EVERYWHERE, -EVERYWHERE};
        for (size_t v = command.firstVertex; v < pass.endOf(i); ++v) {
            Point3D place{pass.vertices[v].x, pass.vertices[v].y, 0};
            if (command.projection > 0)
                place = pass.projections[size_t(command.projection)].apply(place);
            least = {std::min(least.x, place.x), std::min(least.y, place.y)};
            most = {std::max(most.x, place.x), std::max(most.y, place.y)};
        }
        Rectangle area{least.x, least.y, most.x - least.x, most.y - least.y};
        if (command.clip >= 0)
            area = area.intersection(pass.clips[size_t(command.clip)].area);
        if (!area.isEmpty())
            all = all.isEmpty() ? area : all.united(area);
    }
    return all;
}

std::shared_ptr<TextureStorage> Painter::borrowPicture(int width, int height) {
    const auto isFree = [](const auto& picture) { return picture.use_count() == 1; };
    for (const auto& picture : _pictures)
        if (isFree(picture) && picture->width() == width && picture->height() == height)
            return picture;
    std::erase_if(_pictures, isFree);
    _pictures.push_back(std::make_shared<TextureStorage>(width, height, TextureStorage::Options{}));
    _pictures.back()->makeDrawable();
    return _pictures.back();
}

// --- Clips and masks ---

void Painter::pushClip(const Rectangle& area) {
    auto& clips = _pass->clips;
    const bool isMask = _isInSpace || !isUpright(_matrix);
    clips.push_back({isMask ? _view : _view.intersection(_matrix.bounds(area)), _clip, isMask});
    _clip = int(clips.size()) - 1;
    updateView();
    if (isMask)
        pushStencil({nullptr, area, _matrix});
}

void Painter::popClip() {
    const ClipArea clip = _pass->clips[size_t(_clip)]; // A copy: masks may hold clips.
    if (clip.isMask)
        popStencil();
    _clip = clip.previous;
    updateView();
}

void Painter::pushMask(DisplayObject& mask, const Matrix& place) {
    const Matrix matrix = std::exchange(_matrix, place);
    if (mask.isPlainRectangle()) {
        pushClip(mask.bounds(&mask));
    } else {
        _pass->clips.push_back({_view, _clip, true});
        _clip = int(_pass->clips.size()) - 1;
        pushStencil({&mask, {}, place});
    }
    _matrix = matrix;
}

void Painter::popMask() {
    popClip();
}

void Painter::pushStencil(const Mask& mask) {
    if (_stencilUse != StencilUse::TEST)
        return; // A mask is drawn: what is masked in it counts whole.
    drawMask(mask, StencilUse::RAISE);
    _pass->masks.push_back(mask);
    ++_stencilLevel;
    handleNewState();
}

void Painter::popStencil() {
    if (_stencilUse != StencilUse::TEST)
        return;
    const Mask mask = _pass->masks.back();
    _pass->masks.pop_back();
    drawMask(mask, StencilUse::LOWER);
    --_stencilLevel;
    handleNewState();
}

void Painter::drawMask(const Mask& mask, StencilUse use) {
    const Matrix matrix = std::exchange(_matrix, mask.matrix);
    const double alpha = std::exchange(_alpha, 1);
    const BlendMode mode = std::exchange(_blendMode, BlendMode::NORMAL);
    _stencilUse = use;
    handleNewState();
    if (mask.object) {
        mask.object->render(*this);
    } else {
        const auto& r = mask.area;
        const auto corner = [](double x, double y) { return Vertex{float(x), float(y), 0, 0}; };
        addQuad(nullptr,
                {corner(r.x, r.y), corner(r.right(), r.y), corner(r.x, r.bottom()), corner(r.right(), r.bottom())});
    }
    _stencilUse = StencilUse::TEST;
    handleNewState();
    _matrix = matrix;
    _alpha = alpha;
    _blendMode = mode;
}

void Painter::updateView() {
    handleNewState();
    const auto& pass = *_pass;
    _view = _clip >= 0 ? pass.clips[size_t(_clip)].area : pass.target.area;
    _edges = {float(_view.x), float(_view.y), float(_view.right()), float(_view.bottom())};
}

void Painter::setEffect(const Effect* effect) {
    auto& effects = _pass->effects;
    if (effect)
        effects.push_back(*effect);
    _effect = effect ? int(effects.size()) - 1 : -1;
    handleNewState();
}

void Painter::setProjection(const Matrix3D& projection) {
    auto& projections = _pass->projections;
    _projection = projection;
    _isInSpace = projection != Matrix3D();
    _projectionIndex = 0;
    if (_isInSpace) {
        projections.push_back(projection);
        _projectionIndex = int(projections.size()) - 1;
    }
    handleNewState();
}

// --- Collecting ---

bool Painter::isMissing(const TextureStorage* picture) {
    const bool isMissing = picture && !picture->isUploaded() && !picture->isDrawable();
    _missingPictures += isMissing;
    return isMissing;
}

inline uint32_t Painter::premultiplied(uint32_t rgba) const {
    const float alpha = float(std::clamp(_alpha, 0.0, 1.0)) * float(rgba >> 24);
    if ((rgba & 0xFFFFFF) == 0xFFFFFF)
        return uint32_t(alpha + 0.5f) * 0x01010101u;
    const float share = alpha / 255;
    const auto channel = [&](int shift) { return uint32_t(float(rgba >> shift & 0xFF) * share + 0.5f) << shift; };
    return channel(0) | channel(8) | channel(16) | uint32_t(alpha + 0.5f) << 24;
}

/// Room for corners that show this picture, and what they carry as `extra`.
inline Painter::GpuVertex* Painter::addCorners(const TextureStorage* picture, BlendMode mode, size_t count,
                                               uint32_t& extra) {
    if (!picture)
        picture = &white();
    if (picture != _slotPicture || mode != _slotMode) {
        _slot = findSlot(picture, mode);
        _slotPicture = picture;
        _slotMode = mode;
    }
    extra = _slot << 24;
    if (_added != 0) [[unlikely]]
        extra |= premultiplied(packColor(_added)) & 0xFFFFFF;
    return _pass->vertices.grow(count);
}

void Painter::addPatch(const TextureStorage& picture, const Patch& patch, bool isOpaque) {
    if (&picture != _slotPicture && isMissing(&picture))
        return;
    const auto a = float(_matrix.a), b = float(_matrix.b), c = float(_matrix.c), d = float(_matrix.d);
    const float x = a * patch.x + c * patch.y + float(_matrix.tx);
    const float y = b * patch.x + d * patch.y + float(_matrix.ty);
    const float acrossX = a * patch.width, acrossY = b * patch.width;
    const float downX = c * patch.height, downY = d * patch.height;

    BlendMode mode = _blendMode;
    if (!_isInSpace) {
        const float left = x + std::min(acrossX, 0.0f) + std::min(downX, 0.0f);
        const float top = y + std::min(acrossY, 0.0f) + std::min(downY, 0.0f);
        const float right = left + std::abs(acrossX) + std::abs(downX);
        const float bottom = top + std::abs(acrossY) + std::abs(downY);
        if (isOutOfView(left, top, right, bottom))
            return;
        if (isOpaque)
            mode = opaqueMode(left, top, right, bottom);
    }

    uint32_t extra = 0;
    GpuVertex* corners = addCorners(&picture, mode, 4, extra);
    const uint32_t color = premultiplied(patch.rgba);
    const auto& uv = patch.uv;
    corners[0] = {x, y, uv[0], uv[1], color, extra};
    corners[1] = {x + acrossX, y + acrossY, uv[2], uv[3], color, extra};
    corners[2] = {x + downX, y + downY, uv[4], uv[5], color, extra};
    corners[3] = {x + acrossX + downX, y + acrossY + downY, uv[6], uv[7], color, extra};
}

void Painter::addQuad(const TextureStorage* picture, const std::array<Vertex, 4>& corners, bool isOpaque) {
    if (picture != _slotPicture && isMissing(picture))
        return;
    const auto a = float(_matrix.a), b = float(_matrix.b), c = float(_matrix.c), d = float(_matrix.d);
    const auto tx = float(_matrix.tx), ty = float(_matrix.ty);
    float x[4];
    float y[4];
    for (size_t i = 0; i < 4; ++i) {
        x[i] = a * corners[i].x + c * corners[i].y + tx;
        y[i] = b * corners[i].x + d * corners[i].y + ty;
    }

    BlendMode mode = _blendMode;
    if (!_isInSpace) {
        const float left = std::min(std::min(x[0], x[1]), std::min(x[2], x[3]));
        const float right = std::max(std::max(x[0], x[1]), std::max(x[2], x[3]));
        const float top = std::min(std::min(y[0], y[1]), std::min(y[2], y[3]));
        const float bottom = std::max(std::max(y[0], y[1]), std::max(y[2], y[3]));
        if (isOutOfView(left, top, right, bottom))
            return;
        if (isOpaque)
            mode = opaqueMode(left, top, right, bottom);
    }

    uint32_t extra = 0;
    GpuVertex* vertices = addCorners(picture, mode, 4, extra);
    uint32_t color = premultiplied(corners[0].rgba);
    for (size_t i = 0; i < 4; ++i) {
        if (i > 0 && corners[i].rgba != corners[i - 1].rgba) [[unlikely]]
            color = premultiplied(corners[i].rgba);
        vertices[i] = {x[i], y[i], corners[i].u, corners[i].v, color, extra};
    }
}

/// Large opaque pictures need no blending, and nothing that they cover.
BlendMode Painter::opaqueMode(float left, float top, float right, float bottom) {
    if (_alpha < 1 || _effect >= 0 || _blendMode != BlendMode::NORMAL || (right - left) * (bottom - top) < LARGE_AREA)
        return _blendMode;
    if (isUpright(_matrix) && coversTarget(left, top, right, bottom))
        dropCovered();
    return BlendMode::NONE;
}

void Painter::addQuads(const TextureStorage* picture, const Vertex* corners, size_t quadCount) {
    if (quadCount == 0 || isMissing(picture))
        return;
    uint32_t extra = 0;
    GpuVertex* out = addCorners(picture, _blendMode, quadCount * 4, extra);
    const auto a = float(_matrix.a), b = float(_matrix.b), c = float(_matrix.c), d = float(_matrix.d);
    const auto tx = float(_matrix.tx), ty = float(_matrix.ty);
    uint32_t color = premultiplied(corners[0].rgba);
    for (size_t i = 0; i < quadCount * 4; ++i) {
        const auto& [x, y, u, v, rgba] = corners[i];
        if (i > 0 && rgba != corners[i - 1].rgba)
            color = premultiplied(rgba);
        out[i] = {a * x + c * y + tx, b * x + d * y + ty, u, v, color, extra};
    }
}

void Painter::addMesh(const TextureStorage* picture, const Vertex* vertices, const uint16_t* indices,
                      size_t indexCount) {
    if (isMissing(picture))
        return;
    const auto isIn = [](const uint16_t* triangle, uint16_t index) {
        return triangle[0] == index || triangle[1] == index || triangle[2] == index;
    };
    for (size_t i = 0; i + 2 < indexCount; i += 3) {
        // Two triangles with a common side make a quad; one alone is a quad with two corners in one place.
        const uint16_t* triangle = indices + i;
        std::array quad{triangle[0], triangle[1], triangle[2], triangle[2]};
        if (i + 5 < indexCount) {
            const uint16_t* next = triangle + 3;
            const auto tip = std::find_if(triangle, next, [&](uint16_t index) { return !isIn(next, index); });
            const auto nextTip = std::find_if(next, next + 3, [&](uint16_t index) { return !isIn(triangle, index); });
            const auto tips = std::count_if(triangle, next, [&](uint16_t index) { return !isIn(next, index); });
            if (tips == 1 && nextTip != next + 3) {
                const auto place = tip - triangle;
                quad = {*tip, triangle[(place + 1) % 3], triangle[(place + 2) % 3], *nextTip};
                i += 3;
            }
        }
        uint32_t extra = 0;
        GpuVertex* out = addCorners(picture, _blendMode, 4, extra);
        for (const uint16_t index : quad)
            *out++ = transformed(vertices[index], extra);
    }
}

Painter::GpuVertex Painter::transformed(const Vertex& vertex, uint32_t extra) const {
    const Point place = _matrix.apply({vertex.x, vertex.y});
    return {float(place.x), float(place.y), vertex.u, vertex.v, premultiplied(vertex.rgba), extra};
}

uint32_t Painter::findSlot(const TextureStorage* picture, BlendMode mode) {
    auto& pass = *_pass;
    if (!std::exchange(_isStateNew, false) && !pass.commands.empty() && pass.commands.back().blendMode == mode) {
        auto& last = pass.commands.back();
        const auto end = last.textures.begin() + last.textureCount;
        const auto known = std::find(last.textures.begin(), end, picture);
        if (known != end)
            return uint32_t(known - last.textures.begin());
        if (last.textureCount < (_effect >= 0 ? 1 : SLOTS)) {
            *end = picture;
            return uint32_t(last.textureCount++);
        }
    }
    pass.commands.push_back(
        {{picture}, 1, mode, _effect, _projectionIndex, _clip, _stencilLevel, _stencilUse, pass.vertices.size()});
    return 0;
}

bool Painter::coversTarget(double left, double top, double right, double bottom) const {
    const auto& area = _pass->target.area;
    return _clip < 0 && _stencilLevel == 0 && _stencilUse == StencilUse::TEST && _effect < 0 && left <= area.x &&
           top <= area.y && right >= area.right() && bottom >= area.bottom();
}

void Painter::dropCovered() {
    auto& pass = *_pass;
    pass.vertices.clear();
    pass.commands.clear();
    pass.number = ++lastPass;
    handleNewState();
}

void Painter::handleNewState() {
    _slotPicture = nullptr;
    _isStateNew = true;
}

// --- To the GPU ---

void Painter::begin(const Target& target) {
    if (_sparePasses.empty())
        _sparePasses.push_back(std::make_unique<Pass>());
    _passes.push_back(std::move(_sparePasses.back()));
    _sparePasses.pop_back();
    _pass = _passes.back().get();

    auto& pass = *_pass;
    pass.target = target;
    pass.number = ++lastPass;
    pass.context = Gpu::contextNumber();
    pass.releaseCount = Gpu::releaseCount();
    if (_passes.size() == 1) {
        pass.lookedAt = DisplayObject::lookAtChanges();
        const auto& last = _former->target;
        if (_former->context != pass.context || _former->releaseCount != pass.releaseCount ||
            last.viewPort != target.viewPort || last.area != target.area)
            _former->number = Pass::USELESS;
    }
    pass.matrix = _matrix;
    pass.alpha = _alpha;
    pass.blendMode = _blendMode;
    pass.added = _added;
    pass.projection = _projection;
    pass.projectionIndex = _projectionIndex;
    pass.clip = _clip;
    pass.stencilLevel = _stencilLevel;
    pass.effect = _effect;
    pass.projections.assign(1, Matrix3D());
    resetState();
}

void Painter::resetState() {
    _matrix = Matrix();
    _alpha = 1;
    _blendMode = BlendMode::NORMAL;
    _added = 0;
    _clip = -1;
    _stencilLevel = 0;
    _stencilUse = StencilUse::TEST;
    _effect = -1;
    setProjection(Matrix3D());
    updateView();
}

void Painter::end() {
    auto pass = std::move(_passes.back());
    _passes.pop_back();
    _pass = _passes.empty() ? nullptr : _passes.back().get();
    execute(*pass);

    _matrix = pass->matrix;
    _alpha = pass->alpha;
    _blendMode = pass->blendMode;
    _added = pass->added;
    _projection = pass->projection;
    _projectionIndex = pass->projectionIndex;
    _isInSpace = _projectionIndex > 0;
    _clip = pass->clip;
    _stencilLevel = pass->stencilLevel;
    _effect = pass->effect;
    if (_pass)
        updateView();

    pass->effects.clear();
    pass->projections.clear();
    pass->clips.clear();
    pass->masks.clear();
    pass->kept.clear();
    if (!_pass)
        std::swap(_former, pass);
    pass->vertices.clear();
    pass->commands.clear();
    _sparePasses.push_back(std::move(pass));
}

void Painter::execute(Pass& pass) {
    if (!Gpu::hasContext() || pass.target.width <= 0)
        return;
    Gpu::uploadNow(white());
    const auto& target = pass.target;
    const bool isWindow = !target.storage;
    const auto viewPort = [&](const Rectangle& r) {
        const int left = int(std::lround(r.x)), top = int(std::lround(r.y));
        const int right = int(std::lround(r.right())), bottom = int(std::lround(r.bottom()));
        return std::array{left, isWindow ? target.height - bottom : top, right - left, bottom - top};
    };

    glDisable(GL_SCISSOR_TEST);
    glDisable(GL_STENCIL_TEST);
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    glStencilMask(0xFF);
    glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
    Gpu::bindTarget(target.storage);
    if (target.isCleared) {
        const auto color = premultipliedShares(target.background);
        glClearColor(color[0], color[1], color[2], color[3]);
        glClearStencil(0);
        glClear(GL_COLOR_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
    }
    if (pass.commands.empty())
        return;
    const auto port = viewPort(target.viewPort);
    glViewport(port[0], port[1], port[2], port[3]);

    prepareBuffers(pass);

    // From the target's coordinates to the GPU's; a texture has its first row where the window has its last.
    const double upward = isWindow ? -1 : 1;
    const Matrix3D toGpu = Matrix3D::translation(-1, -upward, 0) *
                           Matrix3D::scaling(2 / target.area.width, 2 * upward / target.area.height, 0) *
                           Matrix3D::translation(-target.area.x, -target.area.y, 0);

    const Program* program = nullptr;
    int projection = -1;
    for (size_t i = 0; i < pass.commands.size(); ++i) {
        const auto& command = pass.commands[i];
        const auto* effect = command.effect >= 0 ? &pass.effects[size_t(command.effect)] : nullptr;
        const bool isMask = command.stencilUse != StencilUse::TEST;
        const bool isOverdraw = _overdrawColor && isWindow && !isMask;
        const Program* wanted = isMask                     ? &Program::get("mask", MASK_TEXTURES)
                                : isOverdraw               ? &Program::get("one colour", ONE_COLOR)
                                : effect                   ? effect->program
                                : command.textureCount > 1 ? &Program::get("four textures", FOUR_TEXTURES)
                                                           : &Program::get("one texture", ONE_TEXTURE);
        if (wanted != program) {
            program = wanted;
            projection = -1;
            Gpu::useProgram(*program);
        }
        if (projection != command.projection) {
            projection = command.projection;
            const Matrix3D full = toGpu * pass.projections[size_t(projection)];
            std::array<float, 16> numbers;
            std::transform(full.m.begin(), full.m.end(), numbers.begin(), [](double n) { return float(n); });
            glUniformMatrix4fv(program->_projection, 1, GL_FALSE, numbers.data());
        }
        if (isOverdraw) {
            glUniform4fv(program->_data, 1, premultipliedShares(*_overdrawColor).data());
        } else if (effect && !isMask) {
            glUniform4fv(program->_data, 8, effect->data.data());
            for (size_t slot = 0; slot < effect->textures.size(); ++slot)
                if (effect->textures[slot])
                    Gpu::bindTexture(int(slot) + 1, *effect->textures[slot]);
        }
        for (int slot = 0; slot < command.textureCount; ++slot)
            Gpu::bindTexture(slot, *command.textures[size_t(slot)]);

        if (command.clip >= 0) {
            const auto box = viewPort(scaled(pass.clips[size_t(command.clip)].area, target));
            glEnable(GL_SCISSOR_TEST);
            glScissor(box[0], box[1], std::max(0, box[2]), std::max(0, box[3]));
        } else {
            glDisable(GL_SCISSOR_TEST);
        }

        const GLboolean isColored = !isMask;
        glColorMask(isColored, isColored, isColored, isColored);
        if (command.stencilLevel > 0 || isMask) {
            glEnable(GL_STENCIL_TEST);
            glStencilFunc(GL_EQUAL, command.stencilLevel, 0xFF);
            glStencilOp(GL_KEEP, GL_KEEP,
                        command.stencilUse == StencilUse::RAISE   ? GL_INCR
                        : command.stencilUse == StencilUse::LOWER ? GL_DECR
                                                                  : GL_KEEP);
        } else {
            glDisable(GL_STENCIL_TEST);
        }

        const BlendMode mode = isOverdraw ? BlendMode::NORMAL : command.blendMode;
        if (mode == BlendMode::NONE) {
            glDisable(GL_BLEND);
        } else {
            glEnable(GL_BLEND);
            glBlendFunc(factor(mode.source), factor(mode.destination));
        }

        for (size_t first = command.firstVertex; first < pass.endOf(i); first += QUADS_IN_A_CALL * 4)
            drawQuads(first, std::min((pass.endOf(i) - first) / 4, QUADS_IN_A_CALL),
                      _isWireFrame && isWindow && !isMask);
    }
}

void Painter::prepareBuffers(const Pass& pass) {
    if (_bufferContext != Gpu::contextNumber()) {
        _bufferContext = Gpu::contextNumber();
        std::vector<uint16_t> indices;
        for (size_t first = 0; first < QUADS_IN_A_CALL * 4; first += 4)
            for (const size_t corner : {0, 1, 2, 1, 3, 2})
                indices.push_back(uint16_t(first + corner));
        glGenBuffers(1, &_vertexBuffer);
        glGenBuffers(1, &_indexBuffer);
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _indexBuffer);
        glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indices.size() * sizeof(uint16_t)), indices.data(),
                     GL_STATIC_DRAW);
    }
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _indexBuffer);
    glBindBuffer(GL_ARRAY_BUFFER, _vertexBuffer);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(pass.vertices.bytesToSend()), pass.vertices.data(), GL_STREAM_DRAW);
    for (GLuint attribute = 0; attribute < 4; ++attribute)
        glEnableVertexAttribArray(attribute);
}

void Painter::drawQuads(size_t firstVertex, size_t count, bool onlyEdges) {
    const size_t base = firstVertex * sizeof(GpuVertex);
    const auto at = [&](size_t offset) { return reinterpret_cast<const void*>(base + offset); };
    glVertexAttribPointer(0, 2, GL_FLOAT, GL_FALSE, sizeof(GpuVertex), at(offsetof(GpuVertex, x)));
    glVertexAttribPointer(1, 2, GL_FLOAT, GL_FALSE, sizeof(GpuVertex), at(offsetof(GpuVertex, u)));
    glVertexAttribPointer(2, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(GpuVertex), at(offsetof(GpuVertex, color)));
    glVertexAttribPointer(3, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(GpuVertex), at(offsetof(GpuVertex, extra)));
    ++_drawCalls;
    if (!onlyEdges) {
        glDrawElements(GL_TRIANGLES, GLsizei(count * 6), GL_UNSIGNED_SHORT, nullptr);
        return;
    }
    for (size_t i = 0; i < count * 2; ++i)
        glDrawElements(GL_LINE_LOOP, 3, GL_UNSIGNED_SHORT, reinterpret_cast<const void*>(i * 3 * sizeof(uint16_t)));
}

} // namespace display
