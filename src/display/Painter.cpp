#include "display/Painter.h"

#include "display/DisplayObject.h"
#include "display/Filter.h"
#include "display/Gpu.h"
#include "platform/Error.h"

#include <GLES2/gl2.h>

#include <cmath>
#include <cstddef>

namespace display {

namespace {

// Blending is switched off for opaque pictures of at least this many pixels; smaller ones are worth more in one call
// with their neighbours.
constexpr double LARGE_AREA = 128 * 128;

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

const TextureStorage& whiteStorage() {
    static const auto white = Texture::fromColor(1, 1, 0xFFFFFFFF);
    return *white->storage();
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
        drawSpecial(child, parentMatrix);
    else
        child.render(*this);
    _matrix = parentMatrix;
    _alpha = parentAlpha;
    _blendMode = parentMode;
}

void Painter::drawSpecial(DisplayObject& child, const Matrix&) {
    if (child._isMask)
        return;
    const auto mask = child.mask();
    if (mask)
        pushMask(*mask, _matrix * (mask->parent() ? mask->matrixTo(&child) : mask->matrix()));
    if (child.filter())
        drawFiltered(child);
    else
        child.render(*this);
    if (mask)
        popMask();
}

void Painter::drawFiltered(DisplayObject& child) {
    auto& filter = *child.filter();
    Rectangle area = child.bounds(&child);
    if (area.isEmpty() || !Gpu::hasContext())
        return;
    const double margin = filter.margin();
    area = {area.x - margin, area.y - margin, area.width + 2 * margin, area.height + 2 * margin};
    const double growth = filter.isStill() ? 1 : std::hypot(_matrix.a, _matrix.b);
    const double sharpness = growth * filter.resolution() * target().viewPort.width / target().area.width;
    const int width = std::clamp(int(std::ceil(area.width * sharpness)), 1, Gpu::maxTextureSize());
    const int height = std::clamp(int(std::ceil(area.height * sharpness)), 1, Gpu::maxTextureSize());

    auto& cache = child._extras->filtered;
    const uint64_t stamp = child.lastChange();
    if (!cache.picture || cache.picture->storage()->width() != width || cache.picture->storage()->height() != height) {
        auto storage = std::make_shared<TextureStorage>(width, height, TextureStorage::Options{});
        storage->makeDrawable();
        cache = {std::make_shared<Texture>(std::move(storage)), 0, 0};
    }
    if (cache.stamp != stamp || cache.context != Gpu::contextNumber()) {
        const int missing = _missingPictures;
        begin({cache.picture->storage().get(), width, height, {0, 0, double(width), double(height)}, area});
        child.render(*this);
        end();
        // What lacks a picture that is still on its way is good for this frame only.
        cache.stamp = stamp;
        cache.context = _missingPictures == missing ? Gpu::contextNumber() : 0;
    }
    filter.draw(*this, cache.picture, area);
}

// --- Clips and masks ---

void Painter::pushClip(const Rectangle& area) {
    auto& clips = _passes.back().clips;
    const bool isMask = _isInSpace || !isUpright(_matrix);
    clips.push_back({isMask ? _view : _view.intersection(_matrix.bounds(area)), _clip, isMask});
    _clip = int(clips.size()) - 1;
    updateView();
    if (isMask)
        pushStencil({nullptr, area, _matrix});
}

void Painter::popClip() {
    const auto& clip = _passes.back().clips[size_t(_clip)];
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
        _passes.back().clips.push_back({_view, _clip, true});
        _clip = int(_passes.back().clips.size()) - 1;
        pushStencil({&mask, {}, place});
    }
    _matrix = matrix;
}

void Painter::popMask() {
    popClip();
}

void Painter::pushStencil(const Mask& mask) {
    drawMask(mask, StencilUse::RAISE);
    _passes.back().masks.push_back(mask);
    ++_stencilLevel;
    _isStateNew = true;
}

void Painter::popStencil() {
    const Mask mask = _passes.back().masks.back();
    _passes.back().masks.pop_back();
    drawMask(mask, StencilUse::LOWER);
    --_stencilLevel;
    _isStateNew = true;
}

void Painter::drawMask(const Mask& mask, StencilUse use) {
    const Matrix matrix = std::exchange(_matrix, mask.matrix);
    const double alpha = std::exchange(_alpha, 1);
    const BlendMode mode = std::exchange(_blendMode, BlendMode::NORMAL);
    _stencilUse = use;
    _isStateNew = true;
    if (mask.object) {
        mask.object->render(*this);
    } else {
        const auto& r = mask.area;
        const auto corner = [](double x, double y) { return Vertex{float(x), float(y), 0, 0}; };
        addQuad(nullptr,
                {corner(r.x, r.y), corner(r.right(), r.y), corner(r.x, r.bottom()), corner(r.right(), r.bottom())});
    }
    _stencilUse = StencilUse::TEST;
    _isStateNew = true;
    _matrix = matrix;
    _alpha = alpha;
    _blendMode = mode;
}

void Painter::updateView() {
    _isStateNew = true;
    const auto& pass = _passes.back();
    _view = _clip >= 0 ? pass.clips[size_t(_clip)].area : pass.target.area;
}

void Painter::setEffect(const Effect* effect) {
    auto& effects = _passes.back().effects;
    if (effect)
        effects.push_back(*effect);
    _effect = effect ? int(effects.size()) - 1 : -1;
    _isStateNew = true;
}

void Painter::setProjection(const Matrix3D& projection) {
    auto& projections = _passes.back().projections;
    _projection = projection;
    _isInSpace = projection != Matrix3D();
    _projectionIndex = 0;
    if (_isInSpace) {
        projections.push_back(projection);
        _projectionIndex = int(projections.size()) - 1;
    }
    _isStateNew = true;
}

// --- Collecting ---

uint32_t Painter::premultiplied(uint32_t rgba) const {
    const float alpha = float(std::clamp(_alpha, 0.0, 1.0)) * float(rgba >> 24);
    if ((rgba & 0xFFFFFF) == 0xFFFFFF)
        return uint32_t(alpha + 0.5f) * 0x01010101u;
    const float share = alpha / 255;
    const auto channel = [&](int shift) { return uint32_t(float(rgba >> shift & 0xFF) * share + 0.5f) << shift; };
    return channel(0) | channel(8) | channel(16) | uint32_t(alpha + 0.5f) << 24;
}

bool Painter::isMissing(const TextureStorage* picture) {
    const bool isMissing = picture && !picture->isUploaded() && !picture->isDrawable();
    _missingPictures += isMissing;
    return isMissing;
}

void Painter::addQuad(const TextureStorage* picture, const std::array<Vertex, 4>& corners, bool isOpaque) {
    if (isMissing(picture))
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
        if (right <= _view.x || left >= _view.right() || bottom <= _view.y || top >= _view.bottom())
            return;
        if (isOpaque && _alpha >= 1 && mode == BlendMode::NORMAL && (right - left) * (bottom - top) >= LARGE_AREA) {
            mode = BlendMode::NONE;
            if (isUpright(_matrix) && coversTarget(left, top, right, bottom))
                dropCovered();
        }
    }

