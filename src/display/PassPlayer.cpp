#include "display/PassPlayer.h"

#include "display/Gpu.h"

#include <GLES2/gl2.h>

#include <bit>
#include <cmath>
#include <cstddef>

namespace display {

namespace {

// As many as 16-bit indices reach.
constexpr size_t QUADS_IN_A_CALL = 65536 / 4;

constexpr std::string_view PICTURE = "void main() { gl_FragColor = at(uv) * tint; }";

constexpr std::string_view DYED_PICTURE = R"(
    void main() {
        vec4 c = at(uv);
        gl_FragColor = vec4(c.rgb * tint.rgb + c.a * added, c.a * tint.a);
    })";

constexpr std::string_view SEVERAL_PICTURES = R"(
    void main() {
        vec4 c = picture();
        gl_FragColor = vec4(c.rgb * tint.rgb + c.a * added, c.a * tint.a);
    })";

// Leaves no trace where the mask is transparent.
constexpr std::string_view MASK = R"(
    void main() {
        vec4 c = picture();
        if (c.a * tint.a < 0.02) discard;
        gl_FragColor = c;
    })";

constexpr std::string_view ONE_COLOR = "void main() { gl_FragColor = data[0]; }";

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

std::array<float, 4> premultipliedShares(uint32_t argb) {
    const auto share = [&](int shift) { return float(argb >> shift & 0xFF) / 255; };
    return {share(16) * share(24), share(8) * share(24), share(0) * share(24), share(24)};
}

/// Pixels of the target, as the GPU counts them: a window's first row is its lowest.
struct Box {
    int x, y, width, height;
};

Box boxOf(const Rectangle& pixels, const Pass::Target& target) {
    const int left = int(std::lround(pixels.x)), top = int(std::lround(pixels.y));
    const int right = int(std::lround(pixels.right())), bottom = int(std::lround(pixels.bottom()));
    return {left, target.storage ? top : target.height - bottom, std::max(0, right - left), std::max(0, bottom - top)};
}

Rectangle toPixels(const Rectangle& area, const Pass::Target& target) {
    const double x = target.viewPort.width / target.area.width;
    const double y = target.viewPort.height / target.area.height;
    return {target.viewPort.x + (area.x - target.area.x) * x, target.viewPort.y + (area.y - target.area.y) * y,
        area.width * x, area.height * y};
}

/// From the target's coordinates to the GPU's; a texture has its first row where the window has its last.
Matrix3D toGpu(const Pass::Target& target) {
    const double upward = target.storage ? 1 : -1;
    return Matrix3D::translation(-1, -upward, 0) *
           Matrix3D::scaling(2 / target.area.width, 2 * upward / target.area.height, 0) *
           Matrix3D::translation(-target.area.x, -target.area.y, 0);
}

/// Each picture has a slot of its own only where several can be read.
bool readsSlots(const Pass::Command& command, const DrawCall& call) {
    return command.isMask() || call.isShared();
}

/// How the pictures of a call have their alpha.
struct Alphas {
    Alphas(const Pass::Command& command, const DrawCall& call) {
        for (int slot = 0; slot < command.textureCount; ++slot) {
            const auto& texture = *command.textures[size_t(slot)];
            if (!(call.slots >> slot & 1) || !(texture.hasStraightAlpha() || texture.hasSeparateAlpha()))
                continue;
            kind = texture.hasSeparateAlpha() ? AlphaKind::SEPARATE : AlphaKind::STRAIGHT;
            straight[readsSlots(command, call) ? size_t(slot) : 0] = texture.hasStraightAlpha();
        }
    }

    AlphaKind kind = AlphaKind::MULTIPLIED;
    std::array<float, Pass::SLOTS> straight{};
};

} // namespace

void PassPlayer::play(const Pass& pass, const std::vector<Rectangle>& areas) {
    if (!Gpu::hasContext() || pass.target.width <= 0)
        return;
    prepareTarget(pass);
    if (!pass.commands.empty())
        prepareBuffers(pass);
    _calls.resize(std::max(_calls.size(), pass.commands.size()));
    for (size_t i = 0; i < pass.commands.size(); ++i)
        DrawCall::cut(pass, i, _calls[i]);
    _program = nullptr;
    for (const Rectangle& area : areas)
        playArea(pass, area);
}

