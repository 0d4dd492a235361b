#pragma once

#include "display/Filter.h"
#include "toolkit/component/SmartImage.h"
#include "toolkit/display/SmartDisplayObjectContainer.h"

namespace game::screens {

/// The symbols on the wheels of fortune, in the order in which they pass. All wheels share one.
struct SymbolStrip {
    std::vector<int> itemIds;
    std::vector<toolkit::TexturePtr> textures;

    /// All symbols that the dictionary knows, in its order.
    static std::shared_ptr<const SymbolStrip> create();
    int size() const { return int(itemIds.size()); }
    /// -1 when there is none.
    int find(int itemId) const;
};

/// A drum of four sides that turns about its height: symbols come in at the right and leave at the left. Two pictures
/// are enough for it, the one that leaves and the one that comes.
class Wheel : public toolkit::SmartDisplayObjectContainer {
public:
    /// It does something else now; with its State.
    static constexpr std::string_view CHANGE = "change";
    enum class State { IDLE, ACCELERATE, SPIN, STOPPING };

    State currentState() const { return _state; }
    /// Rests on this symbol.
    void idleTo(int itemId);
    void startSpin();
    /// From full speed: three more symbols pass, then comes this one.
    void endTo(int itemId);

protected:
    explicit Wheel(std::shared_ptr<const SymbolStrip> strip) : _strip(std::move(strip)) {}
    void createChildren() override;

private:
    void advanceTime(double seconds);
    void turnTo(double angle);
    void tremble(double seconds);
    void bringNextSymbol();
    void drawDrum();
    void finishStop();
    void change(State state);

    std::shared_ptr<const SymbolStrip> _strip;
    int _stripIndex = 0; ///< Of the symbol that came last.
    std::shared_ptr<toolkit::SmartImage> _currentImage;
    std::shared_ptr<toolkit::SmartImage> _incomingImage;
    std::shared_ptr<display::BlurFilter> _blur;

    State _state = State::IDLE;
    double _speed = 0; ///< 1 is the full one.
    double _angle = 0; ///< In radians; a quarter turn is one symbol.
    double _vibration = 0;

    struct {
        int itemId;
        double startAngle;
        double endAngle;
        double seconds;
        double elapsed;
    } _stop{};
};

} // namespace game::screens
