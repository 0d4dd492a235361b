#include "sandbox/dictionary/maker/Links.h"

#include "proto/dictionary.pb.h"

#include <nlohmann/json.hpp>

namespace sandbox::dictionary {

using nlohmann::json;

Links::Links(std::string_view art, const std::string& language) {
    const json all = json::parse(art.empty() ? "{}" : art);
    for (const std::string kind : {"arts", "animations", "sounds", "music"}) {
        for (const auto& file : all.value(kind, json::array())) {
            const std::string ofLanguage = file.value("language", "");
            if (!ofLanguage.empty() && ofLanguage != language)
                continue;
            json link;
            for (const char* member : {"u", "v", "w", "h"}) {
                if (file.contains(member))
                    link[member] = file[member];
            }
            _files[{kind == "sounds" || kind == "music", file.at("name")}] = {link.dump(), kind, !ofLanguage.empty()};
        }
    }
    for (const auto& atlas : all.value("atlases", json::array()))
        _atlases.push_back({atlas.at("path"), atlas.at("version"), atlas.at("description")});
}

const std::string* Links::find(const std::string& name) const {
    for (const bool isHeard : {false, true})
        if (const auto found = _files.find({isHeard, name}); found != _files.end())
            return &found->second.link;
    return nullptr;
}

void Links::addRecords(proto::main::DictionaryData& data) const {
    int id = 0;
    for (const auto& [name, file] : _files) {
        ++id;
        if (file.kind == "arts") {
            auto& art = file.isOfLanguage ? *data.add_arts() : *data.add_arts_unlocalized();
            art.set_art_id(id);
            art.set_name(name.text);
            art.set_picture(file.link);
        } else if (file.kind == "animations") {
            auto& animation = file.isOfLanguage ? *data.add_animations() : *data.add_animations_unlocalized();
            animation.set_animation_id(id);
            animation.set_name(name.text);
            animation.set_animation(file.link);
        } else if (file.kind == "sounds") {
            auto& sound = *data.add_sounds();
            sound.set_sound_id(unsigned(id));
            sound.set_title(name.text);
            sound.set_sound(file.link);
        }
    }
    for (const auto& each : _atlases) {
        auto& atlas = *data.add_atlases();
        atlas.set_atlas_id(data.atlases_size());
        atlas.set_path(each.path);
        atlas.set_version(each.version);
        atlas.set_atlas_data(each.description);
    }
}

} // namespace sandbox::dictionary
