#include "sandbox/content/Lists.h"

#include <algorithm>
#include <fstream>
#include <iomanip>
#include <map>
#include <sstream>
#include <stdexcept>

namespace sandbox::content {

std::vector<Line> readList(const std::string& folder, const std::string& file) {
    std::ifstream in(folder + "/" + file);
    if (!in)
        throw std::runtime_error("There is no list " + folder + "/" + file);
    std::vector<Line> lines;
    std::string text;
    for (int number = 1; std::getline(in, text); ++number) {
        Line line{{}, file + ":" + std::to_string(number)};
        const size_t remark = text.starts_with('#') ? 0 : text.find(" #"); // Notes like F#5 are none.
        std::istringstream words(text.substr(0, remark));
        for (std::string word; words >> std::quoted(word);)
            line.words.push_back(word);
        if (!line.words.empty())
            lines.push_back(std::move(line));
    }
    return lines;
}

std::vector<Line> readPictures(const std::string& folder) {
    std::vector<Line> pictures;
    for (const char* file : {"pictures.list", "records.list", "cards.list", "shop.list", "ladder.list", "runes.list"}) {
        const auto lines = readList(folder, file);
        pictures.insert(pictures.end(), lines.begin(), lines.end());
    }
    return pictures;
}

namespace {

/// "like NAME OLD->NEW...": what stands under that name, with other words.
void takeAfter(Entry& entry, const std::vector<Entry>& others) {
    const auto model = std::ranges::find(others, entry.words.at(1), &Entry::name);
    if (model == others.end())
        throw std::runtime_error(entry.source + ": there is nothing above named " + entry.words[1]);
    std::map<std::string, std::string> changes;
    for (size_t i = 2; i < entry.words.size(); ++i) {
        const size_t arrow = entry.words[i].find("->");
        if (arrow == std::string::npos)
            throw std::runtime_error(entry.source + ": '" + entry.words[i] + "' should be OLD->NEW");
        changes[entry.words[i].substr(0, arrow)] = entry.words[i].substr(arrow + 2);
    }
    const auto change = [&changes](std::vector<std::string>& words) {
        for (std::string& word : words)
            if (const auto other = changes.find(word); other != changes.end())
                word = other->second;
    };
    entry.words = model->words;
    entry.parts = model->parts;
    change(entry.words);
    std::ranges::for_each(entry.parts, change);
}

} // namespace

std::vector<Entry> readAnimations(const std::string& folder) {
    std::vector<Entry> entries;
    for (const Line& line : readList(folder, "animations.list")) {
        if (line.words[0] == "+") {
            if (entries.empty())
                throw std::runtime_error(line.source + ": there is nothing above that this belongs to");
            entries.back().parts.emplace_back(line.words.begin() + 1, line.words.end());
            continue;
        }
        if (line.words.size() < 3)
            throw std::runtime_error(line.source + ": language, name or play is missing");
        entries.push_back({line.words[0] == "all" ? "" : line.words[0], line.words[1],
            {line.words.begin() + 2, line.words.end()}, {}, line.source});
        if (entries.back().words[0] == "like")
            takeAfter(entries.back(), entries);
    }
    return entries;
}

} // namespace sandbox::content
