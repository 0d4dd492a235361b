#include "display/Gpu.h"

#include "platform/Error.h"
#include "platform/Guard.h"
#include "platform/Loop.h"

#include <GLES2/gl2.h>
#include <GLES2/gl2ext.h>

#include <algorithm>
#include <array>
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
)";

// Compressed pictures come with colours that do not carry their alpha, and some with their alpha in a picture of its
// own. A program in which neither can occur is spared the question.
constexpr std::array<std::string_view, 3> ALPHA_SOURCES{
    "#define READ(texture, place, isStraight) texture2D(texture, place)\n",
    R"(
    uniform vec4 straight;
    vec4 multiplied(vec4 c, float isStraight) { return vec4(c.rgb * mix(1.0, c.a, isStraight), c.a); }
    #define READ(texture, place, isStraight) multiplied(texture2D(texture, place), isStraight)
    )",
    R"(
    uniform vec4 straight;
    uniform sampler2D alphas;
    vec4 joined(vec3 c, float alpha, float isStraight) { return vec4(c * mix(1.0, alpha, isStraight), alpha); }
    #define READ(texture, place, isStraight) joined(texture2D(texture, place).rgb, texture2D(alphas, place).g, isStraight)
    )"};
constexpr int ALPHA_SLOT = 4; // Behind those that a picture may have.

constexpr std::string_view READING_SOURCE = R"(
    vec4 at(vec2 place) { return READ(t0, place, straight.x); }
    vec4 picture() {
        if (slot < 0.5) return READ(t0, uv, straight.x);
        if (slot < 1.5) return READ(t1, uv, straight.y);
        if (slot < 2.5) return READ(t2, uv, straight.z);
        return READ(t3, uv, straight.w);
    }
)";

/// What the GPU told of itself with its last context.
struct Facts {
    int maxTextureSize = 2048;
    bool takesAllSizes = false; ///< Not only powers of two, for pictures with mip maps.
    std::vector<GLint> compressedFormats;

    bool takes(GLenum format) const {
        return std::find(compressedFormats.begin(), compressedFormats.end(), GLint(format)) != compressedFormats.end();
    }
};

Facts& facts() {
    static Facts instance;
    return instance;
}

std::string textOf(GLenum what) {
    const auto* text = reinterpret_cast<const char*>(glGetString(what));
    return text ? text : "";
}

Facts askGpu() {
    Facts answers;
    glGetIntegerv(GL_MAX_TEXTURE_SIZE, &answers.maxTextureSize);
    GLint count = 0;
    glGetIntegerv(GL_NUM_COMPRESSED_TEXTURE_FORMATS, &count);
    answers.compressedFormats.resize(size_t(std::max(0, count)));
    if (count > 0)
        glGetIntegerv(GL_COMPRESSED_TEXTURE_FORMATS, answers.compressedFormats.data());
    answers.takesAllSizes = !textOf(GL_VERSION).starts_with("OpenGL ES 2") ||
                            textOf(GL_EXTENSIONS).find("GL_OES_texture_npot") != std::string::npos;
    return answers;
}

// Of ES 3, whose numbers the headers of ES 2 lack.
constexpr GLenum COMPRESSED_RGB8_ETC2 = 0x9274;
constexpr GLenum COMPRESSED_RGBA8_ETC2_EAC = 0x9278;

