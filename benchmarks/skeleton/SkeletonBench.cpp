// What two avatars of 60 bones and 400 weighted triangles cost in a frame, beside the least code that turns as many
// bones and moves as many corners.

#include "benchmarks/display/BenchStage.h"
#include "display/Painter.h"
#include "skeleton/Skeleton.h"

#include <cmath>

using namespace skeleton;

namespace {

constexpr int AVATARS = 2;
constexpr int BONES = 60;
constexpr int COLUMNS = 10; // Of quads, two triangles each.
constexpr int ROWS = 20;
constexpr int PULLS = 3; // Bones that hold a vertex.
constexpr double FRAME = 1.0 / 60;

/// A list without its last comma.
std::string inBrackets(std::string list) {
    list.back() = ']';
    return "[" + list;
}

/// Twenty branches of three bones each, all swaying, and one mesh over them.
std::string avatar() {
    std::string bones, timelines, uvs, vertices, triangles;
    for (int i = 0; i < BONES; ++i) {
        const std::string name = "\"bone" + std::to_string(i) + "\"";
        bones += "{\"name\": " + name;
        if (i > 0)
            bones += ", \"parent\": \"bone" + std::to_string(i % PULLS == 0 ? 0 : i - 1) + "\", \"x\": 20";
        bones += "},";
        timelines += name + R"(: {"rotate": [{"curve": 0.25, "c3": 0.75}, {"time": 0.5, "angle": 9}, {"time": 1}]},)";
    }
    timelines.pop_back();
    for (int y = 0; y <= ROWS; ++y)
        for (int x = 0; x <= COLUMNS; ++x) {
            uvs += std::to_string(double(x) / COLUMNS) + "," + std::to_string(double(y) / ROWS) + ",";
            vertices += std::to_string(PULLS) + ",";
            for (int i = 0; i < PULLS; ++i)
                vertices += std::to_string((y * PULLS + i) % BONES) + "," + std::to_string(x * 10) + ",5,0.3333,";
            const auto corner = [&](int right, int down) {
                return std::to_string((y + down) * (COLUMNS + 1) + x + right) + ",";
            };
            if (x < COLUMNS && y < ROWS)
                triangles += corner(0, 0) + corner(1, 0) + corner(0, 1) + corner(1, 0) + corner(1, 1) + corner(0, 1);
        }
    return R"({"bones": )" + inBrackets(bones) +
           R"(, "slots": [{"name": "body", "bone": "bone0", "attachment": "body"}],
        "skins": {"default": {"body": {"body": {"type": "mesh", "uvs": )" +
           inBrackets(uvs) + ", \"vertices\": " + inBrackets(vertices) + ", \"triangles\": " + inBrackets(triangles) +
           "}}}}, \"animations\": {\"idle\": {\"bones\": {" + timelines + "}}}}";
}

/// The same sums, and nothing else.
class LeastAvatar {
public:
    LeastAvatar()
        : _vertices((COLUMNS + 1) * (ROWS + 1)), _pulls(_vertices.size() * PULLS, Pull{1, 2, 0.3f, 7}),
          _corners(COLUMNS * ROWS * 4) {}
    void advance(double seconds) {
        _time = std::fmod(_time + seconds, 1);
        const auto angle = float(0.15 * std::sin(_time * 6.28));
        for (size_t i = 0; i < BONES; ++i) {
            const auto& parent = _bones[i % PULLS == 0 ? 0 : i - 1];
            const float c = std::cos(angle * float(i)), s = std::sin(angle * float(i));
            _bones[i] = {parent.a * c + parent.c * s, parent.b * c + parent.d * s, parent.c * c - parent.a * s,
                parent.d * c - parent.b * s, parent.a * 20 + parent.x, parent.b * 20 + parent.y};
        }
        _bones[0] = {1, 0, 0, 1, 0, 0};
        const Pull* pull = _pulls.data();
        for (auto& vertex : _vertices) {
            vertex.x = vertex.y = 0;
            for (int i = 0; i < PULLS; ++i, ++pull) {
                const auto& bone = _bones[pull->bone];
                vertex.x += bone.a * pull->x + bone.c * pull->y + bone.x * pull->weight;
                vertex.y += bone.b * pull->x + bone.d * pull->y + bone.y * pull->weight;
            }
        }
        auto* corner = _corners.data();
        for (size_t y = 0; y < ROWS; ++y)
            for (size_t x = 0; x < COLUMNS; ++x)
                for (const size_t place : {0, 1, COLUMNS + 1, COLUMNS + 2})
                    *corner++ = _vertices[y * (COLUMNS + 1) + x + place];
        benchmark::DoNotOptimize(_corners.data());
        benchmark::ClobberMemory();
    }

private:
    struct Axes {
        float a, b, c, d, x, y;
    };
    std::array<Axes, BONES> _bones{};
    std::vector<display::Vertex> _vertices;
    std::vector<Pull> _pulls;
    std::vector<display::Vertex> _corners;
    double _time = 0;
};

void avatarsInAFrame(benchmark::State& state) {
    BenchStage stage;
    const auto atlas = Atlas::readText("page.png\nsize: 64,64\nbody\nbounds: 0,0,64,64\n");
    const auto data = SkeletonData::read(avatar(), atlas, 64, 64);
    const auto page = display::Texture::fromColor(64, 64, 0xFFFFFFFF);
    std::vector<std::shared_ptr<Skeleton>> avatars;
    std::vector<LeastAvatar> least(AVATARS);
    for (int i = 0; i < AVATARS; ++i) {
        avatars.push_back(stage.root->add<Skeleton>(data, page));
        avatars.back()->setPosition(400 * i + 400, 360);
        avatars.back()->playState("idle");
    }
    stage.compare(
        state,
        [&] {
            for (const auto& avatar : avatars)
                avatar->advanceTime(FRAME);
        },
        [&] {
            for (auto& avatar : least)
                avatar.advance(FRAME);
        });
    state.counters["triangles"] = avatars.front()->triangleCount() * AVATARS;
}
BENCHMARK(avatarsInAFrame)->Name("2 avatars")->UseManualTime()->Unit(benchmark::kMicrosecond);

} // namespace
