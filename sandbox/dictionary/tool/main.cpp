// dictionary_maker RECORDS ART OUTPUT: from the folder of records and the painter's list of art to one file a language.

#include "sandbox/dictionary/maker/DictionaryMaker.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <iterator>

namespace files = std::filesystem;

namespace {

std::string readFile(const files::path& path) {
    std::ifstream file(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

} // namespace

int main(int count, char** arguments) {
    if (count != 4) {
        std::cerr << "dictionary_maker RECORDS ART OUTPUT\n";
        return 2;
    }
    std::vector<sandbox::dictionary::Source> sources;
    for (const auto& entry : files::recursive_directory_iterator(arguments[1])) {
        if (entry.path().extension() == ".txt")
            sources.push_back({entry.path().string(), readFile(entry.path())});
    }
    std::ranges::sort(sources, {}, &sandbox::dictionary::Source::name);

    const files::path output = arguments[3];
    files::create_directories(output);
    for (const std::string language : {"en", "ru"}) {
        sandbox::dictionary::DictionaryMaker maker(readFile(arguments[2]), language);
        const std::string bytes = maker.make(sources);
        for (const auto& problem : maker.problems())
            std::cerr << problem << "\n";
        if (!maker.problems().empty())
            return 1;
        const files::path file = output / ("dictionary_" + language + ".bin");
        const files::path half = file.string() + ".part";
        std::ofstream(half, std::ios::binary) << bytes;
        files::rename(half, file);
    }
    return 0;
}