    uint32_t slot = 0;
    Command& command = commandFor(picture ? *picture : whiteStorage(), mode, 4, slot);
    auto& pass = _passes.back();
    const auto first = uint16_t(pass.vertices.size() - command.firstVertex);
    GpuVertex* vertices = pass.vertices.grow(4);
    uint32_t extra = slot << 24;
    if (_added != 0) [[unlikely]]
        extra |= premultiplied(packColor(_added)) & 0xFFFFFF;
    uint32_t color = premultiplied(corners[0].rgba);
    for (size_t i = 0; i < 4; ++i) {
        if (i > 0 && corners[i].rgba != corners[i - 1].rgba) [[unlikely]]
            color = premultiplied(corners[i].rgba);
        vertices[i] = {x[i], y[i], corners[i].u, corners[i].v, color, extra};
    }
    uint16_t* indices = pass.indices.grow(6);
    indices[0] = first;
    indices[1] = uint16_t(first + 1);
    indices[2] = uint16_t(first + 2);
    indices[3] = uint16_t(first + 1);
    indices[4] = uint16_t(first + 3);
    indices[5] = uint16_t(first + 2);
    command.indexCount += 6;
}

void Painter::addMesh(const TextureStorage* picture, const Vertex* vertices, size_t vertexCount,
                      const uint16_t* indices, size_t indexCount) {
    if (vertexCount == 0 || indexCount == 0 || isMissing(picture))
        return;
    uint32_t slot = 0;
    Command& command = commandFor(picture ? *picture : whiteStorage(), _blendMode, vertexCount, slot);
    auto& pass = _passes.back();
    const size_t first = pass.vertices.size() - command.firstVertex;
    uint32_t extra = slot << 24;
    if (_added != 0)
        extra |= premultiplied(packColor(_added)) & 0xFFFFFF;
    GpuVertex* out = pass.vertices.grow(vertexCount);
    for (size_t i = 0; i < vertexCount; ++i) {
        const Point place = _matrix.apply({vertices[i].x, vertices[i].y});
        out[i] = {float(place.x), float(place.y), vertices[i].u, vertices[i].v, premultiplied(vertices[i].rgba), extra};
    }
    uint16_t* outIndices = pass.indices.grow(indexCount);
    for (size_t i = 0; i < indexCount; ++i)
        outIndices[i] = uint16_t(first + indices[i]);
    command.indexCount += indexCount;
}

