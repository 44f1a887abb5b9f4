#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/Types.h"

// The graphics card, as the renderer sees it. OpenGL itself stays in this folder's sources, so that
// another back end can take their place.
namespace engine::gpu {

using Handle = uint32_t;  // 0: none
using Fence = void*;      // marks a point in the commands given to the card

enum class PixelFormat : uint8_t { Color, Data, OneChannel, Light, Depth, DepthStencil };  // Light: floats

struct TextureDescription {
  Int2 size{1};
  PixelFormat format = PixelFormat::Color;
  int levels = 1;
  int samples = 1;
  int layers = 0;  // above 0: an array
  bool isCube = false;
  bool repeats = false;
  bool isSmooth = true;
  bool comparesDepth = false;  // read as the share of samples that are lit
};

enum class Topology : uint8_t { Triangles, Lines, Points };
enum class Blend : uint8_t { Off, Premultiplied, Add };
enum class Cull : uint8_t { Nothing, Front, Back };
// Numbered as material properties give them. Depth grows towards the viewer here: the device turns
// "less" into what that needs.
enum class Compare : uint8_t { Never = 1, Less, Equal, LessEqual, Greater, NotEqual, GreaterEqual, Always };
enum class Stencil : uint8_t { Off, Mark, OutsideMarks };

struct DrawState {
  Blend blend = Blend::Off;
  Cull cull = Cull::Back;
  Compare depthTest = Compare::LessEqual;
  Stencil stencil = Stencil::Off;
  bool writesDepth = true;
  bool writesColor = true;
  bool slopedBias = false;  // pushes surfaces away a little, for shadows
  friend bool operator==(const DrawState&, const DrawState&) = default;
};

// As the card reads it.
struct DrawCommand {
  uint32_t indexCount;
  uint32_t instanceCount;
  uint32_t firstIndex;
  int32_t baseVertex;
  uint32_t firstInstance;
};

// A range of the memory that is written anew in each frame.
struct Stream {
  std::byte* data = nullptr;  // write only, in order
  Handle buffer = 0;
  size_t offset = 0;
};

class Device {
 public:
  Device();  // with the context current
  ~Device();
  Device(const Device&) = delete;

  // Buffers -----------------------------------------------------------------------------------
  Handle CreateBuffer(size_t bytes);
  void DeleteBuffer(Handle buffer);
  void WriteBuffer(Handle buffer, size_t offset, const void* data, size_t bytes);
  void CopyBuffer(Handle from, size_t fromOffset, Handle to, size_t toOffset, size_t bytes);

  // Memory until the frame's end, aligned so that it can be bound.
  Stream Allocate(size_t bytes);
  void EndFrame();

  // Textures ----------------------------------------------------------------------------------
  Handle CreateTexture(const TextureDescription& description);
  void DeleteTexture(Handle texture);
  // Rows from the bottom up.
  void WriteTexture(Handle texture, PixelFormat format, int level, int layer, Int2 corner, Int2 size,
                    const void* pixels);
  // A whole texture of one channel, from rows that begin `stride` bytes apart.
  void WritePlane(Handle texture, Int2 size, int stride, const uint8_t* values);
  void MakeMipmaps(Handle texture);
  int LargestTexture() const { return largestTexture_; }
  int MostSamples() const { return mostSamples_; }
  // The same pixels, read without conversion from sRGB to linear light. Deleted like a texture.
  Handle CreateRawView(Handle texture);

  // Framebuffers ------------------------------------------------------------------------------
  Handle CreateFramebuffer(Handle color, Handle depth, int layer = -1);
  void DeleteFramebuffer(Handle framebuffer);
  void BindFramebuffer(Handle framebuffer, Int2 corner, Int2 size);  // 0: the window
  void Clear(bool color, Vec4 value, bool depth);
  void Resolve(Handle from, Handle to, Int2 size);
  void CopyDepth(Handle from, Handle to, Int2 size);
  std::vector<uint8_t> ReadPixels(Handle framebuffer, Int2 corner, Int2 size);  // RGBA as stored, bottom row first

  // Reading without waiting -------------------------------------------------------------------
  // `mapped` stays readable, on any thread, until the buffer is deleted.
  Handle CreateReadBuffer(size_t bytes, std::byte*& mapped);
  // Like ReadPixels; the pixels are in the buffer once the fence has passed.
  Fence ReadPixelsInto(Handle buffer, Handle framebuffer, Int2 size);
  bool HasPassed(Fence fence);
  void DeleteFence(Fence fence);

  // Programs ----------------------------------------------------------------------------------
  Handle CreateProgram(std::string_view vertex, std::string_view fragment, std::string& fault);
  Handle CreateComputeProgram(std::string_view source, std::string& fault);
  void DeleteProgram(Handle program);
  void UseProgram(Handle program);

  // Drawing -----------------------------------------------------------------------------------
  void SetState(const DrawState& state);
  void BindTexture(int unit, Handle texture);
  void BindUniforms(int slot, const Stream& stream, size_t bytes);
  void BindStorage(int slot, const Stream& stream, size_t bytes);
  void BindStorage(int slot, Handle buffer);

  // Vertices are those of engine::Vertex, instances two 32-bit numbers.
  void BindMeshes(Handle vertices, Handle indices, const Stream& instances);
  // Vertices are those of engine::UiVertex.
  void BindShapes(Handle vertices, Handle indices, const Stream& instances);
  void DrawMany(Topology topology, const Stream& commands, size_t first, size_t count);
  void DrawPlain(int vertexCount);  // triangles without any arrays
  void Dispatch(int groups);        // later draws see what it wrote
  // Whether the linear light that shaders write is converted to sRGB. Off: it is stored unchanged.
  void SetColorEncoding(bool on);
  // After code outside has used the context.
  void ForgetState();

 private:
  void CreateVertexLayouts();
  struct Frame {
    void* fence;
    size_t end;  // of its part of the stream
  };
  void CreateStream(size_t bytes);
  void WaitForOldestFrame();
  void BindArrays(Handle layout, Handle vertices, size_t vertexBytes, Handle indices, const Stream& instances);

  Handle stream_ = 0;
  std::byte* streamData_ = nullptr;
  size_t streamBytes_ = 0;
  size_t streamHead_ = 0;  // never wraps: the offset is the remainder by the buffer's size
  size_t streamTail_ = 0;  // everything before it has been read by the card
  std::vector<Frame> frames_;
  std::vector<Handle> outgrownStreams_;  // still written to in this frame

  Handle meshLayout_ = 0;
  Handle shapeLayout_ = 0;
  Handle plainLayout_ = 0;
  Handle boundLayout_ = UINT32_MAX;
  Handle program_ = UINT32_MAX;
  DrawState state_;
  bool stateKnown_ = false;
  Handle textures_[16] = {};
  int largestTexture_ = 0;
  int mostSamples_ = 1;
  bool sharpensSlopes_ = false;  // by anisotropic filtering
};

}  // namespace engine::gpu
