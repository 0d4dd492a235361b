#include "platform/formats/Picture.h"

#include "platform/Workers.h"

#include <jpeglib.h>
#include <png.h>

#include <algorithm>
#include <csetjmp>
#include <cstdio>
#include <cstring>

namespace platform {

namespace {

constexpr uint32_t MAX_SIDE = 8192;
constexpr uint32_t MAX_PIXELS = 1 << 24;

// A small file can announce gigabytes.
bool isUsable(uint32_t width, uint32_t height) {
    return width > 0 && height > 0 && width <= MAX_SIDE && height <= MAX_SIDE && width * height <= MAX_PIXELS;
}

std::optional<Bitmap> decodePng(std::string_view bytes) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_memory(&image, bytes.data(), bytes.size()))
        return std::nullopt;
    std::optional<Bitmap> bitmap;
    if (isUsable(image.width, image.height)) {
        image.format = PNG_FORMAT_RGBA;
        bitmap.emplace(int(image.width), int(image.height));
        if (!png_image_finish_read(&image, nullptr, bitmap->pixels.data(), 0, nullptr))
            bitmap.reset();
    }
    png_image_free(&image);
    return bitmap;
}

struct JpegFailure {
    jpeg_error_mgr manager;
    std::jmp_buf way;

    // The library ends its work by a jump; objects with destructors must live outside the function that jumps.
    static void leave(j_common_ptr info) { std::longjmp(reinterpret_cast<JpegFailure*>(info->err)->way, 1); }
    static void keepSilent(j_common_ptr) {}
};

bool decodeJpegInto(std::string_view bytes, Bitmap& bitmap) {
    jpeg_decompress_struct info;
    JpegFailure failure;
    info.err = jpeg_std_error(&failure.manager);
    failure.manager.error_exit = &JpegFailure::leave;
    failure.manager.output_message = &JpegFailure::keepSilent;
    jpeg_create_decompress(&info);
    if (setjmp(failure.way)) {
        jpeg_destroy_decompress(&info);
        return false;
    }
    jpeg_mem_src(&info, reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size());
    jpeg_read_header(&info, TRUE);
    if (!isUsable(info.image_width, info.image_height))
        JpegFailure::leave(reinterpret_cast<j_common_ptr>(&info));
    info.out_color_space = JCS_EXT_RGBA;
    jpeg_start_decompress(&info);
    bitmap = Bitmap(int(info.output_width), int(info.output_height));
    while (info.output_scanline < info.output_height) {
        JSAMPROW row = bitmap.at(0, int(info.output_scanline));
        jpeg_read_scanlines(&info, &row, 1);
    }
    jpeg_finish_decompress(&info);
    // A picture that was cut short ends in a warning and grey rows.
    const bool isWhole = info.err->num_warnings == 0;
    jpeg_destroy_decompress(&info);
    return isWhole;
}

bool encodeJpegInto(const Bitmap& bitmap, int quality, unsigned char** bytes, unsigned long* size) {
    jpeg_compress_struct info;
    JpegFailure failure;
    info.err = jpeg_std_error(&failure.manager);
    failure.manager.error_exit = &JpegFailure::leave;
    jpeg_create_compress(&info);
    if (setjmp(failure.way)) {
        jpeg_destroy_compress(&info);
        return false;
    }
    jpeg_mem_dest(&info, bytes, size);
    info.image_width = JDIMENSION(bitmap.width);
    info.image_height = JDIMENSION(bitmap.height);
    info.input_components = 4;
    info.in_color_space = JCS_EXT_RGBA;
    jpeg_set_defaults(&info);
    jpeg_set_quality(&info, quality, TRUE);
    jpeg_start_compress(&info, TRUE);
    while (info.next_scanline < info.image_height) {
        JSAMPROW row = const_cast<uint8_t*>(bitmap.at(0, int(info.next_scanline)));
        jpeg_write_scanlines(&info, &row, 1);
    }
    jpeg_finish_compress(&info);
    jpeg_destroy_compress(&info);
    return true;
}

} // namespace

void Bitmap::premultiply() {
    if (std::exchange(isPremultiplied, true))
        return;
    const uint8_t* const end = pixels.data() + pixels.size();
    for (uint8_t* pixel = pixels.data(); pixel != end; pixel += 4) {
        const unsigned alpha = pixel[3];
        if (alpha == 255)
            continue;
        for (int channel = 0; channel < 3; ++channel) {
            const unsigned product = pixel[channel] * alpha + 128;
            pixel[channel] = uint8_t((product + (product >> 8)) >> 8); // Divided by 255 and rounded.
        }
    }
}

std::optional<Bitmap> decodePicture(std::string_view bytes) {
    if (bytes.starts_with("\x89PNG"))
        return decodePng(bytes);
    Bitmap bitmap;
    if (bytes.starts_with("\xFF\xD8") && decodeJpegInto(bytes, bitmap))
        return bitmap;
    return std::nullopt;
}

Loop::Registration decodePictureLater(std::string bytes, Callback<void(std::optional<Bitmap>&)> handler) {
    return Workers::run<std::optional<Bitmap>>(
        [bytes = std::move(bytes)] {
            auto bitmap = decodePicture(bytes);
            if (bitmap)
                bitmap->premultiply();
            return bitmap;
        },
        [handler](std::optional<Bitmap> bitmap) { handler(bitmap); });
}

std::optional<PictureSize> pngSize(std::string_view header) {
    if (header.size() < 24 || !header.starts_with("\x89PNG\r\n\x1a\n") || header.substr(12, 4) != "IHDR")
        return std::nullopt;
    const auto number = [&](size_t offset) {
        uint32_t value = 0;
        for (size_t i = 0; i < 4; ++i)
            value = value << 8 | uint8_t(header[offset + i]);
        return value;
    };
    const uint32_t width = number(16);
    const uint32_t height = number(20);
    if (!isUsable(width, height))
        return std::nullopt;
    return PictureSize{int(width), int(height)};
}

std::string encodePng(const Bitmap& bitmap) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = png_uint_32(bitmap.width);
    image.height = png_uint_32(bitmap.height);
    image.format = PNG_FORMAT_RGBA;
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
    std::string bytes(size, '\0');
    if (!png_image_write_to_memory(&image, bytes.data(), &size, 0, bitmap.pixels.data(), 0, nullptr))
        return {};
    bytes.resize(size);
    return bytes;
}

std::string encodeJpeg(const Bitmap& bitmap, int quality) {
    unsigned char* bytes = nullptr;
    unsigned long size = 0;
    std::string result;
    if (encodeJpegInto(bitmap, quality, &bytes, &size))
        result.assign(reinterpret_cast<const char*>(bytes), size);
    std::free(bytes);
    return result;
}

} // namespace platform