Painter::Command& Painter::commandFor(const TextureStorage& storage, BlendMode mode, size_t vertexCount,
                                      uint32_t& slot) {
    auto& pass = _passes.back();
    constexpr size_t INDEXABLE = 65536;
    if (!_isStateNew && !pass.commands.empty()) {
        auto& last = pass.commands.back();
        if (last.blendMode == mode && pass.vertices.size() - last.firstVertex + vertexCount <= INDEXABLE) {
            for (int i = 0; i < last.textureCount; ++i)
                if (last.textures[size_t(i)] == &storage) {
                    slot = uint32_t(i);
                    return last;
                }
            if (last.textureCount < (_effect >= 0 ? 1 : SLOTS)) {
                slot = uint32_t(last.textureCount++);
                last.textures[slot] = &storage;
                return last;
            }
        }
    }
    _isStateNew = false;
    slot = 0;
    Command command;
    command.textures[0] = &storage;
    command.textureCount = 1;
    command.blendMode = mode;
    command.effect = _effect;
    command.projection = _projectionIndex;
    command.clip = _clip;
    command.stencilLevel = _stencilLevel;
    command.stencilUse = _stencilUse;
    command.firstVertex = pass.vertices.size();
    command.firstIndex = pass.indices.size();
    return pass.commands.emplace_back(command);
}

bool Painter::coversTarget(double left, double top, double right, double bottom) const {
    const auto& area = _passes.back().target.area;
    return _clip < 0 && _stencilLevel == 0 && _stencilUse == StencilUse::TEST && _effect < 0 && left <= area.x &&
           top <= area.y && right >= area.right() && bottom >= area.bottom();
}

void Painter::dropCovered() {
    auto& pass = _passes.back();
    pass.vertices.clear();
    pass.indices.clear();
    pass.commands.clear();
}

// --- To the GPU ---

void Painter::begin(const Target& target) {
    Pass pass;
    if (!_sparePasses.empty()) {
        pass = std::move(_sparePasses.back());
        _sparePasses.pop_back();
    }
    pass.target = target;
    pass.matrix = std::exchange(_matrix, Matrix());
    pass.alpha = std::exchange(_alpha, 1);
    pass.blendMode = std::exchange(_blendMode, BlendMode::NORMAL);
    pass.added = std::exchange(_added, 0);
    pass.projection = _projection;
    pass.projectionIndex = _projectionIndex;
    pass.clip = std::exchange(_clip, -1);
    pass.stencilLevel = std::exchange(_stencilLevel, 0);
    pass.effect = std::exchange(_effect, -1);
    pass.projections.assign(1, Matrix3D());
    _passes.push_back(std::move(pass));
    setProjection(Matrix3D());
    updateView();
}

void Painter::end() {
    Pass pass = std::move(_passes.back());
    _passes.pop_back();
    execute(pass);

    _matrix = pass.matrix;
    _alpha = pass.alpha;
    _blendMode = pass.blendMode;
    _added = pass.added;
    _projection = pass.projection;
    _projectionIndex = pass.projectionIndex;
    _isInSpace = _projectionIndex > 0;
    _clip = pass.clip;
    _stencilLevel = pass.stencilLevel;
    _effect = pass.effect;
    if (!_passes.empty())
        updateView();

    pass.vertices.clear();
    pass.indices.clear();
    pass.commands.clear();
    pass.effects.clear();
    pass.clips.clear();
    pass.masks.clear();
    pass.kept.clear();
    _sparePasses.push_back(std::move(pass));
}

