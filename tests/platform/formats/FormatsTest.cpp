#include "platform/formats/Archive.h"
#include "platform/formats/Digest.h"
#include "platform/formats/NumberText.h"
#include "platform/formats/Picture.h"

#include <gtest/gtest.h>

using namespace platform;

TEST(Digest, givesTheKnownValues) {
    EXPECT_EQ(md5(""), "d41d8cd98f00b204e9800998ecf8427e");
    EXPECT_EQ(md5("The quick brown fox jumps over the lazy dog"), "9e107d9d372bb6826bd81d3542a419d6");
    EXPECT_EQ(md5(std::string(200, 'a')), "887f30b43b2867f4a9accceee7d16e6c");
    const std::pair<const char*, const char*> texts[] = {
        {"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}, {"foob", "Zm9vYg=="}};
    for (const auto& [bytes, text] : texts)
        EXPECT_EQ(encodeBase64(bytes), text);
}

TEST(Archive, readsWhatItWroteAndNothingDamaged) {
    const std::string large(100'000, 'x');
    const std::string bytes = writeZip({{"log.txt", "first"}, {"folder/большой.txt", large}, {"empty", ""}});
    const auto archive = ZipArchive::read(bytes);
    ASSERT_TRUE(archive);
    ASSERT_EQ(archive->entries().size(), 3u);
    EXPECT_EQ(archive->entries()[0].bytes, "first");
    EXPECT_EQ(archive->find("folder/большой.txt")->bytes, large);
    EXPECT_EQ(archive->find("log"), nullptr);

    EXPECT_FALSE(ZipArchive::read(bytes, 50'000)) << "swells beyond the limit";
    for (size_t size = 0; size < bytes.size(); size += 7)
        EXPECT_FALSE(ZipArchive::read(std::string_view(bytes).substr(0, size))) << size;
    std::string damaged = bytes;
    damaged[damaged.find("first")] ^= 0x55; // In the first entry's data.
    EXPECT_FALSE(ZipArchive::read(damaged));
}

TEST(Archive, inflatesOnlyWholeStreamsWithinTheLimit) {
    const std::string text(3'000'000, 'z');
    const std::string stream = deflateZlib(text);
    EXPECT_EQ(inflateZlib(stream), text);
    EXPECT_FALSE(inflateZlib(stream, 1'000'000));
    EXPECT_FALSE(inflateZlib(std::string_view(stream).substr(0, stream.size() - 1))) << "the checksum is cut";
    EXPECT_FALSE(inflateZlib("no stream at all"));
    EXPECT_EQ(inflateZlib(deflateZlib("")), "");
}

TEST(NumberText, writesAndReadsNumbers) {
    const std::pair<double, const char*> numbers[] = {
        {0, "0"}, {-0.0, "0"}, {0.27, "0.27"}, {1000, "1000"}, {-1.5, "-1.5"}, {1e20, "100000000000000000000"}};
    for (const auto& [number, text] : numbers)
        EXPECT_EQ(shortestText(number), text);
    EXPECT_EQ(fixedText(2.345, 1), "2.3");
    EXPECT_EQ(fixedText(2.5, 0), "3");
    EXPECT_EQ(fixedText(-0.125, 2), "-0.13");
    EXPECT_EQ(fixedText(1.005, 2), "1.00") << "the number lies below the half";
    const std::pair<const char*, int> whole[] = {
        {" 12px", 12}, {"-7.9", -7}, {"0x1F", 31}, {"x", 5}, {"", 5}, {"--3", 5}, {"99999999999", 0}};
    for (const auto& [text, number] : whole)
        EXPECT_EQ(parseInt(text, 5), number) << text;
    const std::vector<std::pair<const char*, double>> decimal{
        {"1.5e2;", 150}, {"-.5", -0.5}, {" +0.1", 0.1}, {"7 px", 7}, {"7.px", 7}, {"7f", 7}, {"7e-", 7}, {"7-2.5", 7}};
    for (const auto& [text, number] : decimal)
        EXPECT_EQ(parseNumber(text, 5), number) << text;
    for (const char* text : {".", "infinity", "nan", "+-1", "e5", "a", "1e999"})
        EXPECT_EQ(parseNumber(text, 7), 7) << text;
}

TEST(Picture, survivesBothFormatsAndRefusesDamage) {
    Bitmap bitmap(20, 10);
    for (int x = 0; x < 20; ++x)
        for (int y = 0; y < 10; ++y) {
            uint8_t* pixel = bitmap.at(x, y);
            pixel[0] = uint8_t(x * 12);
            pixel[1] = 100;
            pixel[3] = uint8_t(y * 25 + 5);
        }
    const std::string png = encodePng(bitmap);
    EXPECT_EQ(decodePicture(png)->pixels, bitmap.pixels);
    EXPECT_EQ(pngSize(std::string_view(png).substr(0, 32))->width, 20);
    EXPECT_FALSE(pngSize("\x89PNG and then nothing of the kind, really"));
    std::string huge = png;
    huge.replace(16, 8, std::string("\0\0\x20\0\0\0\x20\0", 8));
    EXPECT_FALSE(pngSize(huge)) << "8192 x 8192: a quarter of a gigabyte";
    EXPECT_FALSE(decodePicture(std::string_view(png).substr(0, png.size() / 2)));

    const std::string jpeg = encodeJpeg(bitmap, 80);
    EXPECT_EQ(decodePicture(jpeg)->width, 20);
    EXPECT_FALSE(decodePicture(std::string_view(jpeg).substr(0, jpeg.size() / 2)));
    EXPECT_FALSE(decodePicture("GIF89a"));

    bitmap.premultiply();
    EXPECT_EQ(int(bitmap.at(10, 4)[0]), (120 * 105 + 127) / 255);
}
