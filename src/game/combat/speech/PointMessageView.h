#pragma once

#include "display/FrameClock.h"
#include "toolkit/component/groups/SimpleGroup.h"

namespace game::combat {

/// Something that is said, written or felt at a point of the duel. It fades in, stays for its time and fades out.
class PointMessageView : public toolkit::SimpleGroup {
public:
    static constexpr std::string_view CLOSE = "close"; ///< It is gone.
    static constexpr double FADE_SECONDS = 0.25;
    /// So long it stays until somebody closes it.
    static constexpr double WITHOUT_END = 0;

    bool isTimeless() const { return _seconds == WITHOUT_END; }
    virtual void open();
    void close();

protected:
    /// How long it is before it begins to go.
    explicit PointMessageView(double seconds) : _seconds(seconds) {}
    double seconds() const { return _seconds; }

private:
    double _seconds;
    bool _isClosed = false;
};

} // namespace game::combat
