#pragma once

#include "display/TextField.h"
#include "toolkit/display/Smart.h"
#include "toolkit/text/TextFormat.h"

namespace toolkit {

/// One text in one style. It grows with what it says, or breaks its lines at the width it was given.
class SmartTextField : public Smart<display::TextField> {
public:
    /// What texts look like that nobody gave a format.
    static TextFormat defaultTextFormat;

    /// Without markup: tags and carriage returns go, a written "\n" breaks the line.
    void setText(const std::string& text) override;
    const TextFormat& textFormat() const { return _format; }
    virtual void setTextFormat(const TextFormat& format);

    void setWidth(double width) override;
    void setHeight(double height) override;

    double contentWidth() const override { return sizeComponent().width(); }
    double contentHeight() const override { return sizeComponent().height(); }

protected:
    explicit SmartTextField(const TextFormat& format = defaultTextFormat) : Smart(0, 0), _format(format) {}
    void initInstance() override;
    void handleSizeUpdated() override;

private:
    void checkAutosize();
    void measure();
    void notifyIfWrapping();

    TextFormat _format;
    bool _hasAlignedLines = false; ///< Several lines that are aligned within the longest.
};

} // namespace toolkit