void Painter::execute(Pass& pass) {
    if (!Gpu::hasContext())
        return;
    const auto& target = pass.target;
    Gpu::bindTarget(target.storage);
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
    if (target.isCleared) {
        const auto share = [&](int shift) { return float(target.background >> shift & 0xFF) / 255; };
        glClearColor(share(16) * share(24), share(8) * share(24), share(0) * share(24), share(24));
        glClearStencil(0);
        glClear(GL_COLOR_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
    }
    if (pass.commands.empty())
        return;
    const auto port = viewPort(target.viewPort);
    glViewport(port[0], port[1], port[2], port[3]);

    if (_bufferContext != Gpu::contextNumber()) {
        glGenBuffers(1, &_vertexBuffer);
        glGenBuffers(1, &_indexBuffer);
        _bufferContext = Gpu::contextNumber();
    }
    glBindBuffer(GL_ARRAY_BUFFER, _vertexBuffer);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(pass.vertices.bytesToSend()), pass.vertices.data(), GL_STREAM_DRAW);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _indexBuffer);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(pass.indices.bytesToSend()), pass.indices.data(), GL_STREAM_DRAW);
    for (GLuint attribute = 0; attribute < 4; ++attribute)
        glEnableVertexAttribArray(attribute);

    // From the target's coordinates to the GPU's; a texture has its first row where the window has its last.
    const double upward = isWindow ? -1 : 1;
    const Matrix3D toGpu = Matrix3D::translation(-1, -upward, 0) *
                           Matrix3D::scaling(2 / target.area.width, 2 * upward / target.area.height, 0) *
                           Matrix3D::translation(-target.area.x, -target.area.y, 0);

    const Program* program = nullptr;
    int projection = -1;
    for (const auto& command : pass.commands) {
        if (command.indexCount == 0)
            continue;
        const auto* effect = command.effect >= 0 ? &pass.effects[size_t(command.effect)] : nullptr;
        const bool isMask = command.stencilUse != StencilUse::TEST;
        const Program* wanted = isMask                     ? &Program::get("mask", MASK_TEXTURES)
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
        if (effect && !isMask) {
            glUniform4fv(program->_data, 8, effect->data.data());
            for (size_t i = 0; i < effect->textures.size(); ++i)
                if (effect->textures[i])
                    Gpu::bindTexture(int(i) + 1, *effect->textures[i]);
        }
        for (int i = 0; i < command.textureCount; ++i)
            Gpu::bindTexture(i, *command.textures[size_t(i)]);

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

        if (command.blendMode == BlendMode::NONE) {
            glDisable(GL_BLEND);
        } else {
            glEnable(GL_BLEND);
            glBlendFunc(factor(command.blendMode.source), factor(command.blendMode.destination));
        }

        const size_t base = command.firstVertex * sizeof(GpuVertex);
        const auto at = [&](size_t offset) { return reinterpret_cast<const void*>(base + offset); };
        glVertexAttribPointer(0, 2, GL_FLOAT, GL_FALSE, sizeof(GpuVertex), at(offsetof(GpuVertex, x)));
        glVertexAttribPointer(1, 2, GL_FLOAT, GL_FALSE, sizeof(GpuVertex), at(offsetof(GpuVertex, u)));
        glVertexAttribPointer(2, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(GpuVertex), at(offsetof(GpuVertex, color)));
        glVertexAttribPointer(3, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(GpuVertex), at(offsetof(GpuVertex, extra)));
        const auto indexAt = [&](size_t i) {
            return reinterpret_cast<const void*>((command.firstIndex + i) * sizeof(uint16_t));
        };
        if (_isWireFrame && isWindow && !isMask)
            for (size_t i = 0; i < command.indexCount; i += 3)
                glDrawElements(GL_LINE_LOOP, 3, GL_UNSIGNED_SHORT, indexAt(i));
        else
            glDrawElements(GL_TRIANGLES, GLsizei(command.indexCount), GL_UNSIGNED_SHORT, indexAt(0));
        ++_drawCalls;
    }
}

} // namespace display
