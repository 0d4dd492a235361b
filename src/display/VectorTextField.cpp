#include "display/VectorTextField.h"

#include "display/Gpu.h"
#include "display/Painter.h"
#include "display/TextLines.h"
#include "display/VectorFont.h"
#include "platform/Utf8.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace display {

namespace {

double share(std::string_view align) {
    return align == "left" ? 0 : align == "center" ? 0.5 : 1;
}

// Takes no room and shows nothing.
bool isControl(char32_t character) {
    return character < U' ';
}

// Puts a colour over a premultiplied pixel.
void blend(uint8_t* pixel, uint32_t rgb, unsigned alpha) {
    const auto mix = [&](int channel, unsigned source) {
        pixel[channel] = uint8_t((source * alpha + pixel[channel] * (255 - alpha) + 127) / 255);
    };
    mix(0, rgb >> 16 & 0xFF);
    mix(1, rgb >> 8 & 0xFF);
    mix(2, rgb & 0xFF);
    mix(3, 255);
}

// Each value becomes the mean of those around it, along rows of `length` values that lie `step` apart.
void blurRow(const uint8_t* from, uint8_t* to, int length, ptrdiff_t step, int radius) {
    const int window = 2 * radius + 1;
    int sum = 0;
    const auto at = [&](int i) { return i >= 0 && i < length ? int(from[i * step]) : 0; };
    for (int i = -radius; i < radius; ++i)
        sum += at(i);
    for (int i = 0; i < length; ++i) {
        sum += at(i + radius);
        to[i * step] = uint8_t(sum / window);
        sum -= at(i - radius);
    }
}

std::vector<uint8_t> blurred(std::vector<uint8_t> values, int width, int height, int radius) {
    std::vector<uint8_t> other(values.size());
    for (int pass = 0; pass < 2; ++pass) {
        for (int y = 0; y < height; ++y)
            blurRow(&values[size_t(y * width)], &other[size_t(y * width)], width, 1, radius);
        for (int x = 0; x < width; ++x)
            blurRow(&other[size_t(x)], &values[size_t(x)], height, width, radius);
    }
    return values;
}

} // namespace

// --- The text and its looks ---

void VectorTextField::setText(const std::string& text) {
    if (text == _text)
        return;
    _scrollX = 0;
    replace(0, _characters.size(), platform::fromUtf8(text));
}

void VectorTextField::appendText(const std::string& text) {
    replace(_characters.size(), _characters.size(), platform::fromUtf8(text));
}

void VectorTextField::replace(size_t begin, size_t end, std::u32string_view inserted) {
    _characters.replace(begin, end - begin, inserted);
    const auto place = _styles.erase(_styles.begin() + ptrdiff_t(begin), _styles.begin() + ptrdiff_t(end));
    _styles.insert(place, inserted.size(), 0);
    _text = platform::toUtf8(_characters);
    invalidate();
}

void VectorTextField::setFormat(VectorTextFormat format) {
    _formats.assign(1, std::move(format));
    std::fill(_styles.begin(), _styles.end(), 0);
    invalidate();
}

void VectorTextField::setFormat(VectorTextFormat format, int begin, int end) {
    const auto from = _styles.begin() + std::clamp(begin, 0, length());
    const auto to = _styles.begin() + std::clamp(end, 0, length());
    if (from < to)
        std::fill(from, to, styleOf(format));
    invalidate();
}

uint8_t VectorTextField::styleOf(const VectorTextFormat& format) {
    const auto known = std::find(_formats.begin(), _formats.end(), format);
    if (known != _formats.end())
        return uint8_t(known - _formats.begin());
    if (_formats.size() > 255)
        return 0; // Nobody can tell so many apart.
    _formats.push_back(format);
    return uint8_t(_formats.size() - 1);
}

void VectorTextField::setColor(uint32_t rgb) {
    auto changedFormat = format();
    changedFormat.color = rgb;
    setFormat(std::move(changedFormat));
}

void VectorTextField::invalidate() {
    _isLaidOut = false;
    _picture = nullptr;
    if (_fixedEdge != "none")
        fitBox();
    changed();
}

// --- Size ---

double VectorTextField::width() const {
    return _width * scaleX();
}
double VectorTextField::height() const {
    return _height * scaleY();
}
void VectorTextField::setWidth(double width) {
    update(_width, width);
}
void VectorTextField::setHeight(double height) {
    update(_height, height);
}
void VectorTextField::setAutoSize(const std::string& fixedEdge) {
    update(_fixedEdge, fixedEdge);
}

