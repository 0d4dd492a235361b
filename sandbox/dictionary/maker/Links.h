#pragma once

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

    /// The link as records hold it; null when there is no such file.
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
    std::map<std::string, File> _files;
    std::vector<Atlas> _atlases;
};

} // namespace sandbox::dictionary
