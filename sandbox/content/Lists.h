#pragma once

#include <string>
#include <vector>

namespace sandbox::content {

/// One line of a list, cut at its blanks; words in quotes may hold some.
struct Line {
    std::vector<std::string> words;
    std::string source; ///< "pictures.list:12", for those who have to mend it.
};

/// Lines of a list file without the empty ones and the remarks, which begin with "#".
std::vector<Line> readList(const std::string& folder, const std::string& file);
/// Those of the screens, and those of the dictionary's records.
std::vector<Line> readPictures(const std::string& folder);

/// An entry of animations.list: a line and those below it that begin with "+".
struct Entry {
    std::string language; ///< None for all.
    std::string name;
    std::vector<std::string> words;
    std::vector<std::vector<std::string>> parts;
    std::string source;
};
std::vector<Entry> readAnimations(const std::string& folder);

} // namespace sandbox::content
