#include "display/ChangedArea.h"

#include <cstring>
#include <limits>

namespace display {

namespace {

// More are not worth the calls that each of them costs.
constexpr size_t MOST_RECTANGLES = 4;

constexpr size_t MANY_CORNERS = 128;

// From here on all of it is drawn.
constexpr double MOST_OF_A_PICTURE = 0.7;

double sizeOf(const Rectangle& r) {
    return r.width * r.height;
}

/// How much more is drawn when two rectangles become one.
double waste(const Rectangle& a, const Rectangle& b) {
    return sizeOf(a.united(b)) - sizeOf(a) - sizeOf(b);
}

bool isWithin(const Rectangle& r, const Rectangle& outer) {
    return r.x >= outer.x && r.y >= outer.y && r.right() <= outer.right() && r.bottom() <= outer.bottom();
}

bool isSame(const Pass::Corner& a, const Pass::Corner& b) {
    // The slot is no part of the picture.
    return a.x == b.x && a.y == b.y && a.u == b.u && a.v == b.v && a.color == b.color &&
           ((a.extra ^ b.extra) & 0xFFFFFF) == 0;
}

bool isSameQuad(const Pass::Corner* a, const Pass::Corner* b) {
    return isSame(a[0], b[0]) && isSame(a[1], b[1]) && isSame(a[2], b[2]) && isSame(a[3], b[3]);
}

} // namespace

bool ChangedArea::add(const Rectangle& rectangle) {
    // What moves lies close together: most of it is in the rectangle that grew last.
    if (rectangle.isEmpty() || (!_rectangles.empty() && isWithin(rectangle, _rectangles.back())))
        return false;
    Rectangle added = rectangle;
    // What has grown may reach the next one.
    for (size_t i = 0; i < _rectangles.size();) {
        const bool isClose = waste(_rectangles[i], added) <= 0;
        if (!isClose) {
            ++i;
            continue;
        }
        added = added.united(_rectangles[i]);
        _rectangles.erase(_rectangles.begin() + long(i));
        i = 0;
    }
    _rectangles.push_back(added);
    if (_rectangles.size() <= MOST_RECTANGLES)
        return true;
    size_t first = 0, second = 1;
    for (size_t i = 0; i < _rectangles.size(); ++i)
        for (size_t k = i + 1; k < _rectangles.size(); ++k)
            if (waste(_rectangles[i], _rectangles[k]) < waste(_rectangles[first], _rectangles[second]))
                first = i, second = k;
    _rectangles[first] = _rectangles[first].united(_rectangles[second]);
    _rectangles.erase(_rectangles.begin() + long(second));
    return true;
}

void ChangedArea::add(const ChangedArea& other) {
    for (const auto& rectangle : other._rectangles)
        add(rectangle);
}

double ChangedArea::size() const {
    double size = 0;
    for (const auto& rectangle : _rectangles)
        size += sizeOf(rectangle);
    return size;
}

const ChangedArea& StaleArea::find(const Pass* former, uint64_t formerPictures, const Pass& present) {
    const int age = present.target.bufferAge;
    _former = former;
    _present = &present;
    _formerPictures = formerPictures;
    _latest.clear();
    _isMostNew = !former || age < 1;
    if (!_isMostNew)
        compare();
    if (_isMostNew)
        _latest.setTo(present.target.area);
    if (_latest.isEmpty())
        return _latest;
    std::rotate(_changes.begin(), _changes.end() - 1, _changes.end());
    std::swap(_changes[0], _latest);

    _stale = _changes[0];
    for (size_t i = 1; i < size_t(age) && i < _changes.size(); ++i)
        _stale.add(_changes[i]);
    if (size_t(age) > _changes.size() || _stale.size() > MOST_OF_A_PICTURE * sizeOf(present.target.area))
        _stale.setTo(present.target.area);
    return _stale;
}

void StaleArea::compare() {
    const Pass &former = *_former, &present = *_present;
    collectRuns(former, _formerRuns);
    collectRuns(present, _presentRuns);

    // What came or went lies between what is alike at both ends.
    size_t front = 0;
    const size_t most = std::min(_formerRuns.size(), _presentRuns.size());
    while (front < most && isAlike(_formerRuns[front], _presentRuns[front])) {
        compareRuns(_formerRuns[front], _presentRuns[front]);
        ++front;
    }
    size_t formerEnd = _formerRuns.size(), presentEnd = _presentRuns.size();
    while (formerEnd > front && presentEnd > front && isAlike(_formerRuns[formerEnd - 1], _presentRuns[presentEnd - 1]))
        compareRuns(_formerRuns[--formerEnd], _presentRuns[--presentEnd]);
    for (size_t i = front; i < formerEnd; ++i)
        add(former, _formerRuns[i], _formerRuns[i].begin, _formerRuns[i].end);
    for (size_t i = front; i < presentEnd; ++i)
        add(present, _presentRuns[i], _presentRuns[i].begin, _presentRuns[i].end);
}

void StaleArea::collectRuns(const Pass& pass, std::vector<Run>& runs) {
    runs.clear();
    for (size_t i = 0; i < pass.commands.size(); ++i) {
        const auto& command = pass.commands[i];
        const size_t end = pass.endOf(i);
        for (size_t begin = command.firstCorner; begin < end;) {
            const uint32_t slot = pass.corners[begin].extra >> 24;
            size_t next = command.textureCount == 1 ? end : begin + 4;
            while (next < end && pass.corners[next].extra >> 24 == slot)
                next += 4;
            runs.push_back({&command, command.textures[slot], begin, next});
            begin = next;
        }
    }
}

/// Drawn in the same way, whatever lies where.
bool StaleArea::isAlike(const Run& former, const Run& present) const {
    const auto& a = *former.command;
    const auto& b = *present.command;
    const auto clip = [](const Pass& pass, const Pass::Command& command) {
        return command.clip < 0 ? pass.target.area : pass.clips[size_t(command.clip)].area;
    };
    return former.texture == present.texture && a.blendMode == b.blendMode && a.stencilUse == b.stencilUse &&
           a.stencilLevel == b.stencilLevel && clip(*_former, a) == clip(*_present, b) &&
           _former->projections[size_t(a.projection)] == _present->projections[size_t(b.projection)] &&
           (a.effect < 0) == (b.effect < 0) &&
           (a.effect < 0 || _former->effects[size_t(a.effect)] == _present->effects[size_t(b.effect)]);
}

void StaleArea::compareRuns(const Run& former, const Run& present) {
    const auto& effects = _present->effects;
    const auto isNew = [this](const TextureStorage* texture) {
        return texture && texture->lastChange() > _formerPictures;
    };
    bool isNewPicture = isNew(present.texture);
    if (present.command->effect >= 0)
        for (const auto* texture : effects[size_t(present.command->effect)].textures)
            isNewPicture |= isNew(texture);
    const auto isSame = [&](size_t formerCorner, size_t presentCorner) {
        return !isNewPicture && isSameQuad(&_former->corners[formerCorner], &_present->corners[presentCorner]);
    };

    size_t a = former.begin, b = present.begin, formerEnd = former.end, presentEnd = present.end;
    if (formerEnd - a == presentEnd - b) {
        while (a < formerEnd && !_isMostNew) {
            // Most of a picture is the same, and many corners at once are quickly compared.
            const size_t count = std::min(MANY_CORNERS, formerEnd - a);
            const bool areAllSame = !isNewPicture && std::memcmp(&_former->corners[a], &_present->corners[b],
                                                         count * sizeof(Pass::Corner)) == 0;
            for (const size_t end = a + count; a < end; a += 4, b += 4)
                if (!areAllSame && !isSame(a, b)) {
                    add(*_former, former, a, a + 4);
                    add(*_present, present, b, b + 4);
                }
        }
        return;
    }
    while (a < formerEnd && b < presentEnd && isSame(a, b))
        a += 4, b += 4;
    while (a < formerEnd && b < presentEnd && isSame(formerEnd - 4, presentEnd - 4))
        formerEnd -= 4, presentEnd -= 4;
    add(*_former, former, a, formerEnd);
    add(*_present, present, b, presentEnd);
}

void StaleArea::add(const Pass& pass, const Run& run, size_t begin, size_t end) {
    const auto& command = *run.command;
    const auto& target = pass.target;
    const Rectangle seen = command.clip < 0 ? target.area : pass.clips[size_t(command.clip)].area;
    // Pixels at the rim count too.
    const double rim = target.area.width / target.viewPort.width;
    for (size_t quad = begin; quad < end && !_isMostNew; quad += 4) {
        constexpr double FAR = std::numeric_limits<double>::max();
        Point least{FAR, FAR}, most{-FAR, -FAR};
        bool isBeforeTheEye = true;
        for (size_t i = quad; i < quad + 4; ++i) {
            Point3D place{pass.corners[i].x, pass.corners[i].y, 0};
            if (command.projection > 0) {
                const auto& projection = pass.projections[size_t(command.projection)];
                isBeforeTheEye &= projection.m[3] * place.x + projection.m[7] * place.y + projection.m[15] > 0;
                place = projection.apply(place);
            }
            least = {std::min(least.x, place.x), std::min(least.y, place.y)};
            most = {std::max(most.x, place.x), std::max(most.y, place.y)};
        }
        const Rectangle area{least.x - rim, least.y - rim, most.x - least.x + 2 * rim, most.y - least.y + 2 * rim};
        if (_latest.add(isBeforeTheEye ? area.intersection(seen) : seen))
            _isMostNew = _latest.size() > MOST_OF_A_PICTURE * sizeOf(target.area);
    }
}

} // namespace display
