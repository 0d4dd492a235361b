#include "display/Gpu.h"

#include "platform/Error.h"
#include "platform/Guard.h"

#include <GLES2/gl2.h>
#include <GLES2/gl2ext.h>

#include <algorithm>
#include <array>
#include <chrono>
#include <cstring>
#include <map>
#include <unordered_set>

namespace display {

namespace {

int currentContext = 0;
uint64_t released = 0;
uint64_t changes = 0;

// Function-local, so that textures that live as long as the program still find it.
std::unordered_set<TextureStorage*>& knownStorages() {
    static auto* instance = new std::unordered_set<TextureStorage*>;
    return *instance;
}

std::vector<TextureStorage*>& pendingUploads() {
    static auto* instance = new std::vector<TextureStorage*>;
    return *instance;
}

// What travels to the GPU at a time: a frame can spare some of these.
constexpr int PIECE_PIXELS = 256 * 1024;

constexpr std::string_view VERTEX_SOURCE = R"(
    attribute vec2 position;
    attribute vec2 textureCoordinates;
    attribute vec4 color;
    attribute vec4 extra;
    uniform mat4 projection;
    varying vec2 uv;
    varying vec4 tint;
    varying vec3 added;
    varying float slot;
    void main() {
        gl_Position = projection * vec4(position, 0.0, 1.0);
        uv = textureCoordinates;
        tint = color;
        added = extra.rgb;
        slot = extra.a * 255.0;
    })";

constexpr std::string_view FRAGMENT_HEADER = R"(
    #ifdef GL_FRAGMENT_PRECISION_HIGH
    precision highp float;
    #else
    precision mediump float;
    #endif
    varying vec2 uv;
    varying vec4 tint;
    varying vec3 added;
    varying float slot;
    uniform sampler2D t0;
    uniform sampler2D t1;
    uniform sampler2D t2;
    uniform sampler2D t3;
    uniform vec4 data[8];
    vec4 picture() {
        if (slot < 0.5) return texture2D(t0, uv);
        if (slot < 1.5) return texture2D(t1, uv);
        if (slot < 2.5) return texture2D(t2, uv);
        return texture2D(t3, uv);
    }
)";

// For what was never drawn into: without a texture the GPU would show black.
void bindNothing() {
    static GLuint name = 0;
    static int context = 0;
    if (context == currentContext) {
        glBindTexture(GL_TEXTURE_2D, name);
        return;
    }
    context = currentContext;
    glGenTextures(1, &name);
    glBindTexture(GL_TEXTURE_2D, name);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
    constexpr std::array<uint8_t, 4> TRANSPARENT{};
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, 1, 1, 0, GL_RGBA, GL_UNSIGNED_BYTE, TRANSPARENT.data());
}

GLuint compile(GLenum kind, const std::string& source) {
    const GLuint shader = glCreateShader(kind);
    const char* text = source.c_str();
    glShaderSource(shader, 1, &text, nullptr);
    glCompileShader(shader);
    GLint isGood = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &isGood);
    if (!isGood) {
        char log[1024] = "";
        glGetShaderInfoLog(shader, sizeof log, nullptr, log);
        throw platform::Error(std::string("A program does not compile: ") + log);
    }
    return shader;
}

} // namespace

const Program& Program::get(std::string_view name, std::string_view fragmentSource) {
    static std::map<std::string, Program, std::less<>> programs;
    const auto known = programs.find(name);
    return known != programs.end() ? known->second : programs.emplace(name, Program(fragmentSource)).first->second;
}

void Gpu::startContext(int contextNumber) {
    currentContext = contextNumber;
    for (auto* storage : std::vector<TextureStorage*>(knownStorages().begin(), knownStorages().end())) {
        if (!knownStorages().contains(storage))
            continue; // A restore handler may have released it.
        storage->_isUploaded = storage->_isChanged = false;
        storage->_nextLevel = 0;
        storage->_nextRow = 0;
        if (!storage->_hasPixels || contextNumber == 0)
            continue;
        if (!storage->_levels.empty())
            enqueueUpload(*storage);
        else
            platform::Guard::run([&] { storage->_restoreHandler(); });
    }
}

int Gpu::contextNumber() {
    return currentContext;
}

std::string Gpu::driverName() {
    const auto* text = hasContext() ? reinterpret_cast<const char*>(glGetString(GL_RENDERER)) : nullptr;
    return text ? text : "";
}

