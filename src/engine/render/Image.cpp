#include "engine/render/Image.h"

#include <SDL2/SDL.h>
#include <SDL2/SDL_image.h>

#include <fstream>

#include "engine/core/Log.h"

namespace engine {

namespace {

// Larger pictures are taken for damaged data.
constexpr int64_t kMostPixels = int64_t{1} << 29;

struct FreeSurface {
  void operator()(SDL_Surface* surface) const { SDL_FreeSurface(surface); }
};
using Surface = std::unique_ptr<SDL_Surface, FreeSurface>;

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
    if (to.place + size * count > to.bytes->size()) to.bytes->resize(to.place + size * count);
    std::memcpy(to.bytes->data() + to.place, data, size * count);
    to.place += size * count;
    return count;
  };
  stream->close = [](SDL_RWops* rw) {
    SDL_FreeRW(rw);
    return 0;
  };
  const int result = write(Wrap(image).get(), stream);
  SDL_RWclose(stream);
  if (result != 0) bytes.clear();
  return bytes;
}

Image FromSurface(Surface surface, std::string* fault) {
  const auto fail = [&](std::string why) {
    if (fault) *fault = std::move(why);
    return Image();
  };
  if (!surface) return fail(IMG_GetError());
  if (int64_t{surface->w} * surface->h > kMostPixels) return fail("the picture is too large");
  Surface converted(SDL_ConvertSurfaceFormat(surface.get(), SDL_PIXELFORMAT_RGBA32, 0));
  if (!converted) return fail(SDL_GetError());
  std::vector<Color32> pixels(static_cast<size_t>(converted->w) * converted->h);
  for (int y = 0; y < converted->h; ++y)
    std::memcpy(&pixels[static_cast<size_t>(y) * converted->w],
                static_cast<const uint8_t*>(converted->pixels) + static_cast<size_t>(y) * converted->pitch,
                static_cast<size_t>(converted->w) * 4);
  return {converted->w, converted->h, std::move(pixels)};
}

}  // namespace

Image::Image(int width, int height, Color32 fill)
    : Image(width, height, std::vector<Color32>(size_t(width) * height, fill)) {}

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
  if (bytes.empty() || bytes.size() > INT32_MAX) {
    if (fault) *fault = bytes.empty() ? "there is no data" : "there is too much data";
    return {};
  }
  const auto open = [&] { return SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size())); };
  Surface surface(IMG_Load_RW(open(), 1));
  if (!surface) {  // TGA files do not begin with a mark
    const std::string why = IMG_GetError();
    surface.reset(IMG_LoadTyped_RW(open(), 1, "TGA"));
    if (!surface) IMG_SetError("%s", why.c_str());
  }
  return FromSurface(std::move(surface), fault);
}

std::vector<uint8_t> Image::EncodePng() const {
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
  stream.close();
  return !bytes.empty() && stream.good();
}

}  // namespace engine
