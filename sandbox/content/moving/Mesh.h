#pragma once

#include "sandbox/content/moving/Puppet.h"

namespace sandbox::content {

/// Triangles over all that a picture shows, so many pixels large, with room around the outline: bent, it neither tears
/// nor shows an edge.
struct Mesh {
    std::vector<Point> places; ///< On the picture.
    std::vector<size_t> triangles;

    static Mesh over(const Picture& picture, double size);
};

/// What a bone holds firmly: all along these points.
struct Hold {
    size_t bone;
    std::vector<Point> line;
};

/// How much each bone pulls each place: all where it holds, and between them as warmth spreads, within the outline
/// only.
std::vector<std::map<size_t, double>> weights(const Mesh& mesh, const std::vector<Hold>& holds);

} // namespace sandbox::content