std::string Gpu::versionName() {
    const auto* text = hasContext() ? reinterpret_cast<const char*>(glGetString(GL_VERSION)) : nullptr;
    return text ? text : "";
}

int Gpu::maxTextureSize() {
    GLint size = 2048;
    if (hasContext())
        glGetIntegerv(GL_MAX_TEXTURE_SIZE, &size);
    return size;
}

void Gpu::enqueueUpload(TextureStorage& storage) {
    knownStorages().insert(&storage);
    auto& pending = pendingUploads();
    if (std::find(pending.begin(), pending.end(), &storage) == pending.end())
        pending.push_back(&storage);
}

bool Gpu::hasPendingUploads() {
    return hasContext() && !pendingUploads().empty();
}

bool Gpu::uploadPending(double mostMilliseconds) {
    if (!hasPendingUploads())
        return false;
    using Clock = std::chrono::steady_clock;
    const auto end = Clock::now() + std::chrono::duration<double, std::milli>(mostMilliseconds);
    bool isAnyComplete = false;
    do {
        auto& storage = *pendingUploads().front();
        bool isComplete = uploadPiece(storage);
        while (!isComplete && storage._isChanged)
            isComplete = uploadPiece(storage);
        if (!isComplete)
            continue;
        isAnyComplete = true;
        pendingUploads().erase(pendingUploads().begin());
        const auto handler = storage._uploadedHandler; // It may release the texture.
        platform::Guard::run([&] { handler(); });
    } while (!pendingUploads().empty() && Clock::now() < end);
    return isAnyComplete;
}

void Gpu::uploadNow(TextureStorage& storage) {
    if (hasContext() && std::erase(pendingUploads(), &storage) > 0)
        while (!uploadPiece(storage)) {
        }
}

void Gpu::makeTexture(TextureStorage& storage) {
    if (storage._contextNumber == currentContext && storage._name != 0)
        return;
    knownStorages().insert(&storage);
    storage._contextNumber = currentContext;
    storage._frameBuffer = storage._stencil = 0;
    storage._usesMipMaps = storage._options.hasMipMaps; // Said at once: drivers make room for all levels together then.
    glGenTextures(1, &storage._name);
    glBindTexture(GL_TEXTURE_2D, storage._name);
    const GLint far = storage._options.isSmooth ? GL_LINEAR : GL_NEAREST;
    const GLint wrap = storage._options.isRepeated ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, storage._usesMipMaps ? GL_LINEAR_MIPMAP_LINEAR : far);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, far);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
}

// The first piece makes room for the whole. True when it was the last.
bool Gpu::uploadPiece(TextureStorage& storage) {
    glActiveTexture(GL_TEXTURE0);
    makeTexture(storage);
    glBindTexture(GL_TEXTURE_2D, storage._name);
    const auto& levels = storage._levels;
    if (storage._nextLevel == 0 && storage._nextRow == 0) {
        storage.shrinkTo(maxTextureSize());
        for (size_t i = 0; i < levels.size(); ++i)
            glTexImage2D(GL_TEXTURE_2D, GLint(i), GL_RGBA, levels[i].width, levels[i].height, 0, GL_RGBA,
                GL_UNSIGNED_BYTE, nullptr);
    }

    const auto& level = levels[storage._nextLevel];
    const int rows = std::min(level.height - storage._nextRow, std::max(1, PIECE_PIXELS / std::max(1, level.width)));
    glTexSubImage2D(GL_TEXTURE_2D, GLint(storage._nextLevel), 0, storage._nextRow, level.width, rows, GL_RGBA,
        GL_UNSIGNED_BYTE, level.at(0, storage._nextRow));
    storage._nextRow += rows;
    if (storage._nextRow < level.height)
        return false;
    storage._nextRow = 0;
    if (++storage._nextLevel < levels.size())
        return false;
    storage._isUploaded = true;
    storage._isChanged = false;
    storage._lastChange = ++changes;
    if (!storage._options.keepsPixels)
        storage._levels.clear();
    return true;
}

uint64_t Gpu::releaseCount() {
    return released;
}

uint64_t Gpu::changeCount() {
    return changes;
}