GLenum nameOf(BlockFormat format) {
    switch (format) {
    case BlockFormat::DXT1:
        return GL_COMPRESSED_RGB_S3TC_DXT1_EXT;
    case BlockFormat::DXT5:
        return GL_COMPRESSED_RGBA_S3TC_DXT5_EXT;
    case BlockFormat::ETC2:
        return COMPRESSED_RGB8_ETC2;
    case BlockFormat::ETC2_ALPHA:
        return COMPRESSED_RGBA8_ETC2_EAC;
    case BlockFormat::ETC1: // Its blocks mean the same in the newer format, which all drivers handle better.
        return facts().takes(COMPRESSED_RGB8_ETC2) ? COMPRESSED_RGB8_ETC2 : GL_ETC1_RGB8_OES;
    }
    return 0;
}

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
    if (hasContext())
        facts() = askGpu();
    std::vector<TextureStorage*> storages(knownStorages().begin(), knownStorages().end());
    std::ranges::sort(storages, {}, &TextureStorage::lastChange); // They come back in the order in which they came.
    for (auto* storage : storages) {
        if (!knownStorages().contains(storage))
            continue; // A restore handler may have released it.
        storage->_isUploaded = storage->_isChanged = false;
        storage->_nextLevel = 0;
        storage->_nextRow = 0;
        // Who leaves again while all comes back must not hold its pixels meanwhile: they are fetched once more. What
        // was never shown has somebody who waits for this very picture.
        if (contextNumber == 0 && storage->_lastChange > 0 && !storage->_options.keepsPixels && storage->hasContent()) {
            std::erase(pendingUploads(), storage);
            storage->forgetContent();
        }
        if (!storage->_hasPixels || contextNumber == 0)
            continue;
        if (storage->hasContent())
            enqueueUpload(*storage);
        else
            platform::Guard::run([&] { storage->_restoreHandler(); });
    }
}

bool Gpu::isRestoring() {
    return std::ranges::any_of(
        knownStorages(), [](const auto* storage) { return storage->_hasPixels && !storage->_isUploaded; });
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
    return facts().maxTextureSize;
}

BlockFormats Gpu::blockFormats() {
    BlockFormats taken;
    for (const auto format :
        {BlockFormat::DXT1, BlockFormat::DXT5, BlockFormat::ETC2, BlockFormat::ETC2_ALPHA, BlockFormat::ETC1})
        if (facts().takes(nameOf(format)))
            taken.add(format);
    return taken;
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

bool Gpu::uploadPending(int mostMilliseconds) {
    if (!hasPendingUploads())
        return false;
    const auto& loop = platform::Loop::current(); // On a test's clock this takes no time, however slow the machine is.
    const int64_t end = loop.now() + mostMilliseconds;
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
    } while (!pendingUploads().empty() && loop.now() < end);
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
    storage._frameBuffer = storage._stencil = storage._alphaName = 0;
    storage._usesMipMaps = storage.hasMipMaps(); // Said at once: drivers make room for all levels together then.
    const GLint far = storage._options.isSmooth ? GL_LINEAR : GL_NEAREST;
    const GLint wrap = storage._options.isRepeated ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    const auto make = [&](unsigned& name) {
        glGenTextures(1, &name);
        glBindTexture(GL_TEXTURE_2D, name);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, storage._usesMipMaps ? GL_LINEAR_MIPMAP_LINEAR : far);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, far);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
    };
    make(storage._name);
    if (storage.hasSeparateAlpha())
        make(storage._alphaName);
}

// True when it was the last.
bool Gpu::uploadPiece(TextureStorage& storage) {
    if (storage._nextLevel == 0 && storage._nextRow == 0) {
        storage.adapt(facts().maxTextureSize, facts().takesAllSizes);
        if (storage.hasSeparateAlpha() != (storage._alphaName != 0))
            deleteTexture(storage); // Another kind of picture than before.
    }
    glActiveTexture(GL_TEXTURE0);
    makeTexture(storage);
    if (storage._blocks.empty()) {
        if (!uploadRows(storage))
            return false;
    } else {
        uploadBlocks(storage);
    }
    if (++storage._nextLevel < storage.levelCount())
        return false;
    storage._isUploaded = true;
    storage._isChanged = false;
    storage._lastChange = ++changes;
    if (!storage._options.keepsPixels)
        storage.forgetContent();
    return true;
}