void VectorTextField::fitBox() {
    if (!_isWrapped) {
        const double width = textWidth();
        setX(x() + (_width - width) * share(_fixedEdge) * scaleX());
        _width = width;
        _isLaidOut = false; // Lines stand in the new box.
    }
    _height = textHeight();
}

double VectorTextField::textWidth() const {
    double width = 0;
    for (const auto& line : lines())
        width = std::max(width, line.width);
    return width;
}

double VectorTextField::textHeight() const {
    const auto& last = lines().back();
    return last.top + last.height;
}

Rectangle VectorTextField::bounds(const DisplayObject* target) const {
    return matrixTo(target ? target : this).bounds({0, 0, _width, _height});
}

// --- Lines ---

void VectorTextField::layOut() const {
    if (_isLaidOut)
        return;
    _isLaidOut = true;
    _lines.clear();
    std::u32string text = _characters;
    if (!_isMultiline)
        std::replace(text.begin(), text.end(), U'\n', U' ');

    _advances.resize(text.size());
    for (size_t i = 0; i < text.size(); ++i) {
        const auto& style = _formats[_styles[i]];
        const auto* font = VectorFont::find(style.font);
        const double kerning = font && i + 1 < text.size() ? font->kerning(text[i], text[i + 1]) : 0;
        _advances[i] = !font || isControl(text[i]) ? 0 : (font->advance(text[i]) + kerning) * style.size;
    }

    const bool isBroken = _isMultiline && _isWrapped;
    double top = 0;
    for (const auto& broken :
        breakLines(text, _advances, isBroken ? _width : std::numeric_limits<double>::infinity())) {
        Line line{broken.begin, broken.end, 0, top, broken.width, 0, 0};
        if (!isBroken && !_isMultiline) { // What is typed into one line keeps its blanks.
            line.end = text.size();
            line.width = placeInLine(line, line.end);
        }
        const auto makeRoom = [&](const VectorTextFormat& style) {
            const auto* font = VectorFont::find(style.font);
            line.height = std::max(line.height, font ? font->lineHeight() * style.size : style.size);
            line.ascent = std::max(line.ascent, font ? font->ascent() * style.size : style.size);
        };
        if (line.begin == line.end)
            makeRoom(format());
        for (size_t i = line.begin; i < line.end; ++i)
            if (i == line.begin || _styles[i] != _styles[i - 1])
                makeRoom(_formats[_styles[i]]);
        line.x = (_width - line.width) * share(format().align);
        if (!isBroken)
            line.x = std::max(0.0, line.x); // Too long for its box: the beginning shows.
        top += line.height + format().leading;
        _lines.push_back(line);
    }
}

const std::vector<VectorTextField::Line>& VectorTextField::lines() const {
    layOut();
    return _lines;
}

const VectorTextField::Line& VectorTextField::lineOf(size_t character) const {
    const auto next =
        std::find_if(lines().begin() + 1, lines().end(), [&](const Line& line) { return line.begin > character; });
    return *(next - 1);
}

double VectorTextField::placeInLine(const Line& line, size_t character) const {
    double place = 0;
    for (size_t i = line.begin; i < character; ++i)
        place += _advances[i];
    return place;
}

int VectorTextField::lineCount() const {
    return int(lines().size());
}

int VectorTextField::lastFirstLine() const {
    const double bottom = textHeight();
    for (const auto& line : lines())
        if (bottom - line.top <= _height + 0.5)
            return int(&line - lines().data()) + 1;
    return lineCount();
}

int VectorTextField::firstLine() const {
    return std::clamp(_firstLine, 1, lastFirstLine());
}

void VectorTextField::setFirstLine(int line) {
    updatePicture(_firstLine, std::clamp(line, 1, lastFirstLine()));
}

double VectorTextField::scrollY() const {
    return lines()[size_t(firstLine() - 1)].top;
}

// --- The picture ---

