/*
 * Composes, resamples and stores pictures whose colours are floats already multiplied by alpha.
 * Reading turns bytes into such colours, and the two writers turn them back into bytes. Drawing
 * and shining change the picture itself and return it, so calls can be chained; cutting, resizing
 * and mirroring build a new one.
 */
#include "sandbox/content/paint/Picture.h"

#include <jpeglib.h>
#include <png.h>

#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <memory>
#include <stdexcept>

namespace sandbox::content {

namespace {

// The cast cuts off decimals, so adding 0.5 rounds: 0.5 becomes 128. Clamping has to come before
// the cast, as a float outside the byte's range has no defined result.
uint8_t byteOf(float light) {
    return uint8_t(std::clamp(light * 255 + 0.5f, 0.0f, 255.0f));
}

/// Which pixels of a row a new pixel stands for, and how much of each.
struct Share {
    int pixel;
    float weight;
};

// For each new pixel, the old ones it is made of; their weights add up to 1. From 3 to 2 a step is
// 1.5, so new pixel 0 takes 0.67 of pixel 0 and 0.33 of pixel 1.
std::vector<std::vector<Share>> sharesOf(int from, int to) {
    std::vector<std::vector<Share>> shares;
    shares.resize(size_t(to));
    const double step = double(from) / to;
    for (int i = 0; i < to; ++i) {
        if (from <= to) { // Enlarged: between the two nearest.
            const double place = std::clamp((i + 0.5) * step - 0.5, 0.0, double(from - 1));
            const int first = int(place);
            const float part = float(place - first);
            // At the far edge both shares name the last pixel, and their weights still add up to
            // 1.
            shares[size_t(i)] = {{first, 1 - part}, {std::min(first + 1, from - 1), part}};
            continue;
        }
        const double begin = i * step;
        const double end = begin + step;
        // The limit at from guards against rounding that lifts the last end slightly above it.
        for (int pixel = int(begin); pixel < std::min(from, int(std::ceil(end))); ++pixel)
            shares[size_t(i)].push_back(
                {pixel, float((std::min(end, pixel + 1.0) - std::max(begin, double(pixel))) / step)});
    }
    return shares;
}

} // namespace

// The loops cover only the overlap: with y at -3 they begin at row 3 of the other picture, which
// lands on row 0 here. That is why at needs no check of its own.
Picture& Picture::draw(const Picture& other, int x, int y, float alpha) {
    for (int row = std::max(0, -y); row < std::min(other._height, _height - y); ++row)
        for (int column = std::max(0, -x); column < std::min(other._width, _width - x); ++column) {
            Colour& pixel = at(x + column, y + row);
            pixel = (other.at(column, row) * alpha).over(pixel);
        }
    return *this;
}

Picture& Picture::shine(const Picture& other, int x, int y, float strength) {
    for (int row = std::max(0, -y); row < std::min(other._height, _height - y); ++row)
        for (int column = std::max(0, -x); column < std::min(other._width, _width - x); ++column) {
            Colour& pixel = at(x + column, y + row);
            const Colour light = other.at(column, row) * strength;
            // The nearer a channel is to full, the less it gains: on an opaque pixel, 0.5 lit by
            // 0.5 gives 0.75. Alpha stays and caps the result, so empty pixels remain empty.
            const auto added = [&pixel](float below, float above) {
                return std::min(pixel.a, below + above * (1 - below) * pixel.a);
            };
            pixel = {added(pixel.r, light.r), added(pixel.g, light.g), added(pixel.b, light.b), pixel.a};
        }
    return *this;
}

// The wanted part may reach beyond the picture, even with negative x or y; pixels there keep the
// default fill.
Picture Picture::part(int x, int y, int width, int height) const {
    Picture result(width, height);
    for (int row = 0; row < height; ++row)
        for (int column = 0; column < width; ++column)
            if (isInside(x + column, y + row))
                result.at(column, row) = at(x + column, y + row);
    return result;
}

// Width first, then height, with the shares worked out once for each column and row. Since colours
// carry their alpha, transparent pixels do not tint the mean.
Picture Picture::resized(int width, int height) const {
    Picture narrow(width, _height);
    const auto columns = sharesOf(_width, width);
    for (int y = 0; y < _height; ++y)
        for (int x = 0; x < width; ++x)
            for (const auto& [pixel, weight] : columns[size_t(x)])
                narrow.at(x, y) += at(pixel, y) * weight;

    Picture result(width, height);
    const auto rows = sharesOf(_height, height);
    for (int y = 0; y < height; ++y)
        for (const auto& [pixel, weight] : rows[size_t(y)])
            for (int x = 0; x < width; ++x)
                result.at(x, y) += narrow.at(x, pixel) * weight;
    return result;
}

Picture Picture::mirrored() const {
    Picture result(_width, _height);
    for (int y = 0; y < _height; ++y)
        for (int x = 0; x < _width; ++x)
            result.at(x, y) = at(_width - 1 - x, y);
    return result;
}

std::string Picture::png() const {
    std::vector<uint8_t> bytes;
    bytes.reserve(_pixels.size() * 4);
    for (const Colour& pixel : _pixels) {
        // PNG stores colours not multiplied by alpha, so it is divided out: red 0.25 at alpha 0.5
        // is written as 128. Fully transparent pixels become black instead of dividing by zero.
        const float whole = pixel.a > 0 ? 1 / pixel.a : 0;
        bytes.insert(
            bytes.end(), {byteOf(pixel.r * whole), byteOf(pixel.g * whole), byteOf(pixel.b * whole), byteOf(pixel.a)});
    }
    std::string file;
    png_structp png = png_create_write_struct(PNG_LIBPNG_VER_STRING, nullptr, nullptr, nullptr);
    png_infop info = png_create_info_struct(png);
    // On an error libpng jumps back to this point, where setjmp then returns something other than
    // 0. It must be set before the writing calls below.
    if (setjmp(png_jmpbuf(png))) {
        png_destroy_write_struct(&png, &info);
        throw std::runtime_error("A picture could not be written");
    }
    png_set_write_fn(
        png, &file,
        [](png_structp writer, png_bytep part, size_t size) {
            // A lambda passed to a C library can capture nothing, so the string travels as the
            // writer's own pointer.
            static_cast<std::string*>(png_get_io_ptr(writer))->append(reinterpret_cast<char*>(part), size);
        },
        nullptr);
    // The level trades time for size only; the pixels stay exact.
    png_set_compression_level(png, 4);
    png_set_IHDR(png, info, png_uint_32(_width), png_uint_32(_height), 8, PNG_COLOR_TYPE_RGBA, PNG_INTERLACE_NONE,
        PNG_COMPRESSION_TYPE_DEFAULT, PNG_FILTER_TYPE_DEFAULT);
    png_write_info(png, info);
    for (int y = 0; y < _height; ++y)
        png_write_row(png, bytes.data() + size_t(y) * size_t(_width) * 4);
    png_write_end(png, info);
    png_destroy_write_struct(&png, &info);
    return file;
}

// JPEG has no alpha, and the colours are written as they are, so transparent parts look as if laid
// on black.
std::string Picture::jpeg(int quality) const {
    jpeg_compress_struct jpeg;
    jpeg_error_mgr errors;
    jpeg.err = jpeg_std_error(&errors);
    jpeg_create_compress(&jpeg);
    // Starting from null and 0 lets the library allocate the buffer and enlarge it as needed.
    unsigned char* bytes = nullptr;
    unsigned long size = 0;
    jpeg_mem_dest(&jpeg, &bytes, &size);
    jpeg.image_width = JDIMENSION(_width);
    jpeg.image_height = JDIMENSION(_height);
    jpeg.input_components = 3;
    jpeg.in_color_space = JCS_RGB;
    // Needs the colour space set above, and has to precede the quality, which it would otherwise
    // reset.
    jpeg_set_defaults(&jpeg);
    jpeg_set_quality(&jpeg, quality, TRUE);
    jpeg_start_compress(&jpeg, TRUE);
    std::vector<uint8_t> row(size_t(_width) * 3);
    for (int y = 0; y < _height; ++y) {
        for (int x = 0; x < _width; ++x) {
            const Colour& pixel = at(x, y);
            uint8_t* parts = row.data() + size_t(x) * 3;
            parts[0] = byteOf(pixel.r);
            parts[1] = byteOf(pixel.g);
            parts[2] = byteOf(pixel.b);
        }
        JSAMPROW rows[] = {row.data()};
        jpeg_write_scanlines(&jpeg, rows, 1);
    }
    // Only after this do bytes and size describe the whole file.
    jpeg_finish_compress(&jpeg);
    jpeg_destroy_compress(&jpeg);
    // The buffer outlives the compressor and belongs to the caller. The owner frees it after the
    // string is copied, even if that copy throws.
    const std::unique_ptr<unsigned char, void (*)(void*)> owner(bytes, std::free);
    return {bytes, bytes + size};
}

Picture Picture::load(const std::string& path) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_file(&image, path.c_str()))
        throw std::runtime_error("No picture: " + path);
    // Asks for four bytes a pixel whatever the file holds; one without alpha reads as opaque. It
    // must be set before the size is computed from it.
    image.format = PNG_FORMAT_RGBA;
    std::vector<uint8_t> bytes(PNG_IMAGE_SIZE(image));
    if (!png_image_finish_read(&image, nullptr, bytes.data(), 0, nullptr))
        throw std::runtime_error("No picture: " + path);
    Picture result(int(image.width), int(image.height));
    for (size_t i = 0; i < result._pixels.size(); ++i) {
        const uint8_t* pixel = bytes.data() + i * 4;
        // Packs the bytes as 0xRRGGBB: 255, 240, 208 becomes 0xFFF0D0.
        result._pixels[i] = rgb(uint32_t(pixel[0] << 16 | pixel[1] << 8 | pixel[2]), float(pixel[3]) / 255);
    }
    return result;
}

} // namespace sandbox::content