// The first piece makes room for the whole. True when it was the last of its level.
bool Gpu::uploadRows(TextureStorage& storage) {
    glBindTexture(GL_TEXTURE_2D, storage._name);
    const auto& levels = storage._levels;
    if (storage._nextLevel == 0 && storage._nextRow == 0)
        for (size_t i = 0; i < levels.size(); ++i)
            glTexImage2D(GL_TEXTURE_2D, GLint(i), GL_RGBA, levels[i].width, levels[i].height, 0, GL_RGBA,
                GL_UNSIGNED_BYTE, nullptr);
    const auto& level = levels[storage._nextLevel];
    const int rows = std::min(level.height - storage._nextRow, std::max(1, PIECE_PIXELS / std::max(1, level.width)));
    glTexSubImage2D(GL_TEXTURE_2D, GLint(storage._nextLevel), 0, storage._nextRow, level.width, rows, GL_RGBA,
        GL_UNSIGNED_BYTE, level.at(0, storage._nextRow));
    storage._nextRow += rows;
    if (storage._nextRow < level.height)
        return false;
    storage._nextRow = 0;
    return true;
}

// A level at once: not all formats may travel in parts, and the largest is no more than a few pieces of pixels.
void Gpu::uploadBlocks(TextureStorage& storage) {
    const auto& level = storage._blocks[storage._nextLevel];
    const auto upload = [&](unsigned name, const std::string& blocks) {
        glBindTexture(GL_TEXTURE_2D, name);
        glCompressedTexImage2D(GL_TEXTURE_2D, GLint(storage._nextLevel), nameOf(storage._blockFormat), level.width,
            level.height, 0, GLsizei(blocks.size()), blocks.data());
    };
    upload(storage._name, level.blocks);
    if (storage.hasSeparateAlpha())
        upload(storage._alphaName, level.alphaBlocks);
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
    deleteTexture(storage);
}

void Gpu::deleteTexture(TextureStorage& storage) {
    const unsigned name = std::exchange(storage._name, 0);
    if (name == 0 || storage._contextNumber != currentContext || !hasContext())
        return;
    glDeleteTextures(1, &name);
    if (storage._alphaName)
        glDeleteTextures(1, &storage._alphaName);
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
    const bool usesMipMaps = isShrunk && storage.hasMipMaps();
    const bool isNew = std::exchange(storage._usesMipMaps, usesMipMaps) != usesMipMaps;
    const auto bind = [&](unsigned name) {
        glBindTexture(GL_TEXTURE_2D, name);
        if (isNew)
            glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, usesMipMaps ? GL_LINEAR_MIPMAP_LINEAR : GL_LINEAR);
    };
    bind(storage._name);
    if (storage.hasSeparateAlpha()) {
        glActiveTexture(GLenum(GL_TEXTURE0 + ALPHA_SLOT));
        bind(storage._alphaName);
    }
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

const ProgramVariant& Gpu::useProgram(const Program& program, AlphaKind alpha) {
    auto& variant = program._variants[size_t(alpha)];
    if (variant.contextNumber == currentContext) {
        glUseProgram(variant.name);
        return variant;
    }
    const GLuint name = glCreateProgram();
    glAttachShader(name, compile(GL_VERTEX_SHADER, std::string(VERTEX_SOURCE)));
    std::string source;
    for (const auto part : {FRAGMENT_HEADER, ALPHA_SOURCES[size_t(alpha)], READING_SOURCE})
        source += part;
    glAttachShader(name, compile(GL_FRAGMENT_SHADER, source + program._fragmentSource));
    glBindAttribLocation(name, 0, "position");
    glBindAttribLocation(name, 1, "textureCoordinates");
    glBindAttribLocation(name, 2, "color");
    glBindAttribLocation(name, 3, "extra");
    glLinkProgram(name);
    GLint isGood = 0;
    glGetProgramiv(name, GL_LINK_STATUS, &isGood);
    if (!isGood)
        throw platform::Error("A program does not link");
    const auto find = [name](const std::string& uniform) { return glGetUniformLocation(name, uniform.c_str()); };
    variant = {name, find("projection"), find("data"), find("straight"), currentContext};
    glUseProgram(name);
    for (int slot = 0; slot < 4; ++slot)
        glUniform1i(find("t" + std::to_string(slot)), slot);
    glUniform1i(find("alphas"), ALPHA_SLOT);
    return variant;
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
