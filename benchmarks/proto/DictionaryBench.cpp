// Reading the content dictionary: ours, with its checks and tables, beside what the libraries need for the same bytes.
#include "platform/formats/Archive.h"
#include "proto/Dictionary.h"
#include "proto/dictionary.pb.h"

#include <benchmark/benchmark.h>
#include <zlib.h>

#include <random>

namespace {

using namespace proto::main::dictionaryData;

constexpr size_t LARGE = 20'000'000;

class Writer {
public:
    /// About so many bytes, shared out as in a grown game: two thirds texts, then items, then all the rest.
    std::string write(size_t size) {
        auto* parameter = _data.add_parameters();
        parameter->set_pname("auth.nick_regexp");
        parameter->set_pvalue("^[a-z0-9_]{3,16}$");
        for (int id = 1; _data.ByteSizeLong() < size; ++id) {
            for (int i = 0; i < 800; ++i)
                addText(id * 800 + i);
            for (int i = 0; i < 120; ++i)
                addItem(id * 120 + i);
            for (int i = 0; i < 60; ++i)
                addArt(id * 60 + i);
            for (int i = 0; i < 15; ++i)
                addSpell(id * 15 + i);
        }
        return _data.SerializeAsString();
    }

private:
    int random(int most) { return int(_random() % unsigned(most)); }

    std::string words(int count) {
        std::string text;
        for (int i = 0; i < count; ++i) {
            for (int letters = 2 + random(8); letters > 0; --letters)
                text += char('a' + random(12) + random(12));
            text += ' ';
        }
        return text;
    }

    void addText(int id) {
        auto* text = _data.add_texts();
        text->set_text_id(id);
        text->set_title("Text " + std::to_string(id));
        text->set_name("screen." + words(1) + std::to_string(id));
        text->set_text(words(4 + random(24)));
    }

    void addItem(int id) {
        auto* item = _data.add_item_artikuls();
        item->set_artikul_id(id);
        item->set_title(words(3));
        item->set_description(words(12));
        item->set_picture("{\"u\":\"items/" + std::to_string(id) + ".png\",\"v\":3,\"w\":310,\"h\":420}");
        item->set_flags(32);
        item->set_type_id(1 + random(14));
        for (int skill = 0; skill < 12; ++skill)
            item->add_art_skills(random(200));
        for (int skill = 0; skill < 24; ++skill)
            item->mutable_user_skills()->add_mods(random(50));
        for (int level = 2; level < 8; ++level) {
            auto* next = item->add_artikul_levels();
            next->set_level(level);
            next->set_requirement_count(level * 10);
            next->add_upgrading_price(level * 100);
            for (int skill = 0; skill < 24; ++skill)
                next->mutable_add_user_skills()->add_mods(random(9));
        }
    }

    void addArt(int id) {
        auto* art = _data.add_arts();
        art->set_art_id(id);
        art->set_title("Art " + std::to_string(id));
        art->set_name("art." + words(1) + std::to_string(id));
        art->set_picture("{\"u\":\"art/" + std::to_string(id) + ".png\",\"v\":3,\"w\":310,\"h\":420}");
    }

    void addSpell(int id) {
        auto* spell = _data.add_spells();
        spell->set_spell_id(id);
        spell->set_title(words(2));
        spell->set_description(words(10));
        spell->set_flags(0);
        spell->set_type_id(1);
        spell->set_show_on_caster(true);
        for (int i = 1; i <= 10; ++i) {
            auto* level = spell->add_levels();
            level->set_level(i);
            level->set_upgrade_time(0);
            level->mutable_user_skill_bounds();
            level->add_spell_skills(3);
            auto* price = level->add_use_price_user_skills();
            price->set_skill_id(15);
            price->set_price(10 * i);
        }
    }

    proto::main::DictionaryData _data;
    std::mt19937 _random{7};
};

const std::string& largeDictionary() {
    static const std::string bytes = Writer().write(LARGE);
    return bytes;
}

const std::string& largeFile() {
    static const std::string file = platform::deflateZlib(largeDictionary());
    return file;
}

void dictionaryByTheLibrariesAlone(benchmark::State& state) {
    const auto& file = largeFile();
    for (auto _ : state) {
        std::string bytes(largeDictionary().size(), '\0');
        uLongf size = bytes.size();
        uncompress(
            reinterpret_cast<Bytef*>(bytes.data()), &size, reinterpret_cast<const Bytef*>(file.data()), file.size());
        proto::main::DictionaryData data;
        data.ParseFromString(bytes);
        benchmark::DoNotOptimize(data);
    }
}
BENCHMARK(dictionaryByTheLibrariesAlone)->Unit(benchmark::kMillisecond);

void dictionaryReadAndIndexed(benchmark::State& state) {
    const auto& file = largeFile();
    for (auto _ : state) {
        const auto reading = proto::Dictionary::read(file);
        if (!reading.dictionary)
            state.SkipWithError(reading.error.c_str());
    }
}
BENCHMARK(dictionaryReadAndIndexed)->Unit(benchmark::kMillisecond);

void dictionaryReadAgainOverTheLast(benchmark::State& state) {
    const auto& file = largeFile();
    const auto last = proto::Dictionary::read(file).dictionary;
    for (auto _ : state)
        benchmark::DoNotOptimize(proto::Dictionary::read(file, last));
}
BENCHMARK(dictionaryReadAgainOverTheLast)->Unit(benchmark::kMillisecond);

/// The one part of a change of language that the player's thread does by itself.
void dictionaryLetGo(benchmark::State& state) {
    const auto& file = largeFile();
    for (auto _ : state) {
        state.PauseTiming();
        auto dictionary = proto::Dictionary::read(file).dictionary;
        state.ResumeTiming();
        dictionary.reset();
    }
}
BENCHMARK(dictionaryLetGo)->Unit(benchmark::kMillisecond);

} // namespace
