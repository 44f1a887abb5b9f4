/*
 * Decodes PNG, JPEG, BMP and TGA data into RGBA pixels with SDL_image, and encodes pixels as PNG
 * or JPEG. Load reads a file and hands it to Decode, which finds the format, checks the size
 * stated in the header and only then lets the library unpack it; FromSurface copies the result
 * out. Encoding goes the other way: Wrap lends the pixels to SDL, and Encode collects the output
 * in memory. Failure gives an empty image, with the reason in `fault` if the caller passed one, or
 * an empty byte list.
 */
#include "engine/render/Image.h"

#include <SDL2/SDL.h>
#include <SDL2/SDL_image.h>

#include <fstream>

#include "engine/core/Log.h"

namespace engine {

namespace {

// Larger pictures are taken for damaged data.
constexpr int64_t kMostPixels = int64_t{1} << 27;

// Reads numbers that may lie beyond the end, as 0.
class Header {
 public:
  explicit Header(std::span<const uint8_t> bytes) : bytes_(bytes) {}
  // Reading past the end gives 0, so the functions below can look up fixed places in files that
  // are cut short.
  int64_t Byte(size_t at) const { return at < bytes_.size() ? bytes_[at] : 0; }
  int64_t Big16(size_t at) const { return Byte(at) << 8 | Byte(at + 1); }
  int64_t Little16(size_t at) const { return Byte(at + 1) << 8 | Byte(at); }
  int64_t Big32(size_t at) const { return Big16(at) << 16 | Big16(at + 2); }
  int64_t Little32(size_t at) const { return Little16(at + 2) << 16 | Little16(at); }
  size_t Size() const { return bytes_.size(); }

