/*
 * Works out where the bones of an armature and the vertices of its slots stand at one time. set()
 * starts from the setup numbers, lets the timelines write over them, turns them into a matrix for
 * each bone and then runs the constraints in their order. A bone is thus described twice, by
 * numbers and by a matrix: a constraint changes one of them and marks it in _moves, and
 * letOthersFollow() brings the other into line and moves the bones below. Last, the matrices go
 * into _axes, from which placeVertices() mixes the vertices. Loops go by rising index, so a parent
 * must come before its children.
 */
#include "skeleton/Pose.h"

#include "skeleton/Angle.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace skeleton {

using display::Matrix;
using display::Point;

namespace {

// The degrees in one radian, about 57.3: dividing by it gives radians, multiplying gives degrees.
constexpr double RADIAN = 180 / std::numbers::pi;
constexpr double NEARLY_ZERO = 1e-4; // Of lengths and scales.
constexpr double TINY = 1e-12;       // What can still be divided by.

Point direction(double degrees) {
    return {std::cos(degrees / RADIAN), std::sin(degrees / RADIAN)};
}
// From -180 to 180 degrees; a zero vector gives an angle too and does not fail.
double angle(Point way) {
    return std::atan2(way.y, way.x) * RADIAN;
}
double length(Point way) {
    return std::hypot(way.x, way.y);
}
Point operator-(Point a, Point b) {
    return {a.x - b.x, a.y - b.y};
}
/// To the length 1.
Point cut(Point way) {
    // A zero vector is divided by TINY and stays zero, where its own length would make it NaN.
    const double whole = std::max(length(way), TINY);
    return {way.x / whole, way.y / whole};
}

Point axisX(const Matrix& m) {
    return {m.a, m.b};
}
Point axisY(const Matrix& m) {
    return {m.c, m.d};
}
Point origin(const Matrix& m) {
    return {m.tx, m.ty};
}
Matrix withAxes(Point x, Point y, Point origin = {}) {
    return {x.x, x.y, y.x, y.y, origin.x, origin.y};
}
Matrix withOrigin(const Matrix& m, Point origin) {
    return withAxes(axisX(m), axisY(m), origin);
}
Matrix axesOf(const Matrix& m) {
    return withOrigin(m, {});
}
Matrix rotation(double degrees) {
    const auto [cos, sin] = direction(degrees);
    return {cos, sin, -sin, cos, 0, 0};
}
/// About its own origin.
Matrix turned(const Matrix& m, double degrees) {
    // The rotation stands on the left, so it acts after the scale and shear of m. It would also
    // swing the origin around zero, which is why that is taken out before and put back after.
    return withOrigin(rotation(degrees) * axesOf(m), origin(m));
}
double determinant(const Matrix& m) {
    return m.a * m.d - m.b * m.c;
}
// A determinant of 0 counts as not mirrored.
bool isMirrored(const Matrix& m) {
    return determinant(m) < 0;
}

/// The bone's own axes, as its numbers have them.
Matrix ownAxes(const double* bone) {
    const double scaleX = bone[BoneNumber::SCALE_X], scaleY = bone[BoneNumber::SCALE_Y];
    const auto x = direction(bone[BoneNumber::ROTATION] + bone[BoneNumber::SHEAR_X]);
    // With equal shears both directions are the same, which saves a second sine and cosine.
    const auto y = bone[BoneNumber::SHEAR_X] == bone[BoneNumber::SHEAR_Y]
                       ? x
                       : direction(bone[BoneNumber::ROTATION] + bone[BoneNumber::SHEAR_Y]);
    // The second direction is turned by a further 90 degrees to become the y axis: with rotation
    // and shear 0 and a SCALE_Y of 2 it is (0, 2).
    return {x.x * scaleX, x.y * scaleX, -y.y * scaleY, y.x * scaleY, 0, 0};
}

// Flips the outer x and y parts of both axes but leaves the origin alone. With factors of 1 or -1
// a second call undoes the first, which readNumbers() relies on.
Matrix mirrored(const Matrix& m, const double* bone) {
    const double x = bone[BoneNumber::MIRROR_X], y = bone[BoneNumber::MIRROR_Y];
    return {m.a * x, m.b * y, m.c * x, m.d * y, m.tx, m.ty};
}

/// The angle at a joint, so that the tip of the second part comes this far from the start of the first. The second part
/// may be stretched across the first one.
double bendOf(double length1, double length2, double length2Across, double distance) {
    // By the law of cosines, in its form for ellipses: a u^2 + b u + c = 0 for the cosine u.
    const double a = length2 * length2 - length2Across * length2Across;
    const double b = 2 * length1 * length2;
    const double c = length1 * length1 + length2Across * length2Across - distance * distance;
    // Equal lengths along and across leave a linear equation, and a could not be divided by.
    // Lengths 3 and 4 with distance 5 give c = 0, so u = 0 and 90 degrees. The clamp makes a
    // distance out of reach 0 or 180.
    if (std::abs(a) < NEARLY_ZERO)
        return std::acos(std::clamp(-c / b, -1.0, 1.0)) * RADIAN;
    // A negative value has no real root; with 0 in its place both solutions fall on the turning
    // point of the parabola.
    const double root = std::sqrt(std::max(0.0, b * b - 4 * a * c));
    const auto tipX = [&](double u) { return std::abs(length1 + length2 * u); };
    double near = (-b - root) / (2 * a), far = (-b + root) / (2 * a);
    // Of two possible cosines, the one that brings the tip nearer to the start, measured along the
    // first part, is tried first.
    if (tipX(far) < tipX(near))
        std::swap(near, far);
    for (const double u : {near, far})
        if (std::abs(u) <= 1)
            return std::acos(u) * RADIAN;
    // At 1 and -1 the equation is (length1 + length2)^2 or (length1 - length2)^2 less distance^2.
    // With 3, 2 and distance 6 that misses by 11 and 35, so the answer is 0, stretched.
    const auto miss = [&](double u) { return std::abs((a * u + b) * u + c); };
    return miss(1) < miss(-1) ? 0 : 180; // Out of reach: stretched or folded.
}

} // namespace

