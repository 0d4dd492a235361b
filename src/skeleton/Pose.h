#pragma once

#include "skeleton/Armature.h"

namespace skeleton {

/// Where everything of an armature stands at one moment. It takes its memory once.
class Pose {
public:
    explicit Pose(const Armature& armature);

    /// As the state has it at this time (seconds); nothing is left of what was before. Null: the setup.
    void set(const State* state, double time);

    /// From the bone's coordinates to the armature's, where Y may point up.
    const display::Matrix& place(size_t bone) const { return _places[bone]; }
    /// The numbers of a slot, named in SlotNumber.
    const double* slot(size_t slot) const { return &_numbers[_armature.numberOfSlot(slot)]; }
    /// Null: the slot shows nothing.
    const Attachment* attachment(size_t slot) const;
    /// Slots from back to front.
    const std::vector<uint16_t>& drawOrder() const { return *_drawOrder; }
    /// Where the vertices of what the slot shows lie on the screen, x and y in turn.
    void placeVertices(size_t slot, std::vector<float>& points) const;

private:
    enum class Move : uint8_t { NONE, BY_NUMBERS, BY_PLACE };
    /// What is at work in a slot.
    struct Deformation {
        int number = -1;
        std::vector<float> shifts; ///< Of the pulls.
    };
    /// A place as the screen has it.
    struct Axes {
        float ax, ay, bx, by, x, y;
    };

    double* numbers(size_t bone) { return &_numbers[_armature.numberOfBone(bone)]; }
    void deform(const DeformTimeline& timeline, double time);

    void updatePlace(size_t bone);
    void readNumbers(size_t bone);
    Inheritance inheritance(size_t bone) const {
        return Inheritance(int(_numbers[_armature.numberOfBone(bone) + BoneNumber::INHERITANCE]));
    }
    const display::Matrix& parentPlace(size_t bone) const;
    display::Matrix wayTo(size_t bone) const;
    display::Matrix basis(size_t bone) const;
    display::Matrix handedOn(size_t bone, const display::Matrix& basis, double degrees) const;

    void apply(size_t constraint);
    void reachWithOne(const Constraint& constraint, const double* values);
    void reachWithTwo(const Constraint& constraint, const double* values);
    void copyNumbers(size_t bone, const Constraint& constraint, const double* mix);
    void copyPlace(size_t bone, const Constraint& constraint, const double* mix);
    void turn(const Constraint& constraint, const double* values);
    void letOthersFollow();

    const Armature& _armature;
    std::vector<double> _numbers;
    std::vector<display::Matrix> _places;   ///< Of the bones.
    std::vector<Move> _moves;               ///< What the constraint at work did to them.
    std::vector<Deformation> _deformations; ///< Of the slots.
    const std::vector<uint16_t>* _drawOrder;
    std::vector<Axes> _axes;
};

} // namespace skeleton
