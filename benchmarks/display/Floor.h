#pragma once

#include <vector>

/// The least that a program can do to show many small pictures of one texture, each moving and turning: one loop that
/// writes corners, one streamed buffer, one draw call. What a display tree costs is told in multiples of it.
class Floor {
public:
    Floor(int spriteCount, double spriteSize, int width, int height);

    void drawFrame();

private:
    struct Sprite {
        float x, y, angle, speed, u, v;
    };
    struct Corner {
        float x, y, u, v;
    };

    float _halfSize;
    std::vector<Sprite> _sprites;
    std::vector<Corner> _corners;
    unsigned _program;
    unsigned _vertexBuffer = 0;
    unsigned _indexBuffer = 0;
    unsigned _texture = 0;
};
