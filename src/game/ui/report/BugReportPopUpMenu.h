#pragma once

#include "game/ui/report/ReportStyle.h"

#include <string>
#include <vector>

namespace game::ui {

/// What a report is about: a field that opens into a list of the support desk's kinds of tickets.
class BugReportPopUpMenu : public display::Container {
public:
    static constexpr std::string_view CHANGE = "change";

    struct TicketType {
        std::string id;
        std::string title;
    };
    /// Nothing is chosen any more.
    void setTicketTypes(std::vector<TicketType> types);
    /// Null until the player has chosen.
    const TicketType* currentTicketType() const { return _chosen < 0 ? nullptr : &_types[size_t(_chosen)]; }

protected:
    BugReportPopUpMenu() = default;
    void initInstance() override;

private:
    void fillList();
    void handleStageTouch(display::TouchEvent& event);
    int rowOf(const display::Touch& touch) const;
    void choose(int row);

    std::vector<TicketType> _types;
    int _chosen = -1;
    std::shared_ptr<display::Container> _field;
    std::shared_ptr<display::VectorTextField> _value;
    std::shared_ptr<display::Container> _list; ///< Lies over the field while it is open.
    std::shared_ptr<display::DisplayObject> _selector;
};

} // namespace game::ui
