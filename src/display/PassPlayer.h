#pragma once

#include "display/DrawCall.h"

#include <optional>
#include <utility>

namespace display {

struct ProgramVariant;

/// Plays a finished pass to the GPU.
class PassPlayer {
public:
    void play(const Pass& pass) { play(pass, {pass.target.area}); }
    /// Only these parts of the picture; the rest stays as it is.
    void play(const Pass& pass, const std::vector<Rectangle>& areas);

    /// Shows the edges of triangles instead.
    void setWireFrame(bool isWireFrame) { _isWireFrame = isWireFrame; }
    /// Shows all that is really drawn in this one colour (ARGB): the darker a place, the more lies there.
    void setOverdrawColor(std::optional<uint32_t> argb) { _overdrawColor = argb; }
    /// Since the last call.
    int takeDrawCalls() { return std::exchange(_drawCalls, 0); }

private:
    using StencilUse = Pass::StencilUse;

    void playArea(const Pass& pass, const Rectangle& area);
    static void prepareTarget(const Pass& pass);
    void prepareBuffers(const Pass& pass);
    bool isOverdraw(const Pass& pass, const Pass::Command& command) const;
    void useProgram(const Pass& pass, const Pass::Command& command, const DrawCall& call);
    static void bindTextures(const Pass::Command& command, const DrawCall& call);
    static void setClip(const Pass& pass, const Rectangle& area);
    static void setStencil(const Pass::Command& command);
    static void setBlendMode(const BlendMode& mode);
    void drawQuads(const DrawCall& call, bool onlyEdges);

    const ProgramVariant* _program = nullptr; ///< In use, and with which projection.
    int _projection = -1;
    std::vector<std::vector<DrawCall>> _calls; ///< Of each command.
    unsigned _cornerBuffer = 0;
    unsigned _indexBuffer = 0; ///< The same for all quads.
    int _bufferContext = 0;
    bool _isWireFrame = false;
    std::optional<uint32_t> _overdrawColor;
    int _drawCalls = 0;
};

} // namespace display
