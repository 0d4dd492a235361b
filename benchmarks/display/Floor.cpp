#include "Floor.h"

#include <GLES2/gl2.h>

#include <cmath>
#include <cstdint>

namespace {

constexpr const char* VERTEX_SOURCE = R"(
    attribute vec4 corner;
    varying vec2 uv;
    uniform vec2 size;
    void main() {
        gl_Position = vec4(corner.xy / size * 2.0 - 1.0, 0.0, 1.0);
        uv = corner.zw;
    })";

constexpr const char* FRAGMENT_SOURCE = R"(
    precision mediump float;
    varying vec2 uv;
    uniform sampler2D picture;
    void main() { gl_FragColor = texture2D(picture, uv); })";

unsigned makeProgram() {
    const unsigned program = glCreateProgram();
    for (const auto& [kind, source] :
        {std::pair(GL_VERTEX_SHADER, VERTEX_SOURCE), std::pair(GL_FRAGMENT_SHADER, FRAGMENT_SOURCE)}) {
        const unsigned shader = glCreateShader(GLenum(kind));
        glShaderSource(shader, 1, &source, nullptr);
        glCompileShader(shader);
        glAttachShader(program, shader);
    }
    glBindAttribLocation(program, 0, "corner");
    glLinkProgram(program);
    return program;
}

} // namespace

Floor::Floor(int spriteCount, double spriteSize, int width, int height)
    : _halfSize(float(spriteSize / 2)), _corners(size_t(spriteCount) * 4), _program(makeProgram()) {
    std::vector<uint32_t> indices;
    for (int i = 0; i < spriteCount; ++i) {
        _sprites.push_back({float(i * 37 % width), float(i * 91 % height), 0, float(i % 7 + 1) / 50, float(i % 4) / 4,
            float(i / 4 % 4) / 4});
        for (const int corner : {0, 1, 2, 1, 3, 2})
            indices.push_back(uint32_t(i * 4 + corner));
    }
    glUseProgram(_program);
    glUniform2f(glGetUniformLocation(_program, "size"), float(width), float(height));
    glGenBuffers(1, &_vertexBuffer);
    glGenBuffers(1, &_indexBuffer);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _indexBuffer);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indices.size() * 4), indices.data(), GL_STATIC_DRAW);
    glGenTextures(1, &_texture);
    glBindTexture(GL_TEXTURE_2D, _texture);
    const std::vector<uint32_t> white(64 * 64, 0xFFFFFFFF);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, 64, 64, 0, GL_RGBA, GL_UNSIGNED_BYTE, white.data());
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
}

void Floor::drawFrame() {
    Corner* out = _corners.data();
    for (auto& sprite : _sprites) {
        sprite.x += sprite.speed;
        sprite.angle += sprite.speed;
        const float c = std::cos(sprite.angle) * _halfSize;
        const float s = std::sin(sprite.angle) * _halfSize;
        const float u = sprite.u, v = sprite.v, right = u + 0.25f, bottom = v + 0.25f;
        *out++ = {sprite.x - c + s, sprite.y - s - c, u, v};
        *out++ = {sprite.x + c + s, sprite.y + s - c, right, v};
        *out++ = {sprite.x - c - s, sprite.y - s + c, u, bottom};
        *out++ = {sprite.x + c - s, sprite.y + s + c, right, bottom};
    }
    glClear(GL_COLOR_BUFFER_BIT);
    glUseProgram(_program);
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glBindTexture(GL_TEXTURE_2D, _texture);
    glBindBuffer(GL_ARRAY_BUFFER, _vertexBuffer);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(_corners.size() * sizeof(Corner)), _corners.data(), GL_STREAM_DRAW);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _indexBuffer);
    for (GLuint attribute = 1; attribute < 4; ++attribute)
        glDisableVertexAttribArray(attribute);
    glEnableVertexAttribArray(0);
    glVertexAttribPointer(0, 4, GL_FLOAT, GL_FALSE, sizeof(Corner), nullptr);
    glDrawElements(GL_TRIANGLES, GLsizei(_sprites.size() * 6), GL_UNSIGNED_INT, nullptr);
}
