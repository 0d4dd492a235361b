#pragma once

#include "game/ui/report/ReportStyle.h"

namespace game::ui {

/// Sends the report. Pale until it may.
class SubmitButton : public display::Container {
public:
    static constexpr std::string_view TRIGGERED = "triggered";

    void setEnabled(bool isEnabled);

protected:
    SubmitButton() = default;
    void initInstance() override;
};

} // namespace game::ui
