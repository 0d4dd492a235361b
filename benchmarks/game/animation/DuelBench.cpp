// What moves in the middle of a duel: two avatars, four effects and their thousand particles. Beside it a program that
// does nothing but the same sums and sends as many corners to the GPU.

#include "benchmarks/display/BenchStage.h"
#include "benchmarks/display/Floor.h"
#include "game/animation/AnimationProviderFactory.h"
#include "platform/formats/Picture.h"

#include <cmath>

using game::animation::AnimationProviderFactory;

namespace {

constexpr int AVATARS = 2;
constexpr int BONES = 60;
constexpr int COLUMNS = 20, ROWS = 10; // Of the mesh: 400 triangles.
constexpr int VERTICES = (COLUMNS + 1) * (ROWS + 1);
constexpr int WEIGHTS = 3; // Bones that pull at each vertex.
constexpr int EFFECTS = 4;
constexpr int PARTICLES = 1000;

std::string picture() {
    platform::Bitmap white(64, 64);
    std::fill(white.pixels.begin(), white.pixels.end(), uint8_t(255));
    return platform::encodePng(white);
}

const std::string ATLAS = "skeleton.png\nsize: 64,64\nskin\n  rotate: false\n  xy: 0, 0\n  size: 64, 64\n"
                          "  orig: 64, 64\n  offset: 0, 0\n  index: -1\n";

/// A chain of bones, each swaying. The last ones may carry particles.
std::string figure(int boneCount, const std::string& attachment, const std::vector<std::string>& lastBones = {}) {
    std::vector<std::string> names;
    for (size_t i = 0; i < size_t(boneCount) - lastBones.size(); ++i)
        names.push_back("b" + std::to_string(i));
    names.insert(names.end(), lastBones.begin(), lastBones.end());
    std::string bones = R"({"name": "b0"})";
    std::string keys;
    for (size_t i = 1; i < names.size(); ++i) {
        bones += R"(,{"name": ")" + names[i] + R"(", "parent": ")" + names[i - 1] + R"(", "x": 5, "rotation": 2})";
        keys += (i > 1 ? ",\"" : "\"") + names[i] +
                R"(": {"rotate": [{"curve": 0.25, "c3": 0.75}, {"time": 0.5, "angle": 9}, {"time": 1}]})";
    }
    return R"({"skeleton": {"version": "3.8.99"}, "bones": [)" + bones +
           R"(], "slots": [{"name": "skin", "bone": "b0", "attachment": "skin"}],
              "skins": [{"name": "default", "attachments": {"skin": {"skin": )" +
           attachment + R"(}}}], "animations": {"idle": {"bones": {)" + keys + "}}}}";
}

std::string mesh() {
    std::string uvs, vertices, triangles;
    const auto add = [](std::string& list, const std::string& numbers) { list += (list.empty() ? "" : ",") + numbers; };
    for (int y = 0; y <= ROWS; ++y)
        for (int x = 0; x <= COLUMNS; ++x) {
            add(uvs, std::to_string(double(x) / COLUMNS) + "," + std::to_string(double(y) / ROWS));
            std::string vertex = std::to_string(WEIGHTS);
            for (int i = 0; i < WEIGHTS; ++i)
                vertex += "," + std::to_string(1 + (x * 2 + i) % (BONES - 1)) + "," + std::to_string(x) + "," +
                          std::to_string(y) + ",0.3333";
            add(vertices, vertex);
            if (x == COLUMNS || y == ROWS)
                continue;
            const int corner = y * (COLUMNS + 1) + x;
            for (const int index : {0, 1, COLUMNS + 1, 1, COLUMNS + 2, COLUMNS + 1})
                add(triangles, std::to_string(corner + index));
        }
    return R"({"type": "mesh", "uvs": [)" + uvs + R"(], "vertices": [)" + vertices + R"(], "triangles": [)" +
           triangles + "]}";
}

std::string avatar() {
    return platform::writeZip(
        {{"skeleton.json", figure(BONES, mesh())}, {"skeleton.atlas", ATLAS}, {"skeleton.png", picture()}});
}

/// A few bones, two of which carry a fire.
std::string effect() {
    const std::string fire = platform::writeZip(
        {{"fire.pex", R"(<config><maxParticles value=")" + std::to_string(PARTICLES / EFFECTS / 2) + R"("/>
            <particleLifeSpan value="1"/><speed value="80"/><angleVariance value="180"/><gravity x="0" y="-50"/>
            <startParticleSize value="20"/><finishParticleSize value="5"/><rotationEndVariance value="180"/>
            <finishColor red="1" green="0.5" blue="0" alpha="0"/>
            <blendFuncSource value="1"/><blendFuncDestination value="1"/></config>)"},
            {"fire.png", picture()}});
    return platform::writeZip({{"skeleton.json", figure(5, R"({"width": 60, "height": 60})", {"$p:fire", "$p2:fire"})},
        {"skeleton.atlas", ATLAS}, {"skeleton.png", picture()}, {"fire.zip", fire}});
}

/// The least that bends such an avatar.
class BareAvatar {
public:
    void advance(float seconds) {
        _time = std::fmod(_time + seconds, 1.0f);
        Axes parent{1, 0, 0, 0};
        for (int i = 0; i < BONES; ++i) {
            const float angle = 0.035f + (_time < 0.5f ? _time : 1 - _time) * 0.3f;
            const float c = std::cos(angle), s = std::sin(angle);
            parent = _bones[i] = {parent.c * c - parent.s * s, parent.s * c + parent.c * s, parent.x + parent.c * 5,
                parent.y + parent.s * 5};
        }
        for (int i = 0; i < VERTICES; ++i) {
            float x = 0, y = 0;
            for (int w = 0; w < WEIGHTS; ++w) {
                const auto& bone = _bones[(i * 2 + w) % BONES];
                const float u = float(i % 20), v = float(i / 20);
                x += 0.3333f * (bone.x + bone.c * u - bone.s * v);
                y += 0.3333f * (bone.y + bone.s * u + bone.c * v);
            }
            _vertices[i] = {x, y};
        }
        benchmark::DoNotOptimize(_vertices);
    }

private:
    struct Axes {
        float c, s, x, y;
    };
    struct Place {
        float x, y;
    };
    float _time = 0;
    std::array<Axes, BONES> _bones{};
    std::array<Place, VERTICES> _vertices{};
};

void duelInAFrame(benchmark::State& state) {
    BenchStage stage;
    const auto avatars = AnimationProviderFactory::create("avatar", avatar(), {});
    const auto effects = AnimationProviderFactory::create("effect", effect(), {});
    avatars->makeTextures({});
    effects->makeTextures({});
    std::vector<std::shared_ptr<game::animation::IAnimation>> playing;
    for (int i = 0; i < AVATARS + EFFECTS; ++i) {
        playing.push_back((i < AVATARS ? avatars : effects)->create());
        stage.root->addChild(playing.back()->getView());
        playing.back()->getView()->setPosition(150 + i * 150, 360);
        playing.back()->start();
    }

    // Two triangles go to the GPU as one quad.
    Floor floor(PARTICLES + AVATARS * COLUMNS * ROWS + EFFECTS, 20, BenchStage::WIDTH, BenchStage::HEIGHT);
    std::array<BareAvatar, AVATARS> bareAvatars;
    stage.compare(
        state, [] {},
        [&] {
            for (auto& bare : bareAvatars)
                bare.advance(1.0f / 60);
            floor.drawFrame();
            stage.window->present();
        });
}
BENCHMARK(duelInAFrame)
    ->Name("two avatars, four effects, 1000 particles")
    ->UseManualTime()
    ->Unit(benchmark::kMicrosecond);

} // namespace
