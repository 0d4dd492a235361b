#pragma once

#include "display/Image.h"
#include "game/ui/report/ReportInput.h"

namespace game::ui {

/// Where we shall answer. Once it is left, it tells whether that can be an address.
class EmailInput : public ReportInput {
public:
    bool isValid() const;

protected:
    EmailInput();
    void initInstance() override;
    void handleLeft() override;

private:
    static constexpr int LONGEST_ADDRESS = 254;

    std::shared_ptr<display::Image> _checkIcon;
    std::shared_ptr<display::VectorTextField> _status;
};

} // namespace game::ui