// Keeps a reference, so the armature must outlive the pose. Setting the setup at once gives
// _numbers its size and _drawOrder something to point to.
Pose::Pose(const Armature& armature)
    : _armature(armature), _places(armature.bones.size()), _moves(armature.bones.size()),
      _deformations(armature.slots.size()), _axes(armature.bones.size()) {
    set(nullptr, 0);
}

void Pose::set(const State* state, double time) {
    // Copying the whole setup wipes the last moment, since a timeline writes only its own numbers.
    _numbers = _armature.setup;
    _drawOrder = &_armature.setupOrder;
    // Only the mark is taken back; the shifts keep their memory for the next time.
    for (auto& deformation : _deformations)
        deformation.number = -1;
    if (state) {
        for (const auto& timeline : state->timelines)
            timeline.keys.read(time, &_numbers[timeline.firstNumber]);
        // After the other timelines, because deform() asks which attachment the slot shows, and
        // they may just have changed it.
        for (const auto& timeline : state->deforms)
            deform(timeline, time);
        // Before the first key the setup order stays. Otherwise the pointer leads into the state,
        // which must live until the next set().
        if (const auto moment = state->drawOrder.keys.find(time))
            _drawOrder = &state->drawOrder.orders[moment->key];
    }

    // Constraints read the places of their targets, so all bones need one before the first
    // constraint runs.
    for (size_t bone = 0; bone < _places.size(); ++bone)
        updatePlace(bone);
    for (size_t constraint = 0; constraint < _armature.constraints.size(); ++constraint)
        apply(constraint);

    // Only the copy for the vertices is turned over: with isUpward a bone at height 10 gets y =
    // -10 in _axes, while place() still gives 10.
    const float up = _armature.isUpward ? -1 : 1;
    for (size_t bone = 0; bone < _places.size(); ++bone) {
        const auto& m = _places[bone];
        _axes[bone] = {float(m.a), up * float(m.b), float(m.c), up * float(m.d), float(m.tx), up * float(m.ty)};
    }
}

// --- Slots ---

const Attachment* Pose::attachment(size_t slot) const {
    // Numbers are stored as double, this index too; a negative one means that nothing is shown.
    const double number = this->slot(slot)[SlotNumber::ATTACHMENT];
    return number < 0 ? nullptr : &_armature.attachments[size_t(number)];
}

