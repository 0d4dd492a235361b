#pragma once

#include <cstddef>
#include <string_view>
#include <vector>

namespace display {

/// One line of a text: its characters without the blanks and the line feed that end it.
struct TextLine {
    size_t begin = 0;
    size_t end = 0;
    double width = 0;
};

/// Breaks at line feeds and, where a line would be wider than allowed, at the last blank or after a hyphen. A longer
/// word is cut. `advances` holds the way from each character to the next.
std::vector<TextLine> breakLines(std::u32string_view text, const std::vector<double>& advances, double mostWidth);

/// As many lines, but of much the same width: no single word stands below a full line.
std::vector<TextLine> breakEvenly(std::u32string_view text, const std::vector<double>& advances, double mostWidth);

} // namespace display