void PassPlayer::playArea(const Pass& pass, const Rectangle& area) {
    setClip(pass, area);
    glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
    glClear((pass.target.isCleared ? GL_COLOR_BUFFER_BIT : 0) | (pass.hasMasks() ? GL_STENCIL_BUFFER_BIT : 0));
    for (size_t i = 0; i < pass.commands.size(); ++i) {
        const auto& command = pass.commands[i];
        setClip(pass, command.clip < 0 ? area : area.intersection(pass.clips[size_t(command.clip)].area));
        setStencil(command);
        setBlendMode(isOverdraw(pass, command) ? BlendMode::NORMAL : command.blendMode);
        for (const DrawCall& call : _calls[i]) {
            useProgram(pass, command, call);
            bindTextures(command, call);
            drawQuads(call, _isWireFrame && !pass.target.storage && !command.isMask());
        }
    }
}

void PassPlayer::prepareTarget(const Pass& pass) {
    const auto& target = pass.target;
    glDisable(GL_SCISSOR_TEST);
    glDisable(GL_STENCIL_TEST);
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    glStencilMask(0xFF);
    glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
    Gpu::bindTarget(target.storage, pass.hasMasks());
    const auto color = premultipliedShares(target.background);
    glClearColor(color[0], color[1], color[2], color[3]);
    glClearStencil(0);
    const Box port = boxOf(target.viewPort, target);
    glViewport(port.x, port.y, port.width, port.height);
}

void PassPlayer::prepareBuffers(const Pass& pass) {
    if (_bufferContext != Gpu::contextNumber()) {
        _bufferContext = Gpu::contextNumber();
        std::vector<uint16_t> indices;
        for (size_t first = 0; first < QUADS_IN_A_CALL * 4; first += 4)
            for (const size_t corner : {0, 1, 2, 1, 3, 2})
                indices.push_back(uint16_t(first + corner));
        glGenBuffers(1, &_cornerBuffer);
        glGenBuffers(1, &_indexBuffer);
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _indexBuffer);
        glBufferData(
            GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indices.size() * sizeof(uint16_t)), indices.data(), GL_STATIC_DRAW);
    }
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _indexBuffer);
    glBindBuffer(GL_ARRAY_BUFFER, _cornerBuffer);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(pass.corners.bytesToSend()), pass.corners.data(), GL_STREAM_DRAW);
    for (GLuint attribute = 0; attribute < 4; ++attribute)
        glEnableVertexAttribArray(attribute);
}

bool PassPlayer::isOverdraw(const Pass& pass, const Pass::Command& command) const {
    return _overdrawColor && !pass.target.storage && !command.isMask();
}

void PassPlayer::useProgram(const Pass& pass, const Pass::Command& command, const DrawCall& call) {
    const auto* effect = command.effect >= 0 && !command.isMask() ? &pass.effects[size_t(command.effect)] : nullptr;
    const Program& program = command.isMask()            ? Program::get("mask", MASK)
                             : isOverdraw(pass, command) ? Program::get("one colour", ONE_COLOR)
                             : effect                    ? *effect->program
                             : call.isShared()           ? Program::get("several pictures", SEVERAL_PICTURES)
                             : command.isDyed            ? Program::get("dyed picture", DYED_PICTURE)
                                                         : Program::get("picture", PICTURE);
    const Alphas alphas(command, call);
    if (&program._variants[size_t(alphas.kind)] != _program) {
        _program = &Gpu::useProgram(program, alphas.kind);
        _projection = -1;
    }
    if (alphas.kind != AlphaKind::MULTIPLIED)
        glUniform4fv(_program->straight, 1, alphas.straight.data());
    if (_projection != command.projection) {
        _projection = command.projection;
        const Matrix3D full = toGpu(pass.target) * pass.projections[size_t(_projection)];
        std::array<float, 16> numbers;
        std::transform(full.m.begin(), full.m.end(), numbers.begin(), [](double n) { return float(n); });
        glUniformMatrix4fv(_program->projection, 1, GL_FALSE, numbers.data());
    }
    if (isOverdraw(pass, command)) {
        glUniform4fv(_program->data, 1, premultipliedShares(*_overdrawColor).data());
    } else if (effect) {
        glUniform4fv(_program->data, 8, effect->data.data());
        for (size_t slot = 0; slot < effect->textures.size(); ++slot)
            if (effect->textures[slot])
                Gpu::bindTexture(int(slot) + 1, *effect->textures[slot]);
    }
}

