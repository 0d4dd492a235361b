/*
 * Lays a net of triangles over the visible part of a picture and works out how strongly each bone
 * pulls each of its corners. Mesh::over() builds the net; weights() then takes its triangles as a
 * graph, fixes the places close to a hold and lets each hold's warmth spread along the sides.
 * Since warmth travels only along triangles, parts that are near each other but not joined in the
 * net do not pull each other. The result has one map per place, in the order of mesh.places.
 */
#include "sandbox/content/moving/Mesh.h"

#include "sandbox/content/paint/Mask.h"

#include <algorithm>
#include <limits>
#include <set>

namespace sandbox::content {

namespace {

constexpr float MARGIN = 5;
// Fainter pixels count as empty, so that a trace of glow does not enlarge the net.
constexpr float VISIBLE = 0.02f;
constexpr size_t MOST_BONES = 4; ///< That may pull one place; editors and phones ask for no more.
constexpr int SWEEPS = 600;
constexpr int SOFTENING = 4; ///< Where two bones hold close to each other, the picture would fold between them.

// Distance to a line of points, taken to the nearest spot on its segments. For a segment from (0,
// 0) to (10, 0) and the place (13, 4), the part 1.3 is cut to 1 and the distance is 5. The last
// point is paired with itself and has length 0, so a line of a single point works too.
double distance(Point place, const std::vector<Point>& line) {
    double nearest = std::numeric_limits<double>::max();
    for (size_t i = 0; i < line.size(); ++i) {
        const Point way = line[std::min(i + 1, line.size() - 1)] - line[i];
        const Point to = place - line[i];
        const double length = way.length();
        const double part = length > 0 ? std::clamp((to.x * way.x + to.y * way.y) / (length * length), 0.0, 1.0) : 0.0;
        nearest = std::min(nearest, (to - way * part).length());
    }
    return nearest;
}

} // namespace

Mesh Mesh::over(const Picture& picture, double size) {
    const int width = picture.width();
    const int height = picture.height();
    Mask shown(width, height);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            shown.at(x, y) = picture.at(x, y).a > VISIBLE ? 1 : 0;
    shown = shown.grown(MARGIN);

    // Rows of points, every other one shifted by half: nearly equal sides bend evenly in all directions.
    const int columns = int(std::ceil(width / size)) + 1;
    // 0.866 is the height of a triangle with equal sides of 1. Width and height 100 with size 30
    // give 5 columns and 4 rows, both 25 apart: steps shrink so that the net ends exactly at the
    // border.
    const int rows = int(std::ceil(height / (size * 0.866)));
    const double stepX = double(width) / (columns - 1);
    const double stepY = double(height) / rows;
    const auto place = [&](int column, int row) {
        // The clamp pulls the shifted rows back to the border. Several columns may fall on one
        // point there; add() drops the flat triangles that result.
        return Point{std::clamp((column - (row % 2 ? 0.5 : 0.0)) * stepX, 0.0, double(width)), row * stepY};
    };
    const auto isShown = [&](Point a, Point b, Point c) {
        constexpr int PARTS = 12;
        for (int i = 0; i <= PARTS; ++i)
            for (int j = 0; i + j <= PARTS; ++j) {
                // Samples spread evenly over the triangle, corners and sides included; a single
                // visible one keeps the whole triangle.
                const Point at = (a * i + b * j + c * (PARTS - i - j)) * (1.0 / PARTS);
                if (shown.near(int(std::min(at.x, width - 1.0)), int(std::min(at.y, height - 1.0))) > 0.5f)
                    return true;
            }
        return false;
    };

    Mesh mesh;
    std::map<std::pair<int, int>, size_t> numbers;
    const auto add = [&](std::initializer_list<std::pair<int, int>> corners) {
        std::vector<Point> at;
        for (const auto& [column, row] : corners)
            at.push_back(place(column, row));
        // Twice the area, with a sign for the direction of turning.
        const double area = (at[1].x - at[0].x) * (at[2].y - at[0].y) - (at[2].x - at[0].x) * (at[1].y - at[0].y);
        if (std::abs(area) < 1 || !isShown(at[0], at[1], at[2]))
            return;
        // Places are numbered only once a triangle is kept, and neighbours share them. So each
        // place belongs to some triangle, and weights() can divide by its number of neighbours.
        for (const auto& corner : corners) {
            const auto [number, isNew] = numbers.try_emplace(corner, mesh.places.size());
            if (isNew)
                mesh.places.push_back(place(corner.first, corner.second));
            mesh.triangles.push_back(number->second);
        }
    };
    for (int row = 0; row < rows; ++row)
        for (int column = 0; column < columns + 1; ++column) {
            const int below = row + 1;
            if (row % 2 == 0) {
                add({{column, row}, {column + 1, below}, {column, below}});
                add({{column, row}, {column + 1, row}, {column + 1, below}});
            } else {
                add({{column, row}, {column + 1, row}, {column, below}});
                add({{column + 1, row}, {column + 1, below}, {column, below}});
            }
        }
    return mesh;
}

// Needs at least one hold if the mesh has places. The weights of each place add up to 1.
std::vector<std::map<size_t, double>> weights(const Mesh& mesh, const std::vector<Hold>& holds) {
    const size_t count = mesh.places.size();
    std::vector<std::set<size_t>> neighbours(count);
    double side = 0;
    for (size_t i = 0; i < mesh.triangles.size(); i += 3)
        for (size_t corner = 0; corner < 3; ++corner) {
            const size_t from = mesh.triangles[i + corner];
            const size_t to = mesh.triangles[i + (corner + 1) % 3];
            neighbours[from].insert(to);
            neighbours[to].insert(from);
            side = std::max(side, (mesh.places[from] - mesh.places[to]).length());
        }

    // Whoever holds a place has it alone; where two do, the nearer one.
    std::vector<int> holder(count, -1);
    for (size_t i = 0; i < count; ++i) {
        // No point of an equilateral triangle is farther than 0.58 sides from its nearest corner,
        // so even a short line inside one triangle should reach a place. With a longest side of 20
        // the reach is 12.
        double nearest = side * 0.6;
        for (size_t hold = 0; hold < holds.size(); ++hold)
            if (const double away = distance(mesh.places[i], holds[hold].line); away < nearest) {
                nearest = away;
                holder[i] = int(hold);
            }
    }
    std::vector<std::vector<double>> warmth(holds.size(), std::vector<double>(count, 0));
    for (size_t hold = 0; hold < holds.size(); ++hold) {
        auto& values = warmth[hold];
        for (size_t i = 0; i < count; ++i)
            values[i] = holder[i] == int(hold) ? 1 : 0;
        // Each free place takes the mean of its neighbours again and again, while held ones stay
        // at 1 or 0. Values are replaced in place, so one sweep already carries warmth over
        // several places. Parts without a hold remain at 0.
        for (int sweep = 0; sweep < SWEEPS; ++sweep)
            for (size_t i = 0; i < count; ++i) {
                if (holder[i] >= 0)
                    continue;
                double sum = 0;
                for (const size_t next : neighbours[i])
                    sum += values[next];
                values[i] = sum / double(neighbours[i].size());
            }
        for (int pass = 0; pass < SOFTENING; ++pass) {
            // Here a copy is needed, so that the result does not depend on the order of places.
            // Held places give way too: a 1 among neighbours with a mean of 0.5 becomes 0.75.
            const auto before = values;
            for (size_t i = 0; i < count; ++i) {
                if (holder[i] >= 0 && holds[size_t(holder[i])].bone == 0)
                    continue; // What stands still does so all over.
                double sum = 0;
                for (const size_t next : neighbours[i])
                    sum += before[next];
                values[i] = (before[i] + sum / double(neighbours[i].size())) / 2;
            }
        }
    }

    std::vector<std::map<size_t, double>> result(count);
    for (size_t i = 0; i < count; ++i) {
        std::vector<std::pair<double, size_t>> pulls;
        for (size_t hold = 0; hold < holds.size(); ++hold)
            if (warmth[hold][i] > 0.01)
                pulls.emplace_back(warmth[hold][i], holds[hold].bone);
        if (pulls.empty()) // A part of its own that nobody holds, like a spark beside the figure.
            pulls.emplace_back(1, std::ranges::min_element(holds, {}, [&](const Hold& hold) {
                return distance(mesh.places[i], hold.line);
            })->bone);
        std::ranges::sort(pulls, std::greater{});
        // The strongest are in front after the sort. What is cut off is made up for by the
        // division: pulls of 0.6 and 0.2 become 0.75 and 0.25.
        pulls.resize(std::min(pulls.size(), MOST_BONES));
        double sum = 0;
        for (const auto& pull : pulls)
            sum += pull.first;
        // Added, not assigned, because several holds may belong to the same bone.
        for (const auto& [pull, bone] : pulls)
            result[i][bone] += pull / sum;
    }
    return result;
}

} // namespace sandbox::content
