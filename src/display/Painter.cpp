#include "display/Painter.h"

#include "display/Container.h"
#include "display/Filter.h"
#include "display/Gpu.h"
#include "platform/Guard.h"

#include <cmath>

namespace display {

namespace {

// Blending is switched off for opaque pictures of at least this many pixels; smaller ones are worth more in one call
// with their neighbours.
constexpr double LARGE_AREA = 128 * 128;

// Wide enough for whatever an object draws in its own coordinates.
constexpr double EVERYWHERE = 1e6;

TextureStorage& white() {
    static const auto texture = Texture::fromColor(1, 1, 0xFFFFFFFF);
    return *texture->storage();
}

uint64_t lastPass = 0; // Of all painters.

/// A matrix as corners need it: exact enough, and half as dear.
struct Transform {
    explicit Transform(const Matrix& m)
        : a(float(m.a)), b(float(m.b)), c(float(m.c)), d(float(m.d)), tx(float(m.tx)), ty(float(m.ty)) {}
    float a, b, c, d, tx, ty;
};

bool isUpright(const Matrix& matrix) {
    return matrix.b == 0 && matrix.c == 0;
}

} // namespace

Painter::Painter() = default;
Painter::~Painter() = default;

// --- The tree ---

void Painter::draw(DisplayObject& child) {
    if (!child.hasVisibleArea())
        return;
    const State outer = _state;
    _state.matrix = outer.matrix * child.matrix();
    _state.alpha *= child._alpha;
    if (!child._blendMode.isInherited)
        _state.blendMode = child._blendMode;
    if (child._isSpecial) [[unlikely]]
        drawSpecial(child);
    else if (child._isContainer)
        drawContainer(static_cast<Container&>(child));
    else
        child.render(*this);
    _state = outer;
}

/// An error in a view ends its own drawing, and not that of its neighbours.
void Painter::render(DisplayObject& object) {
    const size_t depth = _passes.size();
    const State before = _state;
    if (platform::Guard::run([&] { object.render(*this); }))
        return;
    while (_passes.size() > depth) { // What it had begun goes with it.
        dropCovered();
        end();
    }
    while (_state.clip != before.clip)
        popClip();
    _state = before;
    handleNewState();
}

void Painter::drawContainer(Container& container) {
    auto& drawn = container._drawn;
    const auto& pass = *_pass;
    const bool isPlain = _passes.size() == 1 && _state.effect < 0 && !_state.isInSpace();
    if (isPlain && drawn.picture == _former->number &&
        std::max(container.lastChange(), DisplayObject::_allChangedAt) <= _former->lookedAt &&
        drawn.matrix == _state.matrix && drawn.alpha == _state.alpha && drawn.blendMode == _state.blendMode &&
        drawn.added == _state.added && drawn.view == _view) {
        drawAgain(container);
        return;
    }
    const uint64_t number = pass.number;
    const size_t circumstances = pass.circumstances();
    const int missing = _missingPictures;
    const size_t firstCommand = std::max<size_t>(pass.commands.size(), 1) - 1;
    const size_t firstCorner = pass.corners.size();
    render(container);
    if (isPlain && number == pass.number && circumstances == pass.circumstances() && missing == _missingPictures)
        drawn = {number, _state.matrix, _view, _state.alpha, _state.blendMode, _state.added, firstCommand, firstCorner,
            pass.corners.size()};
    else
        drawn.picture = 0;
}

void Painter::drawAgain(Container& container) {
    auto& drawn = container._drawn;
    auto& pass = *_pass;
    const size_t firstCommand = std::max<size_t>(pass.commands.size(), 1) - 1;
    const size_t firstCorner = pass.corners.size();
    size_t from = drawn.firstCorner;
    for (size_t i = drawn.firstCommand; from < drawn.endCorner; ++i) {
        const Pass::Command& command = _former->commands[i];
        const size_t end = std::min(_former->endOf(i), drawn.endCorner);
        while (from < end) {
            // Neighbours of one picture go together.
            const uint32_t slot = _former->corners[from].extra >> 24;
            size_t next = from + 4;
            while (next < end && _former->corners[next].extra >> 24 == slot)
                next += 4;
            uint32_t extra = 0;
            Pass::Corner* to = addCorners(command.textures[slot], command.blendMode, next - from, extra);
            pass.commands.back().isDyed |= command.isDyed;
            std::copy(&_former->corners[from], &_former->corners[from] + (next - from), to);
            if (extra >> 24 != slot)
                for (size_t corner = 0; corner < next - from; ++corner)
                    to[corner].extra = (to[corner].extra & 0xFFFFFF) | (extra & 0xFF000000);
            from = next;
        }
    }
    drawn.picture = pass.number;
    drawn.firstCommand = firstCommand;
    drawn.firstCorner = firstCorner;
    drawn.endCorner = pass.corners.size();
}

void Painter::drawSpecial(DisplayObject& child) {
    if (child._isMask)
        return;
    const auto mask = child.mask();
    if (mask)
        pushMask(*mask, _state.matrix * (mask->parent() ? mask->matrixTo(&child) : mask->matrix()));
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
    const double growth = filter.isStill() ? 1 : std::hypot(_state.matrix.a, _state.matrix.b);
    const double sharpness = growth * filter.resolution() * outer.viewPort.width / outer.area.width;
    auto& cache = child._extras->filtered;
    const double margin = filter.margin();
    const uint64_t lastChange = std::max(child.lastChange(), DisplayObject::_allChangedAt);
    if (lastChange > cache.lookedAt || cache.context != Gpu::contextNumber() || cache.sharpness != sharpness ||
        cache.margin != margin || Gpu::haveChanged(cache.sources, cache.sourcesLookedAt)) {
        cache = {nullptr, {}, sharpness, margin, DisplayObject::lookAtChanges(), Gpu::contextNumber(), {}, 0};
        const int missing = _missingPictures;
        const Rectangle everywhere{-EVERYWHERE, -EVERYWHERE, 2 * EVERYWHERE, 2 * EVERYWHERE};
        begin({.viewPort = Matrix::scaling(sharpness, sharpness).bounds(everywhere),
            .area = everywhere,
            .eye = _state.matrix.inverted().apply(outer.eye)});
        render(child);
        // Its size follows from what was drawn: views may reach beyond the bounds that they tell. Whole pixels, so that
        // the picture lies on the screen as the object would.
        const Rectangle area = drawnArea();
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
        cache.sources = drawnTextures();
        end();
        cache.sourcesLookedAt = Gpu::changeCount();
        if (_missingPictures != missing)
            cache.context = 0; // Good for this frame only.
    }
    _pass->filtered.insert(_pass->filtered.end(), cache.sources.begin(), cache.sources.end());
    if (cache.picture)
        filter.draw(*this, cache.picture, cache.area);
}

std::vector<const TextureStorage*> Painter::drawnTextures() const {
    std::vector<const TextureStorage*> all = _pass->filtered;
    for (const auto& command : _pass->commands)
        all.insert(all.end(), command.textures.begin(), command.textures.begin() + command.textureCount);
    for (const auto& effect : _pass->effects)
        std::copy_if(effect.textures.begin(), effect.textures.end(), std::back_inserter(all),
            [](const auto* texture) { return texture != nullptr; });
    std::sort(all.begin(), all.end());
    all.erase(std::unique(all.begin(), all.end()), all.end());
    return all;
}

Rectangle Painter::drawnArea() const {
    const auto& pass = *_pass;
    Rectangle all;
    for (size_t i = 0; i < pass.commands.size(); ++i) {
        const auto& command = pass.commands[i];
        if (command.stencilUse != StencilUse::TEST)
            continue;
        Point least{EVERYWHERE, EVERYWHERE}, most{-EVERYWHERE, -EVERYWHERE};
        for (size_t v = command.firstCorner; v < pass.endOf(i); ++v) {
            Point3D place{pass.corners[v].x, pass.corners[v].y, 0};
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
    const bool isMask = _state.isInSpace() || !isUpright(_state.matrix);
    clips.push_back({isMask ? _view : _view.intersection(_state.matrix.bounds(area)), _state.clip, isMask});
    _state.clip = int(clips.size()) - 1;
    handleNewClip();
    if (isMask)
        pushStencil({nullptr, area, _state.matrix});
}

void Painter::popClip() {
    const Pass::Clip clip = _pass->clips[size_t(_state.clip)]; // A copy: masks may hold clips.
    if (clip.isMask)
        popStencil();
    _state.clip = clip.previous;
    handleNewClip();
}

void Painter::pushMask(DisplayObject& mask, const Matrix& place) {
    const Matrix matrix = std::exchange(_state.matrix, place);
    if (mask.isPlainRectangle()) {
        pushClip(mask.bounds(&mask));
    } else {
        _pass->clips.push_back({_view, _state.clip, true});
        _state.clip = int(_pass->clips.size()) - 1;
        pushStencil({&mask, {}, place});
    }
    _state.matrix = matrix;
}

void Painter::popMask() {
    popClip();
}

void Painter::pushStencil(const Mask& mask) {
    if (_state.stencilUse != StencilUse::TEST)
        return; // A mask is drawn: what is masked in it counts whole.
    drawMask(mask, StencilUse::RAISE);
    _pass->masks.push_back(mask);
    ++_state.stencilLevel;
    handleNewState();
}

void Painter::popStencil() {
    if (_state.stencilUse != StencilUse::TEST)
        return;
    const Mask mask = _pass->masks.back();
    _pass->masks.pop_back();
    drawMask(mask, StencilUse::LOWER);
    --_state.stencilLevel;
    handleNewState();
}

void Painter::drawMask(const Mask& mask, StencilUse use) {
    const State outer = _state;
    _state.matrix = mask.matrix;
    _state.alpha = 1;
    _state.blendMode = BlendMode::NORMAL;
    _state.stencilUse = use;
    handleNewState();
    if (mask.object) {
        render(*mask.object);
    } else {
        addPatch(nullptr, Patch::over(mask.area));
    }
    _state = outer;
    handleNewState();
}

void Painter::handleNewClip() {
    handleNewState();
    const auto& pass = *_pass;
    _view = _state.clip >= 0 ? pass.clips[size_t(_state.clip)].area : pass.target.area;
    _edges = {float(_view.x), float(_view.y), float(_view.right()), float(_view.bottom())};
}

void Painter::setEffect(const Effect* effect) {
    auto& effects = _pass->effects;
    if (effect)
        effects.push_back(*effect);
    _state.effect = effect ? int(effects.size()) - 1 : -1;
    handleNewState();
}

void Painter::setProjection(const Matrix3D& projection) {
    auto& projections = _pass->projections;
    _state.projection = 0;
    if (projection != Matrix3D()) {
        projections.push_back(projection);
        _state.projection = int(projections.size()) - 1;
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
    const float alpha = float(std::clamp(_state.alpha, 0.0, 1.0)) * float(rgba >> 24);
    if ((rgba & 0xFFFFFF) == 0xFFFFFF)
        return uint32_t(alpha + 0.5f) * 0x01010101u;
    const float share = alpha / 255;
    const auto channel = [&](int shift) { return uint32_t(float(rgba >> shift & 0xFF) * share + 0.5f) << shift; };
    return channel(0) | channel(8) | channel(16) | uint32_t(alpha + 0.5f) << 24;
}

/// Room for corners that show this picture, and what they carry as `extra`.
inline Pass::Corner* Painter::addCorners(const TextureStorage* picture, BlendMode mode, size_t count, uint32_t& extra) {
    if (!picture)
        picture = &white();
    if (picture != _slotPicture || mode != _slotMode) {
        _slot = findSlot(picture, mode);
        _slotPicture = picture;
        _slotMode = mode;
    }
    extra = _slot << 24;
    if (_state.added != 0) [[unlikely]] {
        extra |= premultiplied(packColor(_state.added)) & 0xFFFFFF;
        _pass->commands.back().isDyed = true;
    }
    return _pass->corners.grow(count);
}

void Painter::addPatch(const TextureStorage* picture, const Patch& patch, bool isOpaque) {
    if (picture != _slotPicture && isMissing(picture))
        return;
    const auto [a, b, c, d, tx, ty] = Transform(_state.matrix);
    const float x = a * patch.x + c * patch.y + tx;
    const float y = b * patch.x + d * patch.y + ty;
    const float acrossX = a * patch.width, acrossY = b * patch.width;
    const float downX = c * patch.height, downY = d * patch.height;

    BlendMode mode = _state.blendMode;
    if (!_state.isInSpace()) {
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
    Pass::Corner* corners = addCorners(picture, mode, 4, extra);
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
    const auto [a, b, c, d, tx, ty] = Transform(_state.matrix);
    float x[4];
    float y[4];
    for (size_t i = 0; i < 4; ++i) {
        x[i] = a * corners[i].x + c * corners[i].y + tx;
        y[i] = b * corners[i].x + d * corners[i].y + ty;
    }

    BlendMode mode = _state.blendMode;
    if (!_state.isInSpace()) {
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
    Pass::Corner* out = addCorners(picture, mode, 4, extra);
    uint32_t color = premultiplied(corners[0].rgba);
    for (size_t i = 0; i < 4; ++i) {
        if (i > 0 && corners[i].rgba != corners[i - 1].rgba) [[unlikely]]
            color = premultiplied(corners[i].rgba);
        out[i] = {x[i], y[i], corners[i].u, corners[i].v, color, extra};
    }
}

/// Large opaque pictures need no blending, and nothing that they cover.
BlendMode Painter::opaqueMode(float left, float top, float right, float bottom) {
    if (_state.alpha < 1 || _state.effect >= 0 || _state.blendMode != BlendMode::NORMAL ||
        (right - left) * (bottom - top) < LARGE_AREA)
        return _state.blendMode;
    if (isUpright(_state.matrix) && coversTarget(left, top, right, bottom))
        dropCovered();
    return BlendMode::NONE;
}

void Painter::addQuads(const TextureStorage* picture, const Vertex* corners, size_t quadCount) {
    if (quadCount == 0 || isMissing(picture))
        return;
    uint32_t extra = 0;
    Pass::Corner* out = addCorners(picture, _state.blendMode, quadCount * 4, extra);
    const auto [a, b, c, d, tx, ty] = Transform(_state.matrix);
    uint32_t color = premultiplied(corners[0].rgba);
    for (size_t i = 0; i < quadCount * 4; ++i) {
        const auto& [x, y, u, v, rgba] = corners[i];
        if (i > 0 && rgba != corners[i - 1].rgba)
            color = premultiplied(rgba);
        out[i] = {a * x + c * y + tx, b * x + d * y + ty, u, v, color, extra};
    }
}

uint32_t Painter::findSlot(const TextureStorage* picture, BlendMode mode) {
    auto& pass = *_pass;
    if (!std::exchange(_isStateNew, false) && !pass.commands.empty() && pass.commands.back().blendMode == mode) {
        auto& last = pass.commands.back();
        const auto end = last.textures.begin() + last.textureCount;
        const auto known = std::find(last.textures.begin(), end, picture);
        if (known != end)
            return uint32_t(known - last.textures.begin());
        if (last.textureCount < (_state.effect >= 0 ? 1 : Pass::SLOTS)) {
            *end = picture;
            return uint32_t(last.textureCount++);
        }
    }
    pass.commands.push_back({{picture}, 1, mode, _state.effect, _state.projection, _state.clip, _state.stencilLevel,
        _state.stencilUse, pass.corners.size()});
    return 0;
}

bool Painter::coversTarget(double left, double top, double right, double bottom) const {
    const auto& area = _pass->target.area;
    return _state.clip < 0 && _state.stencilLevel == 0 && _state.stencilUse == StencilUse::TEST && _state.effect < 0 &&
           left <= area.x && top <= area.y && right >= area.right() && bottom >= area.bottom();
}

void Painter::dropCovered() {
    auto& pass = *_pass;
    pass.corners.clear();
    pass.commands.clear();
    pass.number = ++lastPass;
    handleNewState();
}

void Painter::handleNewState() {
    _slotPicture = nullptr;
    _isStateNew = true;
}

// --- Targets ---

void Painter::begin(const Target& target) {
    if (_sparePasses.empty())
        _sparePasses.push_back(std::make_unique<Collected>());
    _passes.push_back(std::move(_sparePasses.back()));
    _sparePasses.pop_back();
    _pass = _passes.back().get();

    auto& pass = *_pass;
    pass.target = target;
    pass.projections.assign(1, Matrix3D());
    pass.outer = std::exchange(_state, State());
    pass.number = ++lastPass;
    pass.context = Gpu::contextNumber();
    pass.releaseCount = Gpu::releaseCount();
    if (_passes.size() == 1) {
        pass.lookedAt = DisplayObject::lookAtChanges();
        const auto& last = _former->target;
        if (_former->context != pass.context || _former->releaseCount != pass.releaseCount ||
            last.viewPort != target.viewPort || last.area != target.area)
            _former->number = Collected::USELESS;
    }
    handleNewClip();
}

bool Painter::end() {
    auto pass = std::move(_passes.back());
    _passes.pop_back();
    _pass = _passes.empty() ? nullptr : _passes.back().get();
    Gpu::uploadNow(white());
    bool isNew = true;
    if (_pass || pass->target.storage)
        _player.play(*pass);
    else
        isNew = playWindow(*pass);
    _state = pass->outer;
    if (_pass)
        handleNewClip();

    pass->kept.clear();
    if (!_pass)
        std::swap(_former, pass);
    pass->clear();
    _sparePasses.push_back(std::move(pass));
    return isNew;
}

/// What has not changed since the last frame stays as it is.
bool Painter::playWindow(Collected& pass) {
    const auto &last = _former->target, &now = pass.target;
    const bool isComparable = _former->context == pass.context && last.viewPort == now.viewPort &&
                              last.area == now.area && last.background == now.background;
    const auto& stale = _staleArea.find(isComparable ? _former.get() : nullptr, _former->pictures, pass);
    pass.pictures = Gpu::changeCount();
    if (stale.isEmpty())
        return false;
    _player.play(pass, stale.rectangles());
    return true;
}

void Painter::Collected::clear() {
    corners.clear();
    commands.clear();
    effects.clear();
    projections.clear();
    clips.clear();
    masks.clear();
    kept.clear();
    filtered.clear();
}

} // namespace display
