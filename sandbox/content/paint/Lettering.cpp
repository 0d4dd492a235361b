#include "sandbox/content/paint/Lettering.h"

#include <cairo-ft.h>
#include <cairo.h>
#include <ft2build.h>

#include <mutex>
#include <stdexcept>

#include FT_FREETYPE_H

namespace sandbox::content {

namespace {

FT_Face face = nullptr;
std::mutex mutex; // The face remembers the size it was asked for last.

void choose(cairo_t* cairo, double size) {
    cairo_font_face_t* outlines = cairo_ft_font_face_create_for_ft_face(face, FT_LOAD_NO_HINTING);
    cairo_set_font_face(cairo, outlines);
    cairo_font_face_destroy(outlines);
    cairo_set_font_size(cairo, size);
}

} // namespace

void Lettering::open(const std::string& file) {
    FT_Library library;
    if (FT_Init_FreeType(&library) || FT_New_Face(library, file.c_str(), 0, &face))
        throw std::runtime_error("The type face is missing (" + file + "); tools/setup brings it");
}

Mask Lettering::shape(const std::string& text, int width, int height, double size) {
    const std::lock_guard lock(mutex);
    return Mask::drawn(width, height, [&](cairo_t* cairo) {
        choose(cairo, size);
        cairo_text_extents_t whole;
        cairo_text_extents_t capital;
        cairo_text_extents(cairo, text.c_str(), &whole);
        cairo_text_extents(cairo, "H", &capital);
        cairo_move_to(cairo, (width - whole.width) / 2 - whole.x_bearing, (height + capital.height) / 2);
        cairo_text_path(cairo, text.c_str());
        cairo_fill(cairo);
    });
}

double Lettering::width(const std::string& text, double size) {
    double width = 0;
    const std::lock_guard lock(mutex);
    Mask::drawn(1, 1, [&](cairo_t* cairo) {
        choose(cairo, size);
        cairo_text_extents_t extents;
        cairo_text_extents(cairo, text.c_str(), &extents);
        width = extents.width;
    });
    return width;
}

} // namespace sandbox::content
