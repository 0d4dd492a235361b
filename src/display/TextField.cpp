#include "display/TextField.h"

#include "display/BitmapFont.h"
#include "display/TextLines.h"
#include "platform/Utf8.h"

#include <algorithm>
#include <limits>

namespace display {

namespace {

// What of the free room lies before the text.
double share(std::string_view align) {
    return align == "left" || align == "top" ? 0 : align == "center" ? 0.5 : 1;
}

} // namespace

double TextField::width() const {
    layOut();
    return _boxWidth * scaleX();
}

double TextField::height() const {
    layOut();
    return _boxHeight * scaleY();
}

const Rectangle& TextField::textBounds() const {
    layOut();
    return _textBounds;
}

int TextField::lineCount() const {
    layOut();
    return _lineCount;
}

Rectangle TextField::bounds(const DisplayObject* target) const {
    layOut();
    return matrixTo(target ? target : this).bounds({0, 0, _boxWidth, _boxHeight});
}

void TextField::layOut() const {
    if (_isLaidOut)
        return;
    _isLaidOut = true;
    _vertices.clear();
    _textBounds = {};
    _lineCount = 0;
    _font = BitmapFont::find(_fontName);
    const bool growsAcross = _autoSize == TextAutoSize::HORIZONTAL || _autoSize == TextAutoSize::BOTH;
    const bool growsDown = _autoSize == TextAutoSize::VERTICAL || _autoSize == TextAutoSize::BOTH;
    std::vector<TextLine> lines;
    std::u32string text;
    std::vector<double> advances;
    double scale = 1;
    double lineStep = 0;
    if (_font && !_text.empty()) {
        scale = _fontSize / _font->size();
        lineStep = _font->lineHeight() * scale + _leading;
        text = platform::fromUtf8(_text);
        advances.resize(text.size());
        for (size_t i = 0; i < text.size(); ++i) {
            const auto* glyph = _font->glyph(text[i]);
            const double kerning = i + 1 < text.size() ? _font->kerning(text[i], text[i + 1]) : 0;
            advances[i] = glyph ? (glyph->advance + kerning) * scale : 0;
        }
        if (growsAcross)
            lines = breakLines(text, advances, std::numeric_limits<double>::infinity());
        else
            lines = (_horizontalAlign == "center" ? breakEvenly : breakLines)(text, advances, _boxWidth);
    }
    _lineCount = int(lines.size());

    for (const auto& line : lines)
        _textBounds.width = std::max(_textBounds.width, line.width);
    if (!lines.empty())
        _textBounds.height = double(lines.size()) * lineStep - _leading;
    if (growsAcross)
        _boxWidth = _textBounds.width;
    if (growsDown)
        _boxHeight = _textBounds.height;
    _textBounds.x = (_boxWidth - _textBounds.width) * share(_horizontalAlign);
    _textBounds.y = (_boxHeight - _textBounds.height) * share(_verticalAlign);

    Point pen{0, _textBounds.y};
    for (const auto& line : lines) {
        pen.x = (_boxWidth - line.width) * share(_horizontalAlign);
        addLine(std::u32string_view(text).substr(line.begin, line.end - line.begin), advances.data() + line.begin, pen,
            scale);
        pen.y += lineStep;
    }
}

void TextField::addLine(std::u32string_view characters, const double* advances, Point pen, double scale) const {
    const auto& page = *_font->page();
    const uint32_t color = packColor(_color);
    const auto addGlyph = [&](const BitmapFont::Glyph& glyph, double x) {
        for (const auto& [across, down] : {Point{0, 0}, Point{1, 0}, Point{0, 1}, Point{1, 1}}) {
            const Point source = page.toStorage((glyph.area.x + across * glyph.area.width) / page.width(),
                (glyph.area.y + down * glyph.area.height) / page.height());
            _vertices.push_back({float(x + (glyph.offsetX + across * glyph.area.width) * scale),
                float(pen.y + (glyph.offsetY + down * glyph.area.height) * scale), float(source.x), float(source.y),
                color});
        }
    };
    for (const char32_t character : characters) {
        const auto* glyph = _font->glyph(character);
        if (glyph && !glyph->area.isEmpty()) {
            addGlyph(*glyph, pen.x);
            if (_isBold) // Pages have one weight: a second stroke beside the first makes the other.
                addGlyph(*glyph, pen.x + _fontSize / 24);
        }
        pen.x += *advances++;
    }
}

void TextField::render(Painter& painter) {
    layOut();
    if (_font)
        painter.addQuads(_font->page()->storage().get(), _vertices.data(), _vertices.size() / 4);
}

} // namespace display
