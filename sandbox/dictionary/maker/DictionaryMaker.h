#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace sandbox::dictionary {

/// A file of records, as README.md beside them tells.
struct Source {
    std::string name;
    std::string text;
};

/// Makes the content dictionary of one language from readable files. It knows the schema and nothing of single tables,
/// so new records need no code.
class DictionaryMaker {
public:
    /// `art` is the list of pictures, animations and sounds that the painter left, as JSON.
    DictionaryMaker(std::string_view art, std::string language) : _art(art), _language(std::move(language)) {}

    /// The bytes of the dictionary file. Empty when there are problems.
    std::string make(const std::vector<Source>& sources);

    /// One a line: "cells.txt:12: There is no picture cell.mana".
    const std::vector<std::string>& problems() const { return _problems; }

private:
    std::string _art;
    std::string _language;
    std::vector<std::string> _problems;
};

} // namespace sandbox::dictionary