void Pose::deform(const DeformTimeline& timeline, double time) {
    // The shifts fit the pulls of one deformation only, so the timeline rests while the slot shows
    // anything else.
    const auto* shown = attachment(timeline.slot);
    if (!shown || shown->deformation != timeline.deformation)
        return;
    const auto moment = timeline.keys.find(time);
    if (!moment)
        return;
    auto& deformation = _deformations[timeline.slot];
    deformation.number = timeline.deformation;
    // Two numbers for each pull. A key may hold just a run of them, starting at its first; the
    // rest must be 0.
    deformation.shifts.assign(shown->pulls.size() * 2, 0);
    const auto add = [&](const DeformTimeline::Shift& shift, double share) {
        for (size_t i = 0; i < shift.numbers.size(); ++i)
            deformation.shifts[shift.first + i] += shift.numbers[i] * float(share);
    };
    // A share of 0.25 takes three quarters of this key and one quarter of the next. With a share
    // of 0 the next key is not touched, as there need not be one.
    add(timeline.shifts[moment->key], 1 - moment->share);
    if (moment->share != 0)
        add(timeline.shifts[moment->key + 1], moment->share);
}

// Call it only for a slot that shows something, as the attachment is used without asking. The
// points are resized to fit, so a caller can pass the same vector again.
void Pose::placeVertices(size_t slot, std::vector<float>& points) const {
    const auto& shown = *attachment(slot);
    const auto& deformation = _deformations[slot];
    const float* shift = deformation.number >= 0 ? deformation.shifts.data() : nullptr;
    points.resize(shown.pullEnds.size() * 2);
    float* point = points.data();
    const Pull* const pulls = shown.pulls.data();
    const Pull* pull = pulls;
    // Each end closes the run of pulls of one vertex: ends of 2 and 3 give pulls 0 and 1 to the
    // first vertex and pull 2 to the second. Neither pull nor shift is set back between vertices.
    for (const uint32_t end : shown.pullEnds) {
        float x = 0;
        float y = 0;
        for (; pull < pulls + end; ++pull) {
            const auto& axes = _axes[pull->bone];
            float innerX = pull->x, innerY = pull->y;
            if (shift) {
                innerX += *shift++;
                innerY += *shift++;
            }
            // The weight multiplies the bone's origin alone, so the pull's x and y, and the shifts
            // with them, must have it in them already.
            x += axes.ax * innerX + axes.bx * innerY + axes.x * pull->weight;
            y += axes.ay * innerX + axes.by * innerY + axes.y * pull->weight;
        }
        *point++ = x;
        *point++ = y;
    }
}

// --- Bones ---

void Pose::updatePlace(size_t bone) {
    // From numbers to matrix; the parent's place must be up to date. Axes and origin go different
    // ways, through handedOn() and wayTo(), so the origin of the product is replaced. Mirroring
    // comes last.
    const double* own = numbers(bone);
    Matrix place = handedOn(bone, basis(bone), own[BoneNumber::ROTATION]) * ownAxes(own);
    const Point start = wayTo(bone).apply({own[BoneNumber::X], own[BoneNumber::Y]});
    place.tx = start.x;
    place.ty = start.y;
    _places[bone] = mirrored(place, own);
}

/// Sets the numbers so that they lead to where the bone was put.
void Pose::readNumbers(size_t bone) {
    double* own = numbers(bone);
    const Matrix place = mirrored(_places[bone], own);
    const Matrix outer = basis(bone);
    // The rotation has to be known first, because handedOn() depends on it. With SHEAR_X set to 0
    // below, the direction of the x axis is the rotation alone.
    const double rotation = angle(outer.inverted().apply(axisX(place)));
    const Matrix axes = handedOn(bone, outer, rotation).inverted() * axesOf(place);
    // A mirrored bone is told by a negative SCALE_Y; the y axis is turned round by the same sign
    // before its angle is read.
    const double side = isMirrored(axes) ? -1 : 1;
    const Point start = wayTo(bone).inverted().apply(origin(place));
    own[BoneNumber::X] = start.x;
    own[BoneNumber::Y] = start.y;
    own[BoneNumber::ROTATION] = rotation;
    own[BoneNumber::SHEAR_X] = 0;
    // Without shear the y axis stands 90 degrees past the x axis: at rotation 30 a y axis at 130
    // means a shear of 10.
    own[BoneNumber::SHEAR_Y] = wrapped(angle({axes.c * side, axes.d * side}) - 90 - rotation);
    own[BoneNumber::SCALE_X] = length(axisX(axes));
    own[BoneNumber::SCALE_Y] = length(axisY(axes)) * side;
}

