#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

struct FT_FaceRec_;

namespace display {

/// A type face of outlines, drawn at any size. What it lacks comes from the system's own.
class VectorFont {
public:
    /// From the bytes of a TrueType or OpenType file; throws when they are none. A later font replaces an earlier one
    /// of the same name.
    static void registerFont(const std::string& name, std::string file);
    /// The system's font for an unknown name; null where there is none at all.
    static VectorFont* find(std::string_view name);

    explicit VectorFont(std::string file);
    ~VectorFont();
    VectorFont(const VectorFont&) = delete;
    VectorFont& operator=(const VectorFont&) = delete;

    // For a size of 1.
    double ascent() const { return _ascent; }
    double lineHeight() const { return _lineHeight; }
    double advance(char32_t character) const;
    double kerning(char32_t left, char32_t right) const;

    /// How much of each pixel a character covers, 0 to 255, rows from the top.
    struct Glyph {
        int left = 0; ///< From the pen to the first column.
        int top = 0;  ///< From the base line up to the first row.
        int width = 0;
        int height = 0;
        std::vector<uint8_t> coverage;
    };
    /// `fraction`: where the pen stands between two pixels, 0 to 1. Good until the next call.
    const Glyph& glyph(char32_t character, double size, double fraction, bool isBold);

private:
    unsigned index(char32_t character) const;

    std::string _file; // Read from while the face lives.
    FT_FaceRec_* _face = nullptr;
    double _ascent;
    double _lineHeight;
    std::unordered_map<uint64_t, Glyph> _glyphs;
    size_t _cachedBytes = 0;
};

} // namespace display
