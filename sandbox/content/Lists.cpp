#include "sandbox/content/Lists.h"

#include <fstream>
#include <iomanip>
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
    auto pictures = readList(folder, "pictures.list");
    const auto records = readList(folder, "records.list");
    pictures.insert(pictures.end(), records.begin(), records.end());
    return pictures;
}

} // namespace sandbox::content