bool Gpu::haveChanged(const std::vector<const TextureStorage*>& storages, uint64_t changeCount) {
    return std::any_of(storages.begin(), storages.end(), [&](const auto* storage) {
        return !knownStorages().contains(const_cast<TextureStorage*>(storage)) || storage->lastChange() > changeCount;
    });
}

void Gpu::release(TextureStorage& storage) {
    ++released;
    knownStorages().erase(&storage);
    std::erase(pendingUploads(), &storage);
    if (storage._name == 0 || storage._contextNumber != currentContext || !hasContext())
        return;
    glDeleteTextures(1, &storage._name);
    if (storage._frameBuffer)
        glDeleteFramebuffers(1, &storage._frameBuffer);
    if (storage._stencil)
        glDeleteRenderbuffers(1, &storage._stencil);
}

void Gpu::bindTexture(int slot, const TextureStorage& storage, bool isShrunk) {
    glActiveTexture(GLenum(GL_TEXTURE0 + slot));
    if (storage._contextNumber != currentContext) {
        bindNothing();
        return;
    }
    glBindTexture(GL_TEXTURE_2D, storage._name);
    const bool usesMipMaps = isShrunk && storage._options.hasMipMaps;
    if (std::exchange(storage._usesMipMaps, usesMipMaps) != usesMipMaps)
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, usesMipMaps ? GL_LINEAR_MIPMAP_LINEAR : GL_LINEAR);
}

void Gpu::bindTarget(TextureStorage* storage, bool hasMasks) {
    if (!storage) {
        glBindFramebuffer(GL_FRAMEBUFFER, 0);
        return;
    }
    storage->_lastChange = ++changes;
    const bool isNew = storage->_contextNumber != currentContext || storage->_frameBuffer == 0;
    if (isNew) {
        glActiveTexture(GL_TEXTURE0);
        makeTexture(*storage);
        glBindTexture(GL_TEXTURE_2D, storage->_name);
        glTexImage2D(
            GL_TEXTURE_2D, 0, GL_RGBA, storage->_width, storage->_height, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
        glGenFramebuffers(1, &storage->_frameBuffer);
    }
    glBindFramebuffer(GL_FRAMEBUFFER, storage->_frameBuffer);
    if (isNew) {
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, storage->_name, 0);
        glClearColor(0, 0, 0, 0);
        glClear(GL_COLOR_BUFFER_BIT);
    }
    if (hasMasks && !storage->_stencil) {
        glGenRenderbuffers(1, &storage->_stencil);
        glBindRenderbuffer(GL_RENDERBUFFER, storage->_stencil);
        glRenderbufferStorage(GL_RENDERBUFFER, GL_STENCIL_INDEX8, storage->_width, storage->_height);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_STENCIL_ATTACHMENT, GL_RENDERBUFFER, storage->_stencil);
    }
}

void Gpu::useProgram(const Program& program) {
    if (program._contextNumber != currentContext) {
        const GLuint name = glCreateProgram();
        glAttachShader(name, compile(GL_VERTEX_SHADER, std::string(VERTEX_SOURCE)));
        glAttachShader(name, compile(GL_FRAGMENT_SHADER, std::string(FRAGMENT_HEADER) + program._fragmentSource));
        glBindAttribLocation(name, 0, "position");
        glBindAttribLocation(name, 1, "textureCoordinates");
        glBindAttribLocation(name, 2, "color");
        glBindAttribLocation(name, 3, "extra");
        glLinkProgram(name);
        GLint isGood = 0;
        glGetProgramiv(name, GL_LINK_STATUS, &isGood);
        if (!isGood)
            throw platform::Error("A program does not link");
        program._name = name;
        program._contextNumber = currentContext;
        program._projection = glGetUniformLocation(name, "projection");
        program._data = glGetUniformLocation(name, "data");
        glUseProgram(name);
        for (int slot = 0; slot < 4; ++slot)
            glUniform1i(glGetUniformLocation(name, ("t" + std::to_string(slot)).c_str()), slot);
    }
    glUseProgram(program._name);
}

platform::Bitmap Gpu::readPixels(int width, int height) {
    platform::Bitmap flipped(width, height);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, flipped.pixels.data());
    platform::Bitmap bitmap(width, height);
    bitmap.isPremultiplied = true;
    for (int y = 0; y < height; ++y)
        std::memcpy(bitmap.at(0, y), flipped.at(0, height - 1 - y), size_t(width) * 4);
    return bitmap;
}

} // namespace display
