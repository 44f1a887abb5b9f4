/*
 * Checks that images survive encoding and decoding, and that a header claiming huge dimensions is
 * refused with a fault text.
 */
#include <gmock/gmock.h>

#include "engine/render/Image.h"

namespace engine {
namespace {

TEST(ImageTest, KeepsItsPixelsInAFile) {
  Image image(3, 2, {10, 20, 30, 255});
  image.At(2, 1) = {200, 100, 50, 128};
  const Image read = Image::Decode(image.EncodePng());
  ASSERT_EQ(read.Width(), 3);
  EXPECT_TRUE(std::equal(read.Pixels().begin(), read.Pixels().end(), image.Pixels().begin(), image.Pixels().end()));
  // JPEG loses detail and has no alpha, so its pixels are not compared.
  EXPECT_EQ(Image::Decode(image.EncodeJpeg()).Width(), 3);
}

// A small file must not take the machine's memory.
TEST(ImageTest, RefusesFilesThatUnpackToGigabytes) {
  std::vector<uint8_t> png = Image(2, 2).EncodePng(), jpeg = Image(2, 2).EncodeJpeg();
  png[16 + 1] = png[20 + 1] = 1;  // 65,538 pixels each way
  const uint8_t frame[] = {0xFF, 0xC0};
  auto size = std::search(jpeg.begin(), jpeg.end(), frame, frame + 2) + 5;
  // Height and width lie side by side in the frame header, two bytes each, and both become 65,535.
  std::fill(size, size + 4, 0xFF);
  std::vector<uint8_t> bmp(60), tga(60);
  // Both sizes are stored low byte first, so a 1 in the third byte means 65,536.
  bmp[0] = 'B', bmp[1] = 'M', bmp[20] = bmp[24] = 1;
  tga[2] = 10, tga[13] = tga[15] = 0xFF, tga[16] = 32;
  for (auto& file : {png, jpeg, bmp, tga}) {
    std::string fault;
    EXPECT_TRUE(Image::Decode(file, &fault).IsEmpty());
    EXPECT_EQ(fault, "the picture is too large");
  }
}

}  // namespace
}  // namespace engine
