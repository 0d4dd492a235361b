// dictionary_maker RECORDS ART OUTPUT: from the folder of records and the painter's list of art to one file a language.

#include "sandbox/Files.h"
#include "sandbox/dictionary/maker/DictionaryMaker.h"

#include <algorithm>
#include <filesystem>
#include <iostream>

namespace files = std::filesystem;
using sandbox::readFile;

int main(int count, char** arguments) try {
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
    for (const std::string language : {"en", "ru"}) {
        sandbox::dictionary::DictionaryMaker maker(readFile(arguments[2]), language);
        const std::string bytes = maker.make(sources);
        for (const auto& problem : maker.problems())
            std::cerr << problem << "\n";
        if (!maker.problems().empty())
            return 1;
        sandbox::writeFile(output / ("dictionary_" + language + ".bin"), bytes);
    }
    return 0;
} catch (const std::exception& error) {
    std::cerr << error.what() << "\n";
    return 1;
}
