#pragma once

#include <compare>
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace proto::main {
class DictionaryData;
}

namespace sandbox::dictionary {

/// Where the files of pictures, animations and sounds lie, by name.
class Links {
public:
    Links(std::string_view art, const std::string& language);

    /// The link as records hold it, of what is seen before what is heard; null when there is no such file.
    const std::string* find(const std::string& name) const;
    /// All of them are also records of their own, under their names.
    void addRecords(proto::main::DictionaryData& data) const;

private:
    struct File {
        std::string link;
        std::string kind;
        bool isOfLanguage = false;
    };
    struct Atlas {
        std::string path;
        int version = 0;
        std::string description;
    };
    /// What is heard may have the name of what is seen: a stone and its sound.
    struct Name {
        bool isHeard;
        std::string text;
        auto operator<=>(const Name&) const = default;
    };
    std::map<Name, File> _files;
    std::vector<Atlas> _atlases;
};

} // namespace sandbox::dictionary
