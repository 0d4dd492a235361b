// Makes the game's art and sounds at build time: what is packed with the application, and what lies on the static
// server.
//
//     content_maker SOURCES PACKAGES PAINTINGS OUTPUT
//
// Only what changed is made anew: a picture whose line or painter changed, an atlas with such a picture.

#include "sandbox/Files.h"
#include "sandbox/content/Atlas.h"
#include "sandbox/content/Font.h"
#include "sandbox/content/Lists.h"
#include "sandbox/content/Plays.h"
#include "sandbox/content/Recipes.h"
#include "sandbox/content/paint/Icons.h"
#include "sandbox/content/paint/Lettering.h"
#include "sandbox/content/paint/Painting.h"
#include "sandbox/content/sound/Sound.h"

#include <fcntl.h>
#include <nlohmann/json.hpp>
#include <sys/file.h>
#include <zlib.h>

#include <atomic>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <mutex>
#include <set>
#include <thread>

namespace fs = std::filesystem;
using namespace sandbox::content;
using sandbox::readFile;

namespace {

/// A new version of a file, but only when it differs: the web host tells files apart by their time too.
void writeFile(const fs::path& file, const std::string& bytes) {
    if (!fs::exists(file) || readFile(file) != bytes)
        sandbox::writeFile(file, bytes);
}

uint32_t checksum(const std::string& bytes, uint32_t start = 0) {
    return uint32_t(crc32_z(start, reinterpret_cast<const Bytef*>(bytes.data()), bytes.size()));
}

/// From the head of a PNG: width and height, four bytes each.
std::pair<uint32_t, uint32_t> sizeOf(const fs::path& picture) {
    unsigned char head[24] = {};
    std::ifstream(picture, std::ios::binary).read(reinterpret_cast<char*>(head), sizeof head);
    const auto number = [&head](int at) {
        return uint32_t(head[at] << 24 | head[at + 1] << 16 | head[at + 2] << 8 | head[at + 3]);
    };
    return {number(16), number(20)};
}

/// Pictures that are seen together lie in one, so that no screen loads what only others need.
const std::set<std::string> ATLASES{
    "common", "home", "rooms", "combat", "things", "shop", "ru", "ru.duel", "en", "en.duel"};

/// Empty when all languages share it.
std::string languageOf(const std::string& place) {
    const std::string language = place.substr(0, place.find('.'));
    return language == "ru" || language == "en" ? language : "";
}

/// Of a picture that lies in no atlas: in its language's folder, if it has one.
bool isAlone(const std::string& place) {
    return place == "alone" || (!languageOf(place).empty() && place.ends_with(".alone"));
}

std::string folderOf(const std::string& place) {
    const std::string language = languageOf(place);
    return "assets/" + (!isAlone(place) ? place : language.empty() ? "common" : language) + "/";
}

class Maker {
public:
    Maker(fs::path sources, fs::path packages, fs::path output)
        : _sources(std::move(sources)), _packages(std::move(packages)), _output(std::move(output)) {}

    void run() {
        readMade();
        addFiles();
        addFonts();
        addPictures();
        addAnimations();
        addSounds();
        addMusic();
        const std::string failures = work();
        writeMade(); // Also after a slip in a list: what went well need not be made again.
        if (!failures.empty())
            throw std::runtime_error(failures);
        writeArtList();
        removeOld();
        writeMade();
    }

private:
    /// One or more files that come from the same words and the same code.
    struct Job {
        std::string name;
        std::string recipe; ///< Whatever decides how the files look.
        std::vector<std::string> files;
        std::function<void()> make;
        std::string source;
    };

    /// A picture as its line tells; kept between runs, since many are parts of an atlas.
    struct Painted {
        std::string source;
        std::string place;
        std::string name;
        std::string recipe;
        std::string key;
        std::function<Picture()> paint;
    };

    /// An animation; each language may have its own of a name.
    struct Moving {
        std::string name;
        std::string language;
        std::string file;
    };

    std::string codeOf(const std::vector<std::string>& parts) const {
        uint32_t sum = checksum(readFile(_packages / ".package-lock.json"));
        for (const auto& part : parts) {
            std::set<fs::path> files;
            if (fs::is_directory(_sources / part))
                for (const auto& entry : fs::directory_iterator(_sources / part))
                    files.insert(entry.path());
            else
                files.insert(_sources / part);
            for (const auto& file : files)
                sum = checksum(readFile(file), sum);
        }
        return std::to_string(sum);
    }