 private:
  std::span<const uint8_t> bytes_;
};

int64_t JpegPixels(const Header& header) {
  // Walks from segment to segment behind the two opening bytes. The stated length counts its own
  // two bytes but not the marker: a segment at 2 with length 16 leads to 20. Even a length of 0
  // moves on by 2, so the loop ends.
  for (size_t at = 2; at + 9 < header.Size(); at += 2 + static_cast<size_t>(header.Big16(at + 2))) {
    const int64_t marker = header.Byte(at + 1);
    // C0 to CF begin a frame, except for C4, C8 and CC. Height and width follow the length and one
    // byte of precision.
    const bool isFrame = marker >= 0xC0 && marker <= 0xCF && marker != 0xC4 && marker != 0xC8 && marker != 0xCC;
    if (isFrame) return header.Big16(at + 5) * header.Big16(at + 7);
  }
  // No frame found: 0 passes the size check, and the decoder judges the data.
  return 0;
}

enum class Format { Png, Jpeg, Bmp, Tga };

Format FormatOf(const Header& header) {
  if (header.Big32(0) == 0x89504E47) return Format::Png;
  if (header.Big16(0) == 0xFFD8) return Format::Jpeg;
  // Anything unknown is therefore tried as TGA, and its decoder reports the fault.
  return header.Big16(0) == 0x424D ? Format::Bmp : Format::Tga;  // TGA files do not begin with a mark
}

// The size in the file's header, checked before decoding: a few bytes may unpack to gigabytes.
int64_t StatedPixels(const Header& header, Format format) {
  switch (format) {
    case Format::Png:
      return header.Big32(16) * header.Big32(20);
    case Format::Jpeg:
      return JpegPixels(header);
    case Format::Bmp:
      // A BMP with rows from the top down states a negative height, so the number is read as
      // signed and its sign dropped.
      return header.Little32(18) * std::abs(static_cast<int32_t>(header.Little32(22)));
    case Format::Tga:
      return header.Little16(12) * header.Little16(14);
  }
  return 0;
}

struct FreeSurface {
  void operator()(SDL_Surface* surface) const { SDL_FreeSurface(surface); }
};
using Surface = std::unique_ptr<SDL_Surface, FreeSurface>;

// The surface borrows the pixels, so the image must outlive it; freeing the surface leaves them
// alone.
Surface Wrap(const Image& image) {
  return Surface(SDL_CreateRGBSurfaceWithFormatFrom(const_cast<Color32*>(image.Pixels().data()), image.Width(),
                                                    image.Height(), 32, image.Width() * 4, SDL_PIXELFORMAT_RGBA32));
}

// A growing memory block that SDL writes to.
std::vector<uint8_t> Encode(const Image& image, const std::function<int(SDL_Surface*, SDL_RWops*)>& write) {
  std::vector<uint8_t> bytes;
  if (image.IsEmpty()) return bytes;
  struct Target {
    std::vector<uint8_t>* bytes;
    // Where the next write begins, which after a seek may be before the end.
    size_t place;
  } target{&bytes, 0};
  SDL_RWops* stream = SDL_AllocRW();
  stream->type = SDL_RWOPS_UNKNOWN;
  stream->hidden.unknown.data1 = &target;
  stream->size = [](SDL_RWops* rw) {
    return static_cast<Sint64>(static_cast<Target*>(rw->hidden.unknown.data1)->bytes->size());
  };
  stream->seek = [](SDL_RWops* rw, Sint64 offset, int from) {
    auto& to = *static_cast<Target*>(rw->hidden.unknown.data1);
    const auto base = from == RW_SEEK_SET ? 0 : from == RW_SEEK_CUR ? to.place : to.bytes->size();
    to.place = static_cast<size_t>(static_cast<Sint64>(base) + offset);
    return static_cast<Sint64>(to.place);
  };
  stream->read = [](SDL_RWops*, void*, size_t, size_t) { return size_t{0}; };
  stream->write = [](SDL_RWops* rw, const void* data, size_t size, size_t count) {
    auto& to = *static_cast<Target*>(rw->hidden.unknown.data1);
    // Grows only when the write reaches past the end. After 100 bytes, a seek to 10 and a write of
    // 4, the size is still 100.
    if (to.place + size * count > to.bytes->size()) to.bytes->resize(to.place + size * count);
    std::memcpy(to.bytes->data() + to.place, data, size * count);
    to.place += size * count;
    return count;
  };
  stream->close = [](SDL_RWops* rw) {
    // Frees just the stream; `target` and the bytes belong to Encode.
    SDL_FreeRW(rw);
    return 0;
  };
  const int result = write(Wrap(image).get(), stream);
  SDL_RWclose(stream);
  // A failed writer may have left part of a file, which must not pass for a picture.
  if (result != 0) bytes.clear();
  return bytes;
}

Image FromSurface(Surface surface, std::string* fault) {
  const auto fail = [&](std::string why) {
    if (fault) *fault = std::move(why);
    return Image();
  };
  if (!surface) return fail(IMG_GetError());
  // SDL's own conversion is slow: the two usual formats do without it.
  const bool isRgb = surface->format->format == SDL_PIXELFORMAT_RGB24 && !SDL_HasColorKey(surface.get());
  // RGB pictures with a colour key come here too, since the key has to become alpha. reset frees
  // the old surface after the new one is made.
  if (!isRgb && surface->format->format != SDL_PIXELFORMAT_RGBA32)
    surface.reset(SDL_ConvertSurfaceFormat(surface.get(), SDL_PIXELFORMAT_RGBA32, 0));
  if (!surface) return fail(SDL_GetError());
  const auto width = static_cast<size_t>(surface->w);
  std::vector<Color32> pixels(width * surface->h);
  for (int y = 0; y < surface->h; ++y) {
    // Rows may be padded, so each start comes from the pitch: 5 RGB pixels take 15 bytes, but the
    // pitch may be 16.
    const uint8_t* from = static_cast<const uint8_t*>(surface->pixels) + static_cast<size_t>(y) * surface->pitch;
    Color32* to = pixels.data() + y * width;
    if (isRgb)
      for (size_t x = 0; x < width; ++x, from += 3) to[x] = {from[0], from[1], from[2], 255};
    else
      std::memcpy(to, from, width * sizeof(Color32));
  }
  return {surface->w, surface->h, std::move(pixels)};
}

}  // namespace

Image::Image(int width, int height, Color32 fill)
    : Image(width, height, std::vector<Color32>(size_t(width) * height, fill)) {}

// The pixels lie row by row, and there must be exactly width * height of them.
Image::Image(int width, int height, std::vector<Color32> pixels)
    : width_(width), height_(height), pixels_(std::move(pixels)) {
  assert(pixels_.size() == static_cast<size_t>(width) * height);
}

Image Image::Load(const std::filesystem::path& file, std::string* fault) {
  std::ifstream stream(file, std::ios::binary);
  const std::vector<uint8_t> bytes((std::istreambuf_iterator<char>(stream)), {});
  if (!stream.is_open() || bytes.empty()) {
    if (fault) *fault = stream.is_open() ? "the file is empty" : "the file can't be opened";
    return {};
  }
  return Decode(bytes, fault);
}

Image Image::Decode(std::span<const uint8_t> bytes, std::string* fault) {
  // SDL takes the size as an int, hence the upper limit.
  if (bytes.empty() || bytes.size() > INT32_MAX) {
    if (fault) *fault = bytes.empty() ? "there is no data" : "there is too much data";
    return {};
  }
  const Header header(bytes);
  const Format format = FormatOf(header);
  // The limit of 2^27 pixels means 512 MB at four bytes each.
  if (StatedPixels(header, format) > kMostPixels) {
    if (fault) *fault = "the picture is too large";
    return {};
  }
  // In the order of Format, whose value is the index.
  const char* const names[] = {"PNG", "JPG", "BMP", "TGA"};
  SDL_RWops* stream = SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size()));
  // Naming the type makes the library use the decoder for the header that was checked. The 1 lets
  // it close the stream, which reads from `bytes` without a copy.
  Surface surface(IMG_LoadTyped_RW(stream, 1, names[static_cast<int>(format)]));
  return FromSurface(std::move(surface), fault);
}

std::vector<uint8_t> Image::EncodePng() const {
  // The 0 leaves the stream open, because Encode closes it.
  return Encode(*this, [](SDL_Surface* surface, SDL_RWops* stream) { return IMG_SavePNG_RW(surface, stream, 0); });
}

std::vector<uint8_t> Image::EncodeJpeg(int quality) const {
  return Encode(*this,
                [=](SDL_Surface* surface, SDL_RWops* stream) { return IMG_SaveJPG_RW(surface, stream, 0, quality); });
}

bool Image::SavePng(const std::filesystem::path& file) const {
  const std::vector<uint8_t> bytes = EncodePng();
  std::ofstream stream(file, std::ios::binary);
  stream.write(reinterpret_cast<const char*>(bytes.data()), static_cast<std::streamsize>(bytes.size()));
  // Closing writes out what is still buffered, so a full disk shows up in good(). An empty image
  // returns false but leaves an empty file behind.
  stream.close();
  return !bytes.empty() && stream.good();
}

}  // namespace engine
