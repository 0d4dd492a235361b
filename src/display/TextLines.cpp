/*
 * Turns a text and the measured advance of each character into lines, given as index ranges into
 * that text with their widths. `breakLines` fills each line as far as it goes in a single pass.
 * `breakEvenly` takes the paragraphs one by one and runs that pass again with narrower limits,
 * until the lines are about as narrow as their number allows. `advances` must hold an entry for
 * each character, line feeds included, since both share one index.
 */
#include "display/TextLines.h"

#include <algorithm>
#include <numeric>

namespace display {

namespace {

bool isBlank(char32_t c) {
    return c == U' ' || c == U'\t';
}

/// Behind it a line may begin. A dash stays with the word before it.
bool isGap(std::u32string_view text, size_t i) {
    return isBlank(text[i]) && (i + 1 == text.size() || text[i + 1] != U'—');
}

// A hyphen does not end a word here, so a hyphenated word counts whole and even lines are not
// squeezed below its width.
double widestWord(std::u32string_view text, const std::vector<double>& advances) {
    double widest = 0, word = 0;
    for (size_t i = 0; i < text.size(); ++i) {
        word = isGap(text, i) ? 0 : word + advances[i];
        widest = std::max(widest, word);
    }
    return widest;
}

} // namespace

std::vector<TextLine> breakLines(std::u32string_view text, const std::vector<double>& advances, double mostWidth) {
    constexpr double ROUNDING = 0.001; // A box as wide as its text was measured holds it.
    std::vector<TextLine> lines;
    const auto add = [&](size_t begin, size_t end) {
        while (end > begin && isBlank(text[end - 1]))
            --end;
        const auto from = advances.begin();
        lines.push_back({begin, end, std::accumulate(from + ptrdiff_t(begin), from + ptrdiff_t(end), 0.0)});
    };

    size_t begin = 0;
    size_t breakAt = 0; // Where the next line would begin; `begin` while there is no such place.
    double width = 0;
    for (size_t i = 0; i < text.size(); ++i) {
        if (text[i] == U'\n') {
            add(begin, i);
            begin = breakAt = i + 1;
            width = 0;
            continue;
        }
        width += advances[i];
        if (isBlank(text[i])) {
            if (isGap(text, i))
                breakAt = i + 1;
            continue; // Blanks may hang over the edge.
        }
        // With a limit of 25 and advances of 10, "ab cd" reaches 40 at the "c": the first line
        // becomes "ab", 20 wide, and the next begins at index 3. Without `i > begin` a single
        // character wider than the limit would leave an empty line before it.
        if (width > mostWidth + ROUNDING && i > begin) {
            const size_t next = breakAt > begin ? breakAt : i;
            add(begin, next);
            begin = breakAt = next;
            width = std::accumulate(advances.begin() + ptrdiff_t(begin), advances.begin() + ptrdiff_t(i) + 1, 0.0);
        }
        // Noted only after the width check: a hyphen that overflows is no place to break the line
        // that it no longer fits.
        if (text[i] == U'-')
            breakAt = i + 1;
    }
    add(begin, text.size());
    return lines;
}

namespace {

/// Without breaks of its own.
std::vector<TextLine> breakParagraph(std::u32string_view text, const std::vector<double>& advances, double mostWidth) {
    constexpr double EVEN_ENOUGH = 0.01; // Of the width.
    auto lines = breakLines(text, advances, mostWidth);
    if (lines.size() < 2)
        return lines;
    double tooNarrow = widestWord(text, advances); // Below it words would be cut.
    double wideEnough = mostWidth;
    // `lines` is always the result for `wideEnough`, so whatever ends the search leaves a valid
    // one. From 60 to 300 it takes seven halvings to come within 3. A word wider than the limit
    // skips the loop.
    while (wideEnough - tooNarrow > mostWidth * EVEN_ENOUGH) {
        const double width = (tooNarrow + wideEnough) / 2;
        auto narrower = breakLines(text, advances, width);
        if (narrower.size() > lines.size()) {
            tooNarrow = width;
        } else {
            wideEnough = width;
            lines = std::move(narrower);
        }
    }
    return lines;
}

} // namespace

std::vector<TextLine> breakEvenly(std::u32string_view text, const std::vector<double>& advances, double mostWidth) {
    std::vector<TextLine> lines;
    // `<=` gives an empty text, or one that ends in a line feed, its last empty line, as
    // `breakLines` does.
    for (size_t begin = 0; begin <= text.size();) {
        const size_t end = std::min(text.find(U'\n', begin), text.size());
        const auto from = advances.begin();
        for (const auto& line : breakParagraph(
                 text.substr(begin, end - begin), {from + ptrdiff_t(begin), from + ptrdiff_t(end)}, mostWidth))
            lines.push_back({begin + line.begin, begin + line.end, line.width});
        begin = end + 1;
    }
    return lines;
}

} // namespace display