void PassPlayer::bindTextures(const Pass::Command& command, const DrawCall& call) {
    const auto bind = [&](int slot, int texture) {
        Gpu::bindTexture(slot, *command.textures[size_t(texture)], call.isShrunk);
    };
    const int first = std::countr_zero(call.slots);
    if (!readsSlots(command, call)) {
        bind(0, first);
        return;
    }
    // Software drivers translate a program anew for each mixture of textures that they meet, also in slots that nobody
    // looks at, and that frame comes late. So those hold nothing of their own.
    for (int slot = 0; slot < Pass::SLOTS; ++slot)
        bind(slot, call.slots >> slot & 1 ? slot : first);
}

void PassPlayer::setClip(const Pass& pass, const Rectangle& area) {
    if (area == pass.target.area) {
        glDisable(GL_SCISSOR_TEST);
        return;
    }
    const Box box = boxOf(toPixels(area, pass.target), pass.target);
    glEnable(GL_SCISSOR_TEST);
    glScissor(box.x, box.y, box.width, box.height);
}

void PassPlayer::setStencil(const Pass::Command& command) {
    const GLboolean isColored = !command.isMask();
    glColorMask(isColored, isColored, isColored, isColored);
    if (command.stencilLevel == 0 && !command.isMask()) {
        glDisable(GL_STENCIL_TEST);
        return;
    }
    glEnable(GL_STENCIL_TEST);
    glStencilFunc(GL_EQUAL, command.stencilLevel, 0xFF);
    glStencilOp(GL_KEEP, GL_KEEP,
        command.stencilUse == StencilUse::RAISE   ? GL_INCR
        : command.stencilUse == StencilUse::LOWER ? GL_DECR
                                                  : GL_KEEP);
}

void PassPlayer::setBlendMode(const BlendMode& mode) {
    if (mode == BlendMode::NONE) {
        glDisable(GL_BLEND);
        return;
    }
    glEnable(GL_BLEND);
    glBlendFunc(factor(mode.source), factor(mode.destination));
}

void PassPlayer::drawQuads(const DrawCall& call, bool onlyEdges) {
    for (size_t first = call.firstCorner; first < call.endCorner; first += QUADS_IN_A_CALL * 4) {
        const size_t count = std::min((call.endCorner - first) / 4, QUADS_IN_A_CALL);
        const auto at = [&](size_t offset) {
            return reinterpret_cast<const void*>(first * sizeof(Pass::Corner) + offset);
        };
        const auto attribute = [&](GLuint index, GLint size, GLenum type, size_t offset) {
            glVertexAttribPointer(index, size, type, type == GL_UNSIGNED_BYTE, sizeof(Pass::Corner), at(offset));
        };
        attribute(0, 2, GL_FLOAT, offsetof(Pass::Corner, x));
        attribute(1, 2, GL_FLOAT, offsetof(Pass::Corner, u));
        attribute(2, 4, GL_UNSIGNED_BYTE, offsetof(Pass::Corner, color));
        attribute(3, 4, GL_UNSIGNED_BYTE, offsetof(Pass::Corner, extra));
        ++_drawCalls;
        if (!onlyEdges) {
            glDrawElements(GL_TRIANGLES, GLsizei(count * 6), GL_UNSIGNED_SHORT, nullptr);
            continue;
        }
        for (size_t i = 0; i < count * 2; ++i)
            glDrawElements(GL_LINE_LOOP, 3, GL_UNSIGNED_SHORT, reinterpret_cast<const void*>(i * 3 * sizeof(uint16_t)));
    }
}

} // namespace display
