#include "game/assets/AssetLink.h"

#include <nlohmann/json.hpp>

namespace game::assets {

namespace {

constexpr int LARGEST_SIDE = 8192;

} // namespace

std::optional<AssetLink> AssetLink::parse(std::string_view text) {
    const auto json = nlohmann::json::parse(text, nullptr, false);
    if (!json.is_object() || !json.contains("u") || !json["u"].is_string())
        return std::nullopt;
    const auto side = [&](const char* key) {
        const double size = json.contains(key) && json[key].is_number() ? json[key].get<double>() : 0;
        return size > 0 && size <= LARGEST_SIDE ? int(size) : 0;
    };
    AssetLink link{json["u"], "", side("w"), side("h")};
    // Not a list: it may go deeper than the library can write it.
    if (const auto version = json.find("v"); version != json.end() && version->is_primitive())
        link.version = version->is_string() ? version->get<std::string>() : version->dump();
    return link;
}

} // namespace game::assets