    void addFiles();
    void addFonts();
    void addPictures();
    void addAnimations();
    void addSounds();
    void addMusic();
    std::string work(); ///< Gives what went wrong.
    void writeArtList() const;
    void removeOld();
    void readMade();
    void writeMade() const;

    fs::path _sources;
    fs::path _packages;
    fs::path _output;
    std::vector<Job> _jobs;
    std::vector<Job> _laterJobs; ///< Need what the first ones made.
    std::vector<Painted> _pictures;
    std::vector<Moving> _animations;
    std::vector<std::string> _sounds;
    std::vector<std::string> _music;
    std::map<std::string, std::string> _made; ///< File to the recipe that it was made by.
    std::set<std::string> _wanted;
};

/// What needs no making: texts of the launcher, the type face, licences.
void Maker::addFiles() {
    const auto copy = [this](const fs::path& from, const std::string& to) {
        _jobs.push_back({to, std::to_string(checksum(readFile(from))), {to},
            [this, from, to] { writeFile(_output / to, readFile(from)); }, from.string()});
    };
    for (const auto& entry : fs::recursive_directory_iterator(_sources / "packed"))
        if (entry.is_regular_file())
            copy(entry.path(), "app/assets/" + fs::relative(entry.path(), _sources / "packed").generic_string());
    copy(_sources / "manifest.list", "manifest.list");
    for (const auto& line : readList(_sources, "files.list"))
        copy(_packages / line.words.at(1), "app/assets/" + line.words.at(0));
}

void Maker::addFonts() {
    const std::string code = codeOf({"paint", "Font.cpp"});
    for (const auto& line : readList(_sources, "fonts.list")) {
        const Words words(line.words);
        const std::string base = "app/assets/fonts/bitmap/" + words.text(0);
        const std::string file = (_packages / words.text(3)).string();
        _jobs.push_back({base, code + words.text(1) + words.text(2) + file, {base + ".png", base + ".fnt"},
            [this, base, words, file] {
                const std::string name = fs::path(words.text(0)).filename();
                const Font font = Font::draw(file, name, words.number(1), words.text(2));
                writeFile(_output / (base + ".png"), font.page.png());
                writeFile(_output / (base + ".fnt"), font.description);
            },
            line.source});
    }
}

void Maker::addPictures() {
    std::map<std::string, std::string> codes;
    std::map<std::string, std::vector<const Painted*>> atlases;
    std::set<std::string> names;
    for (const auto& line : readPictures(_sources)) {
        const Words words(line.words);
        const auto recipe = allRecipes().find(words.text(2));
        if (recipe == allRecipes().end())
            throw std::runtime_error(line.source + ": there is no recipe '" + words.text(2) + "'");
        // Each language has its own picture of a name.
        if (!names.insert(words.text(1) + languageOf(words.text(0))).second)
            throw std::runtime_error(line.source + ": there is another picture named " + words.text(1));
        auto& code = codes[recipe->second.file];
        if (code.empty())
            code = codeOf({"paint", "Recipes.h", recipe->second.file});
        std::string text = code;
        for (size_t i = 3; i < line.words.size(); ++i) // Some go on with another recipe.
            if (const auto inner = allRecipes().find(line.words[i]); inner != allRecipes().end())
                text += codeOf({inner->second.file});
        for (size_t i = 2; i < line.words.size(); ++i)
            text += ' ' + line.words[i];
        _pictures.push_back({line.source, words.text(0), words.text(1), text, std::to_string(checksum(text)),
            [paint = recipe->second.paint, rest = words.from(3)] { return paint(rest); }});
    }

    for (const Painted& painted : _pictures) {
        const std::string kept = "cache/" + painted.key + ".png";
        if (_wanted.insert(kept).second) {
            _jobs.push_back({painted.name, painted.recipe, {kept},
                [this, &painted, kept] { writeFile(_output / kept, painted.paint().png()); }, painted.source});
        }
        if (ATLASES.contains(painted.place)) {
            atlases[painted.place].push_back(&painted);
            continue;
        }
        if (painted.place != "packed" && !isAlone(painted.place))
            throw std::runtime_error(painted.source + ": a picture has no place '" + painted.place + "'");
        const std::string file =
            (painted.place == "packed" ? "app/assets/" : "static/" + folderOf(painted.place)) + painted.name;
        _laterJobs.push_back({painted.name, painted.recipe, {file},
            [this, file, kept] {
                const std::string picture = (_output / kept).string();
                writeFile(_output / file, file.ends_with(".jpg") ? Picture::load(picture).jpeg(93) : readFile(picture));
            },
            painted.source});
    }

    for (const auto& [place, parts] : atlases) {
        std::string recipe = codeOf({"Atlas.cpp"});
        for (const Painted* part : parts)
            recipe += ' ' + part->name + ' ' + part->key;
        const std::string base = "static/assets/" + place + "/atlas";
        _laterJobs.push_back({base, recipe, {base + ".png", "atlases/" + place + ".xml"},
            [this, base, place, parts] {
                std::map<std::string, Picture> pictures;
                for (const Painted* part : parts)
                    pictures[part->name] = Picture::load((_output / "cache" / (part->key + ".png")).string());
                const Atlas atlas = Atlas::pack(pictures);
                writeFile(_output / (base + ".png"), atlas.picture.png());
                writeFile(_output / "atlases" / (place + ".xml"), atlas.xml());
            },
            "pictures.list"});
    }
}

void Maker::addAnimations() {
    std::map<std::string, std::string> codes;
    for (const Entry& entry : readAnimations(_sources)) {
        const auto play = allPlays().find(entry.words[0]);
        if (play == allPlays().end())
            throw std::runtime_error(entry.source + ": there is no play '" + entry.words[0] + "'");
        auto& code = codes[play->second.file];
        if (code.empty())
            code = codeOf({"paint", "Atlas.cpp", "moving", play->second.file});
        std::string recipe = code;
        const auto addWords = [&recipe](const std::vector<std::string>& words) {
            for (const std::string& word : words)
                recipe += ' ' + word;
            recipe += '+';
        };
        addWords(entry.words);
        std::ranges::for_each(entry.parts, addWords);

        Script script{Words({entry.words.begin() + 1, entry.words.end()}), {}};
        for (const auto& part : entry.parts)
            script.parts.emplace_back(part);
        const std::string file =
            "static/assets/animations/" + (entry.language.empty() ? "" : entry.language + "/") + entry.name + ".zip";
        _jobs.push_back({entry.name, recipe, {file},
            [this, file, play, script] { writeFile(_output / file, archive(play->second.make(script))); },
            entry.source});
        _animations.push_back({entry.name, entry.language, file});
    }
}

void Maker::addSounds() {
    const std::string code = codeOf({"sound"});
    for (const auto& line : readList(_sources, "sounds.list")) {
        const std::string file = "static/assets/sounds/" + line.words.at(0) + ".ogg";
        const std::vector<std::string> voices(line.words.begin() + 1, line.words.end());
        std::string recipe = code;
        for (const std::string& word : voices)
            recipe += ' ' + word;
        _jobs.push_back({line.words[0], recipe, {file},
            [this, file, voices] { writeFile(_output / file, playSound(voices)); }, line.source});
        _sounds.push_back(line.words[0]);
    }
}

void Maker::addMusic() {
    struct Piece {
        std::string recipe;
        std::string source;
        std::vector<std::vector<std::string>> voices;
    };
    std::map<std::string, Piece> pieces;
    for (const auto& line : readList(_sources, "music.list")) {
        Piece& piece = pieces[line.words.at(0)];
        piece.source = line.source;
        piece.voices.emplace_back(line.words.begin() + 1, line.words.end());
        for (const std::string& word : line.words)
            piece.recipe += ' ' + word;
    }
    const std::string code = codeOf({"sound"});
    for (const auto& [name, piece] : pieces) {
        const std::string file = "static/assets/music/" + name + ".ogg";
        _jobs.push_back({name, code + piece.recipe, {file},
            [this, file, voices = piece.voices] { writeFile(_output / file, playMusic(voices)); }, piece.source});
        _music.push_back(name);
    }
}

std::string Maker::work() {
    std::string failures;
    for (auto* jobs : {&_jobs, &_laterJobs}) {
        std::vector<const Job*> due;
        for (const Job& job : *jobs) {
            const std::string recipe = std::to_string(checksum(job.recipe));
            const auto isMissing = [&](const std::string& file) {
                return _made[file] != recipe || !fs::exists(_output / file);
            };
            if (std::ranges::any_of(job.files, isMissing))
                due.push_back(&job);
            _wanted.insert(job.files.begin(), job.files.end());
        }
        for (const Job* job : due)
            for (const std::string& file : job->files)
                _made[file].clear();
        writeMade(); // Whoever ends us now finds what is due still due, also if its recipe of last time comes back.
        std::atomic<size_t> next = 0;
        std::mutex mutex;
        const auto makeNext = [&] {
            for (size_t number; (number = next++) < due.size();) {
                const Job& job = *due[number];
                std::string failure;
                try {
                    job.make();
                } catch (const fs::filesystem_error& error) { // The others would fare no better.
                    failure = error.what() + std::string("\n");
                    next = due.size();
                } catch (const std::exception& error) {
                    failure = job.source + ": " + error.what() + "\n";
                }
                const std::lock_guard lock(mutex);
                failures += failure;
                if (failure.empty())
                    for (const auto& file : job.files)
                        _made[file] = std::to_string(checksum(job.recipe));
            }
        };
        std::vector<std::thread> workers;
        for (unsigned i = 0; i < std::max(1u, std::thread::hardware_concurrency()); ++i)
            workers.emplace_back(makeNext);
        for (auto& worker : workers)
            worker.join();
        if (!failures.empty())
            break;
    }
    return failures;
}

/// For those who build the dictionary: arts and sounds by name, and the atlases.
void Maker::writeArtList() const {
    nlohmann::json arts = nlohmann::json::array();
    nlohmann::json atlases = nlohmann::json::array();
    std::set<std::string> places;
    for (const Painted& painted : _pictures) {
        if (painted.place == "packed")
            continue;
        const bool isFile = isAlone(painted.place);
        const std::string file = folderOf(painted.place) + painted.name + (isFile ? "" : ".png");
        const auto [width, height] = sizeOf(_output / "cache" / (painted.key + ".png"));
        const std::string name = isFile ? painted.name.substr(0, painted.name.rfind('.')) : painted.name;
        const uint32_t version = isFile ? checksum(readFile(_output / "static" / file)) : checksum(painted.key);
        arts.push_back({{"name", name}, {"language", languageOf(painted.place)}, {"u", file}, {"v", version % 1000000},
            {"w", width}, {"h", height}});
        if (!isFile)
            places.insert(painted.place);
    }
    for (const std::string& place : places)
        atlases.push_back({{"path", "assets/" + place + "/"},
            {"version", checksum(readFile(_output / "static/assets" / place / "atlas.png")) % 1000000},
            {"description", readFile(_output / "atlases" / (place + ".xml"))}});
    nlohmann::json animations = nlohmann::json::array();
    for (const Moving& moving : _animations)
        animations.push_back({{"name", moving.name}, {"language", moving.language},
            {"u", moving.file.substr(sizeof "static")}, {"v", checksum(readFile(_output / moving.file)) % 1000000}});
    const auto linksOf = [this](const std::string& kind, const std::vector<std::string>& names, const char* ending) {
        nlohmann::json links = nlohmann::json::array();
        for (const std::string& name : names) {
            const std::string file = "assets/" + kind + "/" + name + ending;
            links.push_back(
                {{"name", name}, {"u", file}, {"v", checksum(readFile(_output / "static" / file)) % 1000000}});
        }
        return links;
    };
    writeFile(_output / "art.json",
        nlohmann::json{{"arts", arts}, {"atlases", atlases}, {"animations", animations},
            {"sounds", linksOf("sounds", _sounds, ".ogg")}, {"music", linksOf("music", _music, ".ogg")}}
            .dump(1));
}

void Maker::removeOld() {
    std::erase_if(_made, [this](const auto& made) {
        const bool isOld = !_wanted.contains(made.first);
        if (isOld)
            fs::remove(_output / made.first);
        return isOld;
    });
}

void Maker::readMade() {
    std::ifstream in(_output / "made");
    for (std::string recipe, file; in >> recipe >> std::ws && std::getline(in, file);)
        _made[file] = recipe;
}

void Maker::writeMade() const {
    std::string list;
    for (const auto& [file, recipe] : _made)
        if (!recipe.empty())
            list += recipe + ' ' + file + '\n';
    writeFile(_output / "made", list);
}

} // namespace

int main(int count, char** arguments) {
    if (count != 5) {
        std::cerr << "content_maker SOURCES PACKAGES PAINTINGS OUTPUT\n";
        return 2;
    }
    const fs::path output = arguments[4];
    fs::create_directories(output);
    // Both build types make it in one place.
    const int lock = open((output / "lock").c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0644);
    flock(lock, LOCK_EX);
    try {
        const std::string packages = arguments[2];
        Icons::open(packages + "/@iconify-json/game-icons/icons.json");
        Lettering::open(packages + "/@expo-google-fonts/philosopher/700Bold/Philosopher_700Bold.ttf");
        Painting::open(std::string(arguments[3]) + "/portraits");
        openRecordings(std::string(arguments[3]) + "/sounds");
        Maker(arguments[1], arguments[2], output).run();
    } catch (const std::exception& error) {
        std::cerr << error.what() << "\n";
        return 1;
    }
    return 0;
}