const Matrix& Pose::parentPlace(size_t bone) const {
    // Static, because a reference to it is returned for bones without a parent.
    static const Matrix none;
    const int parent = _armature.bones[bone].parent;
    return parent < 0 ? none : _places[size_t(parent)];
}

/// Through which the bone's origin goes.
Matrix Pose::wayTo(size_t bone) const {
    const Matrix& parent = parentPlace(bone);
    switch (_armature.bones[bone].way) {
    case Bone::Way::THROUGH_PARENT:
        return parent;
    case Bone::Way::UNSCALED:
        // Directions without lengths: an offset of 10 stays 10 below a parent scaled by 2.
        return withAxes(cut(axisX(parent)), cut(axisY(parent)), origin(parent));
    case Bone::Way::OWN:
        break;
    }
    return {};
}

/// The axes in which the bone's own angle is told.
Matrix Pose::basis(size_t bone) const {
    const Matrix parent = axesOf(parentPlace(bone));
    const Point x = axisX(parent);
    switch (inheritance(bone)) {
    case Inheritance::ALL:
    case Inheritance::DIRECTION:
    case Inheritance::UNMIRRORED_DIRECTION:
        return parent;
    case Inheritance::SCALE:
        // Turning back by the parent's angle first takes its rotation out and leaves its scale: a
        // parent that is only turned, by 30 degrees, gives no change at all.
        return parent * rotation(-angle(x));
    case Inheritance::UNMIRRORED_SCALE: {
        // Puts the y axis at a right angle to x and keeps the area, so a mirrored parent loses its
        // mirroring. Axes (2, 0) and (0, -3) have the determinant -6, a stretch of 6 / 4 = 1.5 and
        // the new y axis (0, 3).
        const double stretch = std::abs(determinant(parent)) / std::max(x.x * x.x + x.y * x.y, TINY);
        return withAxes(x, {-x.y * stretch, x.x * stretch}) * rotation(-angle(x));
    }
    case Inheritance::ROTATION:
    case Inheritance::UNMIRRORED_ROTATION:
        // Of the parent only its angle and whether it is mirrored remain; both axes have the
        // length 1.
        return rotation(angle(x)) * Matrix::scaling(1, isMirrored(parent) ? -1 : 1);
    case Inheritance::NOTHING:
        break;
    }
    return {};
}

/// What becomes of the axes of a bone that is turned like this.
Matrix Pose::handedOn(size_t bone, const Matrix& basis, double degrees) const {
    const auto kind = inheritance(bone);
    const bool isUnmirrored = kind == Inheritance::UNMIRRORED_DIRECTION || kind == Inheritance::UNMIRRORED_ROTATION;
    // The other kinds take the basis as it is, whatever the bone's angle.
    if (!isUnmirrored && kind != Inheritance::DIRECTION && kind != Inheritance::ROTATION)
        return basis;
    const Point x = cut(basis.apply(direction(degrees)));
    const double side = isMirrored(basis) && !isUnmirrored ? -1 : 1;
    // The bone's direction goes through the basis, but length and slant are dropped. ownAxes()
    // will turn by the same degrees again, so they are taken off here; otherwise the bone would
    // turn twice.
    return withAxes(x, {-x.y * side, x.x * side}) * rotation(-degrees);
}

// --- Constraints ---

void Pose::apply(size_t index) {
    const auto& constraint = _armature.constraints[index];
    const double* values = &_numbers[_armature.numberOfConstraint(index)];
    switch (constraint.kind) {
    case Constraint::Kind::REACH:
        // Nothing is marked in this case, so there is nothing to follow either.
        if (values[ReachNumber::MIX] == 0)
            return;
        if (constraint.bones.size() == 1)
            reachWithOne(constraint, values);
        else
            reachWithTwo(constraint, values);
        break;
    case Constraint::Kind::TURN:
        turn(constraint, values);
        break;
    case Constraint::Kind::COPY:
        for (const size_t bone : constraint.bones)
            if (constraint.isLocal)
                copyNumbers(bone, constraint, values);
            else
                copyPlace(bone, constraint, values);
    }
    // After each constraint, not after all, so that the next one finds numbers and places that
    // agree.
    letOthersFollow();
}

