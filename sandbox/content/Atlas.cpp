#include "sandbox/content/Atlas.h"

#include <algorithm>
#include <bit>
#include <sstream>
#include <stdexcept>

namespace sandbox::content {

namespace {

constexpr int BORDER = 2; // On every side, filled with the picture's own edge.
constexpr int SMALLEST = 256;
constexpr int LARGEST = 4096;

struct Piece {
    std::string name;
    Picture picture;
    Atlas::Cut cut;
    int x = 0;
    int y = 0;
};

/// A pixel of the empty space stays on each side: where the picture ends, it ends softly.
Piece withoutSpace(const std::string& name, const Picture& picture) {
    constexpr float SEEN = 1 / 512.0F;
    int left = picture.width(), top = picture.height(), right = 0, bottom = 0;
    for (int y = 0; y < picture.height(); ++y)
        for (int x = 0; x < picture.width(); ++x)
            if (picture.at(x, y).a > SEEN) {
                left = std::min(left, x);
                top = std::min(top, y);
                right = std::max(right, x + 1);
                bottom = std::max(bottom, y + 1);
            }
    if (right == 0)
        return {name, picture, {0, 0, picture.width(), picture.height()}};
    left = std::max(0, left - 1);
    top = std::max(0, top - 1);
    right = std::min(picture.width(), right + 1);
    bottom = std::min(picture.height(), bottom + 1);
    return {name, picture.part(left, top, right - left, bottom - top), {left, top, picture.width(), picture.height()}};
}

/// Fills a page from the top, each picture where the ground is highest. Gives the height that it takes.
int lay(std::vector<Piece>& places, int size) {
    std::vector<int> ground(size_t(size), 0);
    for (Piece& place : places) {
        const int width = place.picture.width() + 2 * BORDER;
        const int height = place.picture.height() + 2 * BORDER;
        int bestX = -1;
        int bestY = LARGEST;
        for (int x = 0; x + width <= size;) {
            const auto begin = ground.begin() + x;
            const int y = *std::max_element(begin, begin + width);
            if (y < bestY) {
                bestX = x;
                bestY = y;
            }
            const int level = ground[size_t(x)]; // The next place that could differ is where the ground changes.
            while (x + width <= size && ground[size_t(x)] == level)
                ++x;
        }
        if (bestX < 0)
            return LARGEST + 1;
        std::fill_n(ground.begin() + bestX, width, bestY + height);
        place.x = bestX + BORDER;
        place.y = bestY + BORDER;
    }
    return *std::max_element(ground.begin(), ground.end());
}

} // namespace

Atlas Atlas::pack(const std::map<std::string, Picture>& pictures, const std::set<std::string>& cutOut) {
    std::vector<Piece> places;
    for (const auto& [name, picture] : pictures)
        places.push_back(cutOut.contains(name) ? withoutSpace(name, picture)
                                               : Piece{name, picture, {0, 0, picture.width(), picture.height()}});
    std::ranges::stable_sort(places, [](const Piece& a, const Piece& b) {
        return std::pair(a.picture.height(), a.picture.width()) > std::pair(b.picture.height(), b.picture.width());
    });
    // Sides are powers of two: compressed pictures know no others, and simple devices draw no others in smaller copies.
    int width = 0;
    int height = 0;
    for (int side = SMALLEST; side <= LARGEST; side *= 2) {
        const int needed = int(std::bit_ceil(unsigned(lay(places, side))));
        const auto isBetter = [&] {
            const int area = side * needed, bestArea = width * height;
            return width == 0 || area < bestArea ||
                   (area == bestArea && std::max(side, needed) < std::max(width, height));
        };
        if (needed <= LARGEST && isBetter()) {
            width = side;
            height = needed;
        }
    }
    if (width == 0)
        throw std::runtime_error("The pictures don't fit into one atlas any more; make the large ones 'alone'");
    lay(places, width);

    Atlas atlas{Picture(width, height), {}};
    for (const Piece& place : places) {
        const Picture& picture = place.picture;
        for (int y = -BORDER; y < picture.height() + BORDER; ++y)
            for (int x = -BORDER; x < picture.width() + BORDER; ++x)
                atlas.picture.at(place.x + x, place.y + y) =
                    picture.at(std::clamp(x, 0, picture.width() - 1), std::clamp(y, 0, picture.height() - 1));
        atlas.places.push_back({place.name, place.x, place.y, picture.width(), picture.height(), place.cut});
    }
    return atlas;
}

std::string Atlas::xml() const {
    std::ostringstream text;
    text << "<TextureAtlas imagePath=\"atlas.png\" width=\"" << picture.width() << "\" height=\"" << picture.height()
         << "\">\n";
    for (const Place& place : places)
        text << "<SubTexture name=\"" << place.name << "\" x=\"" << place.x << "\" y=\"" << place.y << "\" width=\""
             << place.width << "\" height=\"" << place.height << "\"/>\n";
    text << "</TextureAtlas>\n";
    return text.str();
}

} // namespace sandbox::content
