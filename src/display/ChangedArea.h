#pragma once

#include "display/Pass.h"

#include <array>
#include <vector>

namespace display {

/// Where a picture has changed: a few rectangles, in the coordinates of the target.
class ChangedArea {
public:
    const std::vector<Rectangle>& rectangles() const { return _rectangles; }
    bool isEmpty() const { return _rectangles.empty(); }

    /// What lies close together becomes one rectangle. False when nothing is new.
    bool add(const Rectangle& rectangle);
    void add(const ChangedArea& other);
    void setTo(const Rectangle& rectangle) { _rectangles.assign(1, rectangle); }
    void clear() { _rectangles.clear(); }
    double size() const;

private:
    std::vector<Rectangle> _rectangles;
};

/// Finds out what of a window has to be drawn: its buffer still shows one of the last frames.
class StaleArea {
public:
    /// For a picture that is now to be shown; empty when the window shows it already. Null: the former one can't be
    /// compared. Textures that changed after it was drawn have a higher count than `formerPictures`.
    const ChangedArea& find(const Pass* former, uint64_t formerPictures, const Pass& present);

private:
    /// Neighbouring quads of one texture.
    struct Run {
        const Pass::Command* command;
        const TextureStorage* texture;
        size_t begin;
        size_t end;
    };
    void compare();
    static void collectRuns(const Pass& pass, std::vector<Run>& runs);
    bool isAlike(const Run& former, const Run& present) const;
    void compareRuns(const Run& former, const Run& present);
    void add(const Pass& pass, const Run& run, size_t begin, size_t end);

    std::array<ChangedArea, 3> _changes; ///< Of the last frames, the latest first.
    ChangedArea _latest;                 ///< Since the last picture.
    bool _isMostNew = false;             ///< Nobody looks any further.
    ChangedArea _stale;

    // While two pictures are compared.
    const Pass* _former = nullptr;
    const Pass* _present = nullptr;
    uint64_t _formerPictures = 0;
    std::vector<Run> _formerRuns;
    std::vector<Run> _presentRuns;
};

} // namespace display