/// After a constraint: what lies below the bones that it moved goes with them.
void Pose::letOthersFollow() {
    // One pass is enough, as the parent's mark is settled before its children are looked at. A
    // bone marked BY_PLACE keeps its place even below a moved parent, and its numbers are read
    // anew against that parent.
    for (size_t bone = 0; bone < _moves.size(); ++bone) {
        const int parent = _armature.bones[bone].parent;
        if (_moves[bone] == Move::BY_PLACE) {
            readNumbers(bone);
        } else if (_moves[bone] == Move::BY_NUMBERS || (parent >= 0 && _moves[size_t(parent)] != Move::NONE)) {
            // Marking the child as well carries the move on to its own children.
            _moves[bone] = Move::BY_NUMBERS;
            updatePlace(bone);
        }
    }
    std::fill(_moves.begin(), _moves.end(), Move::NONE);
}

void Pose::reachWithOne(const Constraint& constraint, const double* values) {
    const size_t bone = constraint.bones[0];
    const double mix = values[ReachNumber::MIX];
    double* own = numbers(bone);
    // In the axes in which ROTATION is told, so the angle can be compared with that number
    // directly.
    const Point target = basis(bone).inverted().apply(origin(_places[constraint.target]) - origin(_places[bone]));
    // The x axis lies at ROTATION plus SHEAR_X, and a negative scale makes it point backwards.
    const double wanted = angle(target) - own[BoneNumber::SHEAR_X] + (own[BoneNumber::SCALE_X] < 0 ? 180 : 0);
    own[BoneNumber::ROTATION] += wrapped(wanted - own[BoneNumber::ROTATION]) * mix;

    const double full = _armature.bones[bone].length * own[BoneNumber::SCALE_X];
    const double distance = length(target);
    // A negative SCALE_X makes the full length negative and so rules out a change of length.
    if (full > NEARLY_ZERO && ((values[ReachNumber::COMPRESS] != 0 && distance < full) ||
                                  (values[ReachNumber::STRETCH] != 0 && distance > full))) {
        // At a full length of 100, a distance of 150 and a mix of 0.5 the bone grows by 1.25.
        const double growth = 1 + (distance / full - 1) * mix;
        own[BoneNumber::SCALE_X] *= growth;
        if (constraint.isUniform)
            own[BoneNumber::SCALE_Y] *= growth;
    }
    _moves[bone] = Move::BY_NUMBERS;
}

