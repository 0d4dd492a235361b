/*
 * Keeps the bodies of SVG icons by name and draws them as masks. Icons::open() adds a package from
 * a JSON file to a few built-in shapes, and Icons::shape() wraps a body in an SVG document and
 * lets librsvg render it.
 */
#include "sandbox/content/paint/Icons.h"

#include <cairo.h>
#include <librsvg/rsvg.h>
#include <nlohmann/json.hpp>

#include <fstream>
#include <map>
#include <mutex>
#include <stdexcept>

namespace sandbox::content {

namespace {

/// Those that the package lacks in a plain form are ours.
std::map<std::string, std::string>& bodies() {
    // Drawn for the same square of 512 units that shape() sets as its view box.
    static std::map<std::string, std::string> instance{
        {"x",
            R"(<path d="M130 130L382 382M382 130L130 382" stroke="white" stroke-width="92" stroke-linecap="round"/>)"},
        {"plus", R"(<path d="M256 92V420M92 256H420" stroke="white" stroke-width="104" stroke-linecap="round"/>)"},
        {"back", R"(<path d="M236 96L96 256L236 416M110 256H416" fill="none" stroke="white" stroke-width="78"
                    stroke-linecap="round" stroke-linejoin="round"/>)"},
        {"dot", R"(<circle cx="256" cy="256" r="150" fill="white"/>)"},
    };
    return instance;
}

} // namespace

void Icons::open(const std::string& file) {
    std::ifstream in(file);
    if (!in)
        throw std::runtime_error("The icons are missing (" + file + "); tools/setup brings them");
    const auto package = nlohmann::json::parse(in);
    // Package icons replace built-in ones of the same name. This writes to the shared map without
    // a lock, so it has to be finished before other threads call shape().
    for (const auto& [name, icon] : package.at("icons").items())
        bodies()[name] = icon.at("body").get<std::string>();
}

Mask Icons::shape(const std::string& name, int size, int margin) {
    const auto body = bodies().find(name);
    if (body == bodies().end())
        throw std::runtime_error("There is no icon '" + name + "'");
    // The colour on the outer element makes parts that are painted in "currentColor" white.
    const std::string svg =
        "<svg xmlns=\"http://www.w3.org/2000/svg\" viewBox=\"0 0 512 512\" color=\"white\">" + body->second + "</svg>";
    // The margin is added on both sides: size 64 with margin 8 gives a mask of 80, with the icon
    // from 8 to 72.
    return Mask::drawn(size + 2 * margin, size + 2 * margin, [&](cairo_t* cairo) {
        GError* error = nullptr;
        RsvgHandle* handle = rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(svg.data()), svg.size(), &error);
        if (!handle)
            throw std::runtime_error("The icon '" + name + "' can't be read");
        const RsvgRectangle area{double(margin), double(margin), double(size), double(size)};
        rsvg_handle_render_document(handle, cairo, &area, &error);
        g_object_unref(handle);
    });
}

} // namespace sandbox::content
