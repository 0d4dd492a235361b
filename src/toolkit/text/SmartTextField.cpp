#include "toolkit/text/SmartTextField.h"

#include "corelib/StringUtil.h"
#include "toolkit/text/BitmapFonts.h"

namespace toolkit {

using display::TextAutoSize;

namespace {

/// Each shortest "<...>" with something in it and no line break.
std::string withoutTags(std::string_view text) {
    std::string clean;
    while (!text.empty()) {
        const size_t open = text.find('<');
        clean += text.substr(0, open);
        if (open == std::string_view::npos)
            break;
        text.remove_prefix(open);
        const size_t close = text.find('>', 2);
        const bool isTag =
            close != std::string_view::npos && text.substr(0, close).find('\n') == std::string_view::npos;
        if (!isTag)
            clean += '<';
        text.remove_prefix(isTag ? close + 1 : 1);
    }
    return clean;
}

} // namespace

TextFormat SmartTextField::defaultTextFormat;

void SmartTextField::initInstance() {
    Smart::initInstance();
    checkAutosize();
    setTextFormat(_format);
}

void SmartTextField::setTextFormat(const TextFormat& format) {
    _format = format;
    setFontName(BitmapFonts::getFontName(format.font, format.size));
    setFontSize(format.size);
    setColor(format.color);
    setLeading(format.leading);
    setHorizontalAlign(std::string(format.align));
    if (!text().empty())
        measure();
    notifyIfWrapping();
}

void SmartTextField::setText(const std::string& text) {
    _hasAlignedLines = false;
    checkAutosize();
    TextField::setText(corelib::StringUtil::removeNotValidEOL(withoutTags(text)));
    measure();
    notifyIfWrapping();
}

void SmartTextField::measure() {
    _hasAlignedLines =
        widthType() == SizeType::WRAP && horizontalAlign() != "left" && this->text().find('\n') != std::string::npos;
    if (_hasAlignedLines) {
        // Measured growing both ways; then the lines are aligned within what the longest one takes.
        TextField::setWidth(textBounds().width);
        checkAutosize();
    }
    setOriginalSize(textBounds().width, textBounds().height);
    updateWrapSize();
}

void SmartTextField::setWidth(double width) {
    TextField::setWidth(width);
    setFixedWidth(width);
    checkAutosize();
}

void SmartTextField::setHeight(double height) {
    TextField::setHeight(height);
    setFixedHeight(height);
    checkAutosize();
}

void SmartTextField::handleSizeUpdated() {
    _hasAlignedLines &= widthType() == SizeType::WRAP; // It may have got a width since it got its text.
    if (isSet(sizeComponent().width()) && !_hasAlignedLines)
        TextField::setWidth(sizeComponent().width());
    if (isSet(sizeComponent().height()))
        TextField::setHeight(sizeComponent().height());
    checkAutosize();
    // Its lines break at a width that it has only now.
    if (heightType() == SizeType::WRAP && widthType() != SizeType::WRAP && textBounds().height != originalHeight()) {
        setOriginalHeight(textBounds().height);
        updateWrapSize();
        notifySizeChanged();
    }
}

void SmartTextField::checkAutosize() {
    const bool isWidthFree = widthType() == SizeType::WRAP && !_hasAlignedLines;
    const bool isHeightFree = heightType() == SizeType::WRAP;
    setAutoSize(isWidthFree && isHeightFree ? TextAutoSize::BOTH
                : isWidthFree               ? TextAutoSize::HORIZONTAL
                : isHeightFree              ? TextAutoSize::VERTICAL
                                            : TextAutoSize::NONE);
}

void SmartTextField::notifyIfWrapping() {
    if (widthType() == SizeType::WRAP || heightType() == SizeType::WRAP)
        notifySizeChanged();
}

} // namespace toolkit