void Pose::reachWithTwo(const Constraint& constraint, const double* values) {
    const auto [upper, lower] = std::pair(constraint.bones[0], constraint.bones[1]);
    const double mix = values[ReachNumber::MIX];
    double* first = numbers(upper);
    double* second = numbers(lower);
    const double scaleX = std::abs(first[BoneNumber::SCALE_X]);
    const double scaleY = std::abs(first[BoneNumber::SCALE_Y]);
    const double secondLength = _armature.bones[lower].length * std::abs(second[BoneNumber::SCALE_X]);
    // length1 takes scaleX for the whole way to the joint. With unequal scales, which stretching
    // also brings about, that holds only for a joint on the x axis.
    if (std::abs(scaleX - scaleY) > NEARLY_ZERO || values[ReachNumber::STRETCH] != 0)
        second[BoneNumber::Y] = 0;
    const Point joint{second[BoneNumber::X], second[BoneNumber::Y]};
    const double length1 = length(joint) * scaleX;
    const double length2 = secondLength * scaleX;
    // With no length in one part there is nothing to bend, and bendOf() would divide by 0; the
    // upper bone alone turns to the target.
    if (length1 < NEARLY_ZERO || length2 < NEARLY_ZERO) {
        reachWithOne(constraint, values);
        return;
    }

    const Point target = basis(upper).inverted().apply(origin(_places[constraint.target]) - origin(_places[upper]));
    double distance = length(target);
    const double softness = values[ReachNumber::SOFTNESS] * scaleX;
    // Slows the approach to full length. Lengths of 100 together, softness 10 and distance 100
    // give an excess of 10 and a distance of 97.5; at an excess of 20 both forms meet at 100.
    if (const double excess = distance - (length1 + length2 - softness); softness > 0 && excess > 0)
        distance = excess < 2 * softness ? distance - excess * excess / (4 * softness) : length1 + length2;

    // bendOf() gives 0 to 180, so the sign of BEND chooses the side to which the joint goes.
    const double bend = bendOf(length1, length2, secondLength * scaleY, distance) * values[ReachNumber::BEND];
    const Point tip = direction(bend);
    // The angle between the first part and the line to the tip; taking it off makes the tip, not
    // the joint, point at the target.
    const double reached = angle({length1 + length2 * tip.x, secondLength * scaleY * tip.y});
    const double side = first[BoneNumber::SCALE_X] * first[BoneNumber::SCALE_Y] < 0 ? -1 : 1;
    const double toJoint = angle(joint) * side;
    const double wanted1 = angle(target) - reached - toJoint + (first[BoneNumber::SCALE_X] < 0 ? 180 : 0);
    const double wanted2 =
        (bend + toJoint - second[BoneNumber::SHEAR_X]) * side + (second[BoneNumber::SCALE_X] < 0 ? 180 : 0);
    first[BoneNumber::ROTATION] += wrapped(wanted1 - first[BoneNumber::ROTATION]) * mix;
    second[BoneNumber::ROTATION] += wrapped(wanted2 - second[BoneNumber::ROTATION]) * mix;
    // The angles above were found for axes at right angles, so a shear would spoil them.
    first[BoneNumber::SHEAR_X] = first[BoneNumber::SHEAR_Y] = 0;
    if (values[ReachNumber::STRETCH] != 0 && length(target) > length1 + length2)
        first[BoneNumber::SCALE_X] *= 1 + (length(target) / (length1 + length2) - 1) * mix;
    // The lower bone hangs on this one, so letOthersFollow() places it from its new numbers.
    _moves[upper] = Move::BY_NUMBERS;
}

void Pose::copyNumbers(size_t bone, const Constraint& constraint, const double* mix) {
    double* own = numbers(bone);
    const double* target = numbers(constraint.target);
    const auto wantedOf = [&](size_t number) { return target[number] + constraint.offsets[number]; };
    // From 10 towards 30 with a share of 0.5: relative adds half of the 30 and gives 25, otherwise
    // half of the gap and gives 20.
    const auto move = [&](size_t number, double share) {
        own[number] += (constraint.isRelative ? wantedOf(number) : wantedOf(number) - own[number]) * share;
    };
    const auto turnBy = [&](size_t number, double share) {
        own[number] += (constraint.isRelative ? wantedOf(number) : wrapped(wantedOf(number) - own[number])) * share;
    };
    const auto grow = [&](size_t number, double share) {
        // Relative scales multiply, with 1 as no change: a wanted 1.5 at a share of 0.5 gives a
        // factor of 1.25.
        if (constraint.isRelative)
            own[number] *= 1 + (wantedOf(number) - 1) * share;
        else
            move(number, share);
    };
    turnBy(BoneNumber::ROTATION, mix[CopyNumber::ROTATION]);
    move(BoneNumber::X, mix[CopyNumber::X]);
    move(BoneNumber::Y, mix[CopyNumber::Y]);
    grow(BoneNumber::SCALE_X, mix[CopyNumber::SCALE_X]);
    grow(BoneNumber::SCALE_Y, mix[CopyNumber::SCALE_Y]);
    turnBy(BoneNumber::SHEAR_Y, mix[CopyNumber::SHEAR_Y]);
    _moves[bone] = Move::BY_NUMBERS;
}