void VectorTextField::drawInto(platform::Bitmap& bitmap, double scale, Point offset) const {
    const double scrollTop = scrollY();
    for (size_t number = size_t(firstLine() - 1); number < lines().size(); ++number) {
        const Line& line = lines()[number];
        const double top = line.top - scrollTop;
        if (number >= size_t(firstLine()) && top + line.height > _height + 0.5)
            break;
        const int base = int(std::lround((offset.y + top + line.ascent) * scale));
        double x = offset.x + line.x - _scrollX;
        for (size_t i = line.begin; i < line.end; x += _advances[i++]) {
            const auto& style = _formats[_styles[i]];
            auto* font = VectorFont::find(style.font);
            if (!font || isControl(_characters[i]))
                continue;
            const double pen = x * scale;
            const int column = int(std::floor(pen));
            const auto& glyph = font->glyph(_characters[i], style.size * scale, pen - column, style.isBold);
            for (int row = 0; row < glyph.height; ++row) {
                const int toY = base - glyph.top + row;
                if (toY < 0 || toY >= bitmap.height)
                    continue;
                const int toX = column + glyph.left;
                for (int i2 = std::max(0, -toX); i2 < std::min(glyph.width, bitmap.width - toX); ++i2)
                    if (const unsigned covered = glyph.coverage[size_t(row * glyph.width + i2)])
                        blend(bitmap.at(toX + i2, toY), style.color, covered);
            }
        }
    }
}

platform::Bitmap VectorTextField::drawText() const {
    platform::Bitmap bitmap(int(std::ceil(_width)), int(std::ceil(_height)));
    bitmap.isPremultiplied = true;
    drawInto(bitmap, 1, {});
    return bitmap;
}

void VectorTextField::fillRectangle(Painter& painter, const Rectangle& area, uint32_t rgb, double alpha) {
    painter.addPatch(nullptr, Patch::over(area, packColor(rgb, alpha)));
}

void VectorTextField::render(Painter& painter) {
    if (_width <= 0 || _height <= 0)
        return;
    if (_background)
        fillRectangle(painter, {0, 0, _width, _height}, *_background);
    if (_border) {
        fillRectangle(painter, {0, 0, _width, 1}, *_border);
        fillRectangle(painter, {0, _height - 1, _width, 1}, *_border);
        fillRectangle(painter, {0, 1, 1, _height - 2}, *_border);
        fillRectangle(painter, {_width - 1, 1, 1, _height - 2}, *_border);
    }
    renderBehindText(painter);
    if (!_characters.empty())
        renderText(painter);
}

void VectorTextField::renderText(Painter& painter) {
    // As many pixels as the screen shows, each on its own: letters stay sharp whatever the scale.
    const auto& target = painter.target();
    const double deviceX = target.viewPort.width / target.area.width;
    const double deviceY = target.viewPort.height / target.area.height;
    const Matrix& place = painter.matrix();
    const double scale = std::clamp(std::hypot(place.a, place.b) * deviceX, 0.1, 8.0);
    const double margin = _shadow ? _shadow->blur * 2 : 0;
    if (!_picture || _pictureScale != scale) {
        _pictureScale = scale;
        platform::Bitmap bitmap(std::min(4096, int(std::ceil((_width + 2 * margin) * scale))),
            std::min(4096, int(std::ceil((_height + 2 * margin) * scale))));
        bitmap.isPremultiplied = true;
        drawInto(bitmap, scale, {margin, margin});
        if (_shadow)
            addShadow(bitmap, int(std::lround(_shadow->blur * scale / 2)));
        _picture = Texture::fromBitmap(std::move(bitmap));
    }
    Gpu::uploadNow(*_picture->storage());
    painter.keep(_picture);

    const auto toWholePixel = [](double position, double device, double direction) {
        return direction == 0 ? 0 : (std::round(position * device) - position * device) / (direction * device);
    };
    const double left = toWholePixel(place.tx, deviceX, place.a) - margin;
    const double top = toWholePixel(place.ty, deviceY, place.d) - margin;
    painter.addPatch(
        _picture->storage().get(), Patch::over({left, top, _picture->width() / scale, _picture->height() / scale}));
}

void VectorTextField::addShadow(platform::Bitmap& bitmap, int radius) const {
    std::vector<uint8_t> covered(bitmap.pixels.size() / 4);
    for (size_t i = 0; i < covered.size(); ++i)
        covered[i] = bitmap.pixels[i * 4 + 3];
    const auto glow = blurred(std::move(covered), bitmap.width, bitmap.height, radius);
    for (size_t i = 0; i < glow.size(); ++i) {
        uint8_t& alpha = bitmap.pixels[i * 4 + 3];
        alpha = uint8_t(alpha + glow[i] * _shadow->alpha * (255 - alpha) / 255);
    }
}

} // namespace display
