#pragma once

#include "game/ui/report/ReportInput.h"

namespace game::ui {

/// Several lines, and below them how much may still be written.
class FixedLengthInputField : public ReportInput {
protected:
    FixedLengthInputField(int maxChars, double width, double height, std::string placeholder)
        : ReportInput(width, height, std::move(placeholder), maxChars) {}
    void initInstance() override;
    void handleEdited() override;

private:
    std::shared_ptr<display::VectorTextField> _counter;
};

} // namespace game::ui