void Pose::copyPlace(size_t bone, const Constraint& constraint, const double* mix) {
    const Matrix& target = _places[constraint.target];
    const auto& offsets = constraint.offsets;
    const bool isRelative = constraint.isRelative;
    // In a mirrored target angles run the other way, so the offsets of angles change their sign.
    const double side = isMirrored(target) ? -1 : 1;
    Matrix place = _places[bone];

    const double rotation = angle(axisX(target)) + offsets[BoneNumber::ROTATION] * side;
    place = turned(place, wrapped(isRelative ? rotation : rotation - angle(axisX(place))) * mix[CopyNumber::ROTATION]);

    // The offset is told in the target's axes and so turns and grows with it.
    const Point start = target.apply({offsets[BoneNumber::X], offsets[BoneNumber::Y]});
    place.tx += (isRelative ? start.x : start.x - place.tx) * mix[CopyNumber::X];
    place.ty += (isRelative ? start.y : start.y - place.ty) * mix[CopyNumber::Y];

    // Gives a factor, not a scale: from 2 towards 3 at a share of 0.5 it is 1.25, which leads to
    // 2.5. A bone with hardly any length keeps it, as no factor could bring it back.
    const auto growth = [&](double own, double wanted, double offset, double share) {
        return isRelative          ? 1 + (wanted - 1 + offset) * share
               : own > NEARLY_ZERO ? 1 + (wanted - own + offset) / own * share
                                   : 1;
    };
    const double growthX =
        growth(length(axisX(place)), length(axisX(target)), offsets[BoneNumber::SCALE_X], mix[CopyNumber::SCALE_X]);
    const double growthY =
        growth(length(axisY(place)), length(axisY(target)), offsets[BoneNumber::SCALE_Y], mix[CopyNumber::SCALE_Y]);
    place = place * Matrix::scaling(growthX, growthY);

    const double between = angle(axisY(target)) - angle(axisX(target)) + offsets[BoneNumber::SHEAR_Y] * side;
    // Relative adds only what the target's axes differ from a right angle: 100 degrees between
    // them add 10.
    const double own = isRelative ? 90 : angle(axisY(place)) - angle(axisX(place));
    // Only the y axis of the turned matrix is used; the x axis stays where the rotation has put
    // it.
    const Point y = axisY(turned(place, wrapped(between - own) * mix[CopyNumber::SHEAR_Y]));
    _places[bone] = withAxes(axisX(place), y, origin(place));
    _moves[bone] = Move::BY_PLACE;
}

/// The lower bone and, with a chain, its parent.
void Pose::turn(const Constraint& constraint, const double* values) {
    // Works on places, not numbers, and expects its values laid out as in ReachNumber.
    const double mix = values[ReachNumber::MIX];
    const size_t lower = constraint.bones.back();
    const Point target = origin(_places[constraint.target]);
    if (constraint.bones.size() > 1) {
        const size_t upper = constraint.bones[0];
        const Point start = origin(_places[upper]);
        const Point toJoint = origin(_places[lower]) - start;
        const Point toTarget = target - start;
        const double length1 = length(toJoint);
        const double length2 = _armature.bones[lower].length * length(axisX(_places[lower]));
        const double distance = length(toTarget);
        double wanted = angle(toTarget);
        // Too near to be reached. With lengths 30 and 50 the upper bone must point away, so that
        // the lower one comes back over the start.
        if (distance < std::abs(length1 - length2)) {
            wanted += length1 < length2 ? 180 : 0;
        } else if (distance < length1 + length2) {
            const double bend = values[ReachNumber::BEND] * (isMirrored(parentPlace(upper)) ? -1 : 1);
            // The law of cosines for the corner at the start: lengths 3 and 4 at distance 5 give
            // 0.6, about 53 degrees off the line to the target.
            const double cosine =
                (length1 * length1 + distance * distance - length2 * length2) / (2 * length1 * distance);
            wanted -= bend * std::acos(std::clamp(cosine, -1.0, 1.0)) * RADIAN;
        }
        const double degrees = wrapped(wanted - angle(toJoint)) * mix;
        _places[upper] = turned(_places[upper], degrees);
        const Point joint = rotation(degrees).apply(toJoint);
        // The lower bone swings along as if fixed to the upper one. Its origin must be at the new
        // joint before the last step measures the way to the target from there.
        _places[lower] = withOrigin(turned(_places[lower], degrees), {start.x + joint.x, start.y + joint.y});
        _moves[upper] = Move::BY_PLACE;
    }
    auto& place = _places[lower];
    place = turned(place, wrapped(angle(target - origin(place)) - angle(axisX(place))) * mix);
    _moves[lower] = Move::BY_PLACE;
}

} // namespace skeleton
