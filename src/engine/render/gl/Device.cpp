/*
 * Wraps OpenGL 4.5 behind plain handles and needs its context current from construction to
 * destruction. Data for one frame goes through a ring buffer that stays mapped: Allocate hands out
 * ranges, EndFrame puts a fence behind them, and WaitForOldestFrame makes them free again. The
 * layout, program, textures and draw state set last are remembered, so that repeated calls cost
 * nothing; after other code has used the context, ForgetState has to be called. Depth is reversed
 * throughout: 1 is near and 0 is far.
 */
#include "engine/render/gl/Device.h"

#include <epoxy/gl.h>

#include <mutex>
#include <set>

#include "engine/core/Log.h"
#include "engine/render/UiDrawList.h"
#include "engine/render/Vertex.h"

namespace engine::gpu {

namespace {

// The ring's first size, 32 MiB; Allocate replaces it with a larger one when a single frame needs
// more.
constexpr size_t kStreamBytes = 32 << 20;
constexpr size_t kAlignment = 256;  // enough for every kind of binding
constexpr int kVertexStream = 0, kInstanceStream = 1;

// The first is how the card stores a texture, the other two how the pixels given to WriteTexture
// are laid out.
struct GlFormat {
  GLenum internal, format, type;
};

// Color and Data hold the same bytes, but the card decodes Color from sRGB when a shader reads it.
// Light is handed over as 32-bit floats and stored as 16-bit ones.
GlFormat FormatOf(PixelFormat format) {
  switch (format) {
    case PixelFormat::Color:
      return {GL_SRGB8_ALPHA8, GL_RGBA, GL_UNSIGNED_BYTE};
    case PixelFormat::Data:
      return {GL_RGBA8, GL_RGBA, GL_UNSIGNED_BYTE};
    case PixelFormat::OneChannel:
      return {GL_R8, GL_RED, GL_UNSIGNED_BYTE};
    case PixelFormat::Light:
      return {GL_RGBA16F, GL_RGBA, GL_FLOAT};
    case PixelFormat::Depth:
      return {GL_DEPTH_COMPONENT32F, GL_DEPTH_COMPONENT, GL_FLOAT};
    case PixelFormat::DepthStencil:
      return {GL_DEPTH32F_STENCIL8, GL_DEPTH_STENCIL, GL_FLOAT_32_UNSIGNED_INT_24_8_REV};
  }
  return {};
}

// The order decides where several apply: a cube comes before samples, and samples before layers.
GLenum TargetOf(const TextureDescription& texture) {
  if (texture.isCube) return GL_TEXTURE_CUBE_MAP;
  if (texture.samples > 1) return GL_TEXTURE_2D_MULTISAMPLE;
  return texture.layers > 0 ? GL_TEXTURE_2D_ARRAY : GL_TEXTURE_2D;
}

// Nearer means greater depth, so Less becomes GL_GREATER: a surface at 0.8 passes in front of one
// at 0.3.
GLenum DepthFunction(Compare compare) {  // with near and far swapped
  switch (compare) {
    case Compare::Never:
      return GL_NEVER;
    case Compare::Less:
      return GL_GREATER;
    case Compare::Equal:
      return GL_EQUAL;
    case Compare::LessEqual:
      return GL_GEQUAL;
    case Compare::Greater:
      return GL_LESS;
    case Compare::NotEqual:
      return GL_NOTEQUAL;
    case Compare::GreaterEqual:
      return GL_LEQUAL;
    case Compare::Always:
      return GL_ALWAYS;
  }
  return GL_GEQUAL;
}

void Enable(GLenum feature, bool on) {
  on ? glEnable(feature) : glDisable(feature);
}

void GLAPIENTRY OnMessage(GLenum, GLenum type, GLuint, GLenum severity, GLsizei, const GLchar* text, const void*) {
  if (type != GL_DEBUG_TYPE_ERROR || severity != GL_DEBUG_SEVERITY_HIGH) return;
  // Each message once: a fault in a frame repeats with every frame. Drivers may call from threads of their own.
  constexpr size_t kMostMessages = 200;
  static std::mutex mutex;
  static std::set<std::string> logged;
  const std::lock_guard lock(mutex);
  // The size is tested first, so after 200 different messages neither the set nor the log grows
  // any further.
  if (logged.size() < kMostMessages && logged.emplace(text).second) Log::Error("[Render] {}", text);
}

}  // namespace

Device::Device() {
  glEnable(GL_DEBUG_OUTPUT);
  glDebugMessageCallback(OnMessage, nullptr);
  glGetIntegerv(GL_MAX_TEXTURE_SIZE, &largestTexture_);
  glGetIntegerv(GL_MAX_SAMPLES, &mostSamples_);
  // Mesa's software driver offers it too, but can take minutes for a single picture that way.
  const std::string_view driver = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
  sharpensSlopes_ = epoxy_has_gl_extension("GL_EXT_texture_filter_anisotropic") && !driver.starts_with("llvmpipe");
  CreateStream(kStreamBytes);
  CreateVertexLayouts();
  ForgetState();
}

// Frees only what the device made for itself. Textures, buffers and programs handed to callers are
// theirs to delete.
Device::~Device() {
  for (const Frame& frame : frames_) glDeleteSync(static_cast<GLsync>(frame.fence));
  outgrownStreams_.push_back(stream_);
  glDeleteBuffers(static_cast<GLsizei>(outgrownStreams_.size()), outgrownStreams_.data());
  const Handle layouts[] = {meshLayout_, shapeLayout_, plainLayout_};
  glDeleteVertexArrays(3, layouts);
}

// Marks all remembered state as unknown and sets anew what the rest of the class takes for
// granted. UINT32_MAX stands for unknown because 0 is a real binding, that of nothing.
void Device::ForgetState() {
  boundLayout_ = program_ = UINT32_MAX;
  stateKnown_ = false;
  std::fill(std::begin(textures_), std::end(textures_), UINT32_MAX);
  // The projections give depths from 0 to 1. OpenGL's usual range of -1 to 1 would lose the
  // precision that reversed depth gains.
  glClipControl(GL_LOWER_LEFT, GL_ZERO_TO_ONE);
  glFrontFace(GL_CW);
  // The farthest depth; with the usual 1, nothing drawn afterwards would pass as nearer.
  glClearDepth(0);
  glEnable(GL_PROGRAM_POINT_SIZE);
  glEnable(GL_TEXTURE_CUBE_MAP_SEAMLESS);
  glEnable(GL_FRAMEBUFFER_SRGB);
  glDisable(GL_SCISSOR_TEST);
  // Rows follow each other without gaps. By default OpenGL expects rows at multiples of 4 bytes
  // and would read a one-channel picture 5 wide as having 8 bytes a row.
  glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
  glPixelStorei(GL_PACK_ALIGNMENT, 1);
}

// Buffers ---------------------------------------------------------------------------------------

Handle Device::CreateBuffer(size_t bytes) {
  Handle buffer;
  glCreateBuffers(1, &buffer);
  // The size is fixed for good. The flag is what allows WriteBuffer to change the contents, and 16
  // bytes at least are taken since OpenGL refuses an empty buffer.
  glNamedBufferStorage(buffer, static_cast<GLsizeiptr>(std::max<size_t>(bytes, 16)), nullptr, GL_DYNAMIC_STORAGE_BIT);
  return buffer;
}

void Device::DeleteBuffer(Handle buffer) {
  if (buffer) glDeleteBuffers(1, &buffer);
  // Deleting a buffer also detaches it from the bound layout, so the next draw binds its layout
  // anew.
  boundLayout_ = UINT32_MAX;
}

// The driver keeps the order of commands: draws given before this call still see the old bytes.
void Device::WriteBuffer(Handle buffer, size_t offset, const void* data, size_t bytes) {
  if (bytes) glNamedBufferSubData(buffer, static_cast<GLintptr>(offset), static_cast<GLsizeiptr>(bytes), data);
}

// Within a single buffer the two ranges must not overlap, or OpenGL refuses the copy.
void Device::CopyBuffer(Handle from, size_t fromOffset, Handle to, size_t toOffset, size_t bytes) {
  glCopyNamedBufferSubData(from, to, static_cast<GLintptr>(fromOffset), static_cast<GLintptr>(toOffset),
                           static_cast<GLsizeiptr>(bytes));
}

// Maps the buffer once for its whole life; being coherent, what is written there reaches the card
// without a flush. It overwrites stream_, so the caller has to put the old buffer away first.
void Device::CreateStream(size_t bytes) {
  const GLbitfield access = GL_MAP_WRITE_BIT | GL_MAP_PERSISTENT_BIT | GL_MAP_COHERENT_BIT;
  glCreateBuffers(1, &stream_);
  glNamedBufferStorage(stream_, static_cast<GLsizeiptr>(bytes), nullptr, access);
  streamData_ = static_cast<std::byte*>(glMapNamedBufferRange(stream_, 0, static_cast<GLsizeiptr>(bytes), access));
  streamBytes_ = bytes;
  // Both count all bytes handed out so far and do not wrap; the place in the buffer is the
  // remainder by its size.
  streamHead_ = streamTail_ = 0;
}

// Needs at least one frame in frames_.
void Device::WaitForOldestFrame() {
  const auto fence = static_cast<GLsync>(frames_.front().fence);
  // Waits in rounds of one second. The flush makes sure that the fence itself reaches the card;
  // otherwise the wait might never end. A failed wait also leaves the loop.
  while (glClientWaitSync(fence, GL_SYNC_FLUSH_COMMANDS_BIT, 1'000'000'000) == GL_TIMEOUT_EXPIRED) {
  }
  glDeleteSync(fence);
  // The card has read everything up to here, so Allocate may hand it out again.
  streamTail_ = frames_.front().end;
  frames_.erase(frames_.begin());
}

// Gives memory to write to, for the current frame only: once the card is done with that frame, the
// same bytes are handed out again. It waits for the card only when the ring is full.
Stream Device::Allocate(size_t bytes) {
  // Rounds up to whole steps of 256, which keeps each offset aligned: 300 becomes 512, and 0
  // becomes 256.
  bytes = (std::max<size_t>(bytes, 1) + kAlignment - 1) & ~(kAlignment - 1);
  // The head after this range, with the rest of the buffer skipped if the range does not fit
  // there. In a ring of 1024 with the head at 768, 512 bytes end at 768 + 512 + 256 = 1536, so
  // they start at offset 0.
  const auto endOf = [&] {  // no range crosses the buffer's end
    const size_t place = streamHead_ % streamBytes_;
    return streamHead_ + bytes + (place + bytes > streamBytes_ ? streamBytes_ - place : 0);
  };
  while (!frames_.empty() && endOf() - streamTail_ > streamBytes_) WaitForOldestFrame();
  // No older frame is left to wait for, so the current one alone fills the ring. That also means
  // that no entry of frames_ still counts in the old buffer.
  if (endOf() - streamTail_ > streamBytes_) {
    // Ranges handed out earlier in this frame still point into the old buffer, so it lives on
    // until EndFrame.
    outgrownStreams_.push_back(stream_);
    // A request of 40 MiB in a ring of 32 gives one of 80.
    CreateStream(std::max(streamBytes_, bytes) * 2);
  }
  streamHead_ = endOf();
  const size_t offset = (streamHead_ - bytes) % streamBytes_;
  return {streamData_ + offset, stream_, offset};
}

void Device::EndFrame() {
  // The frame's draws have all been given by now, and OpenGL keeps a deleted buffer's memory until
  // they are done.
  glDeleteBuffers(static_cast<GLsizei>(outgrownStreams_.size()), outgrownStreams_.data());
  outgrownStreams_.clear();
  frames_.push_back({glFenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0), streamHead_});
  // Lets the card lag by three frames at most; with a fourth, the processor waits for the oldest.
  if (frames_.size() > 3) WaitForOldestFrame();
}

// Textures --------------------------------------------------------------------------------------

Handle Device::CreateTexture(const TextureDescription& texture) {
  const GLenum target = TargetOf(texture);
  const GLenum format = FormatOf(texture.format).internal;
  Handle handle;
  glCreateTextures(target, 1, &handle);
  // Multisampled textures have no mip levels and take no filter or wrap settings, so they leave
  // early.
  if (texture.samples > 1) {
    glTextureStorage2DMultisample(handle, texture.samples, format, texture.size.x, texture.size.y, GL_TRUE);
    return handle;
  }
  if (texture.layers > 0) {
    glTextureStorage3D(handle, texture.levels, format, texture.size.x, texture.size.y, texture.layers);
  } else {
    glTextureStorage2D(handle, texture.levels, format, texture.size.x, texture.size.y);
  }
  const GLint wrap = texture.repeats ? GL_REPEAT : GL_CLAMP_TO_EDGE;
  glTextureParameteri(handle, GL_TEXTURE_WRAP_S, wrap);
  glTextureParameteri(handle, GL_TEXTURE_WRAP_T, wrap);
  const GLint large = texture.isSmooth ? GL_LINEAR : GL_NEAREST;
  const GLint small =
      texture.levels > 1 ? (texture.isSmooth ? GL_LINEAR_MIPMAP_LINEAR : GL_NEAREST_MIPMAP_NEAREST) : large;
  glTextureParameteri(handle, GL_TEXTURE_MAG_FILTER, large);
  glTextureParameteri(handle, GL_TEXTURE_MIN_FILTER, small);
  if (texture.levels > 1 && texture.isSmooth && !texture.isCube && sharpensSlopes_)
    glTextureParameterf(handle, GL_TEXTURE_MAX_ANISOTROPY_EXT, 8);
  if (texture.comparesDepth) {
    glTextureParameteri(handle, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
    // A comparison gives 1 where the reference is as near as the stored depth or nearer, since
    // greater is nearer.
    glTextureParameteri(handle, GL_TEXTURE_COMPARE_FUNC, GL_GEQUAL);
  }
  return handle;
}

void Device::DeleteTexture(Handle texture) {
  if (!texture) return;
  glDeleteTextures(1, &texture);
  // OpenGL may give the same number to the next texture, which BindTexture would otherwise take
  // for bound already.
  std::replace(std::begin(textures_), std::end(textures_), texture, UINT32_MAX);
}

void Device::WriteTexture(Handle texture, PixelFormat format, int level, int layer, Int2 corner, Int2 size,
                          const void* pixels) {
  const GlFormat gl = FormatOf(format);
  // A negative layer means a plain texture. For a cube the layer is the face, 0 to 5.
  if (layer >= 0) {
    glTextureSubImage3D(texture, level, corner.x, corner.y, layer, size.x, size.y, 1, gl.format, gl.type, pixels);
  } else {
    glTextureSubImage2D(texture, level, corner.x, corner.y, size.x, size.y, gl.format, gl.type, pixels);
  }
}

void Device::WritePlane(Handle texture, Int2 size, int stride, const uint8_t* values) {
  // The row length counts pixels, and here a pixel is one byte, so the stride fits as it is: with
  // 2048 for a width of 1920, 128 bytes are skipped after each row.
  glPixelStorei(GL_UNPACK_ROW_LENGTH, stride);
  WriteTexture(texture, PixelFormat::OneChannel, 0, -1, {0, 0}, size, values);
  // Left in place, it would skew every later upload whose rows have another length.
  glPixelStorei(GL_UNPACK_ROW_LENGTH, 0);
}

void Device::MakeMipmaps(Handle texture) {
  glGenerateTextureMipmap(texture);
}

// A second texture over the same memory that reads the bytes of the first level without decoding
// sRGB. It needs its own DeleteTexture, and the memory stays until both are gone.
Handle Device::CreateRawView(Handle texture) {
  Handle view;
  // Not glCreateTextures: glTextureView wants a name that has no kind yet.
  glGenTextures(1, &view);
  glTextureView(view, GL_TEXTURE_2D, texture, GL_RGBA8, 0, 1, 0, 1);
  glTextureParameteri(view, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
  glTextureParameteri(view, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
  glTextureParameteri(view, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
  glTextureParameteri(view, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
  return view;
}

// Framebuffers ----------------------------------------------------------------------------------

Handle Device::CreateFramebuffer(Handle color, Handle depth, int layer) {
  Handle framebuffer;
  glCreateFramebuffers(1, &framebuffer);
  const auto attach = [&](GLenum place, Handle texture) {
    // A negative layer attaches the texture as a whole, any other just that layer.
    if (layer >= 0) {
      glNamedFramebufferTextureLayer(framebuffer, place, texture, 0, layer);
    } else {
      glNamedFramebufferTexture(framebuffer, place, texture, 0);
    }
  };
  if (color) {
    attach(GL_COLOR_ATTACHMENT0, color);
  } else {
    // With depth alone, OpenGL has to be told that no colour is written or read.
    glNamedFramebufferDrawBuffer(framebuffer, GL_NONE);
    glNamedFramebufferReadBuffer(framebuffer, GL_NONE);
  }
  if (depth) {
    GLint format = 0;
    // The depth texture itself says whether it has a stencil part, which must be attached along
    // with the depth to be of use.
    glGetTextureLevelParameteriv(depth, 0, GL_TEXTURE_INTERNAL_FORMAT, &format);
    attach(format == GL_DEPTH32F_STENCIL8 ? GL_DEPTH_STENCIL_ATTACHMENT : GL_DEPTH_ATTACHMENT, depth);
  }
  if (glCheckNamedFramebufferStatus(framebuffer, GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE)
    Log::Error("[Render] The graphics driver refuses a picture of this kind");
  return framebuffer;
}

void Device::DeleteFramebuffer(Handle framebuffer) {
  if (framebuffer) glDeleteFramebuffers(1, &framebuffer);
}

// The viewport belongs to the binding, so each change of framebuffer names the part to draw into.
void Device::BindFramebuffer(Handle framebuffer, Int2 corner, Int2 size) {
  glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
  glViewport(corner.x, corner.y, size.x, size.y);
}

// Clears the whole framebuffer, not just the viewport. The write masks hold for clearing too, so a
// draw state that writes no depth would leave the old depth in place; hence they are opened first.
void Device::Clear(bool color, Vec4 value, bool depth) {
  glColorMask(true, true, true, true);
  glDepthMask(true);
  glStencilMask(0xff);
  // The masks no longer match state_, so the next SetState has to set everything.
  stateKnown_ = false;
  glClearColor(value.r, value.g, value.b, value.a);
  glClear((color ? GL_COLOR_BUFFER_BIT : 0) | (depth ? GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT : 0));
}

// Merges the samples of a multisampled picture. Both rectangles have to be equal, as OpenGL does
// not scale while it does so.
void Device::Resolve(Handle from, Handle to, Int2 size) {
  glBlitNamedFramebuffer(from, to, 0, 0, size.x, size.y, 0, 0, size.x, size.y, GL_COLOR_BUFFER_BIT, GL_NEAREST);
}

// OpenGL copies depth only between equal depth formats and without smoothing.
void Device::CopyDepth(Handle from, Handle to, Int2 size) {
  glBlitNamedFramebuffer(from, to, 0, 0, size.x, size.y, 0, 0, size.x, size.y, GL_DEPTH_BUFFER_BIT, GL_NEAREST);
}

// Waits until the card has finished drawing the picture. Gives four bytes a pixel, the bottom row
// first.
std::vector<uint8_t> Device::ReadPixels(Handle framebuffer, Int2 corner, Int2 size) {
  std::vector<uint8_t> pixels(static_cast<size_t>(size.x) * size.y * 4);
  glBindFramebuffer(GL_READ_FRAMEBUFFER, framebuffer);
  glDisable(GL_FRAMEBUFFER_SRGB);  // the bytes as they are
  glReadPixels(corner.x, corner.y, size.x, size.y, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
  glEnable(GL_FRAMEBUFFER_SRGB);
  return pixels;
}

// Reading without waiting -----------------------------------------------------------------------

Handle Device::CreateReadBuffer(size_t bytes, std::byte*& mapped) {
  // The buffer stays mapped until it is deleted, and so does `mapped`. The client flag asks the
  // driver for memory that the processor reads quickly.
  const GLbitfield access = GL_MAP_READ_BIT | GL_MAP_WRITE_BIT | GL_MAP_PERSISTENT_BIT | GL_MAP_COHERENT_BIT;
  Handle buffer;
  glCreateBuffers(1, &buffer);
  glNamedBufferStorage(buffer, static_cast<GLsizeiptr>(bytes), nullptr, access | GL_CLIENT_STORAGE_BIT);
  mapped = static_cast<std::byte*>(glMapNamedBufferRange(buffer, 0, static_cast<GLsizeiptr>(bytes), access));
  return buffer;
}

// Only starts the copy: the mapped bytes may be read once HasPassed says so for the fence, which
// the caller then deletes. The buffer needs size.x * size.y * 4 bytes.
Fence Device::ReadPixelsInto(Handle buffer, Handle framebuffer, Int2 size) {
  glBindFramebuffer(GL_READ_FRAMEBUFFER, framebuffer);
  glBindBuffer(GL_PIXEL_PACK_BUFFER, buffer);
  glDisable(GL_FRAMEBUFFER_SRGB);
  // With a pack buffer bound, the pointer is an offset into it, so null means its beginning.
  glReadPixels(0, 0, size.x, size.y, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
  glEnable(GL_FRAMEBUFFER_SRGB);
  // Otherwise ReadPixels would write into this buffer instead of its vector.
  glBindBuffer(GL_PIXEL_PACK_BUFFER, 0);
  return glFenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0);
}

// Asks without waiting. Anything but a timeout counts as passed, even a failed wait, so callers do
// not ask forever.
bool Device::HasPassed(Fence fence) {
  return glClientWaitSync(static_cast<GLsync>(fence), GL_SYNC_FLUSH_COMMANDS_BIT, 0) != GL_TIMEOUT_EXPIRED;
}

void Device::DeleteFence(Fence fence) {
  if (fence) glDeleteSync(static_cast<GLsync>(fence));
}

// Programs --------------------------------------------------------------------------------------

namespace {

// Returns 0 on failure and appends the driver's log to `fault`, so that the faults of several
// shaders add up. The length is passed along, so the source needs no closing zero.
GLuint Compile(GLenum kind, std::string_view source, std::string& fault) {
  const GLuint shader = glCreateShader(kind);
  const char* text = source.data();
  const auto length = static_cast<GLint>(source.size());
  glShaderSource(shader, 1, &text, &length);
  glCompileShader(shader);
  GLint good = 0;
  glGetShaderiv(shader, GL_COMPILE_STATUS, &good);
  if (good) return shader;
  char log[4096] = "";
  glGetShaderInfoLog(shader, sizeof log, nullptr, log);
  fault += log;
  glDeleteShader(shader);
  return 0;
}

// Takes over the shaders and deletes them in any case. It links only while `fault` is empty, so
// callers must pass an empty one in.
GLuint Link(std::span<const GLuint> shaders, std::string& fault) {
  const GLuint program = glCreateProgram();
  for (GLuint shader : shaders) glAttachShader(program, shader);
  if (fault.empty()) {
    glLinkProgram(program);
    GLint good = 0;
    glGetProgramiv(program, GL_LINK_STATUS, &good);
    if (!good) {
      char log[4096] = "";
      glGetProgramInfoLog(program, sizeof log, nullptr, log);
      // Some text is needed even if the driver gives none, because an empty fault means success
      // below.
      fault += log[0] ? log : "the program does not link";
    }
  }
  // A shader that is attached lives on until its program goes.
  for (GLuint shader : shaders) glDeleteShader(shader);
  if (fault.empty()) return program;
  glDeleteProgram(program);
  return 0;
}

}  // namespace

Handle Device::CreateProgram(std::string_view vertex, std::string_view fragment, std::string& fault) {
  // Both are compiled even if the first fails, in this order, so one attempt shows the faults of
  // both.
  const GLuint shaders[] = {Compile(GL_VERTEX_SHADER, vertex, fault), Compile(GL_FRAGMENT_SHADER, fragment, fault)};
  return Link(shaders, fault);
}

Handle Device::CreateComputeProgram(std::string_view source, std::string& fault) {
  const GLuint shaders[] = {Compile(GL_COMPUTE_SHADER, source, fault)};
  return Link(shaders, fault);
}

void Device::DeleteProgram(Handle program) {
  if (program) glDeleteProgram(program);
  // A new program may get the same number, and UseProgram would then skip binding it.
  program_ = UINT32_MAX;
}

void Device::UseProgram(Handle program) {
  if (program == program_) return;
  glUseProgram(program);
  program_ = program;
}

// Drawing ---------------------------------------------------------------------------------------

void Device::SetState(const DrawState& state) {
  if (stateKnown_ && state == state_) return;
  Enable(GL_BLEND, state.blend != Blend::Off);
  // Colours come already multiplied by their alpha: red 0.5 with alpha 0.5 over white gives 0.5 +
  // 0.5 = 1 for red and 0.5 for green.
  glBlendFunc(GL_ONE, state.blend == Blend::Add ? GL_ONE : GL_ONE_MINUS_SRC_ALPHA);
  Enable(GL_CULL_FACE, state.cull != Cull::Nothing);
  glCullFace(state.cull == Cull::Front ? GL_FRONT : GL_BACK);
  // Stays on even where everything passes, since OpenGL writes no depth while the test is off.
  glEnable(GL_DEPTH_TEST);
  glDepthFunc(DepthFunction(state.depthTest));
  glDepthMask(state.writesDepth);
  glColorMask(state.writesColor, state.writesColor, state.writesColor, state.writesColor);
  Enable(GL_STENCIL_TEST, state.stencil != Stencil::Off);
  // Mark sets the lowest stencil bit wherever a fragment passes the depth test. The other use
  // changes nothing and draws only where that bit is not set.
  glStencilMask(state.stencil == Stencil::Mark ? 1 : 0);
  glStencilFunc(state.stencil == Stencil::Mark ? GL_ALWAYS : GL_NOTEQUAL, 1, 1);
  glStencilOp(GL_KEEP, GL_KEEP, GL_REPLACE);
  Enable(GL_POLYGON_OFFSET_FILL, state.slopedBias);
  // Has an effect only while the feature is on. With reversed depth, a negative offset moves a
  // surface away from the viewer, and more so the steeper it is.
  glPolygonOffset(-1.5f, -2);
  state_ = state;
  stateKnown_ = true;
}

// The unit is an index into textures_ and has to stay below its length.
void Device::BindTexture(int unit, Handle texture) {
  if (textures_[unit] == texture) return;
  glBindTextureUnit(static_cast<GLuint>(unit), texture);
  textures_[unit] = texture;
}

// OpenGL wants aligned offsets here, which ranges from Allocate have.
void Device::BindUniforms(int slot, const Stream& stream, size_t bytes) {
  glBindBufferRange(GL_UNIFORM_BUFFER, static_cast<GLuint>(slot), stream.buffer, static_cast<GLintptr>(stream.offset),
                    static_cast<GLsizeiptr>(bytes));
}

void Device::BindStorage(int slot, const Stream& stream, size_t bytes) {
  glBindBufferRange(GL_SHADER_STORAGE_BUFFER, static_cast<GLuint>(slot), stream.buffer,
                    static_cast<GLintptr>(stream.offset), static_cast<GLsizeiptr>(bytes));
}

void Device::BindStorage(int slot, Handle buffer) {
  glBindBufferBase(GL_SHADER_STORAGE_BUFFER, static_cast<GLuint>(slot), buffer);
}

void Device::CreateVertexLayouts() {
  const auto attribute = [](Handle layout, GLuint place, int count, GLenum type, size_t offset) {
    glEnableVertexArrayAttrib(layout, place);
    // All but floats are scaled: a colour byte of 255 reaches the shader as 1, a packed direction
    // as -1 to 1.
    glVertexArrayAttribFormat(layout, place, count, type, type != GL_FLOAT, static_cast<GLuint>(offset));
    glVertexArrayAttribBinding(layout, place, kVertexStream);
  };
  // For attributes that the shader reads as whole numbers, which the other call would turn into
  // floats.
  const auto numbers = [](Handle layout, GLuint place, int count, size_t offset, GLuint stream) {
    glEnableVertexArrayAttrib(layout, place);
    glVertexArrayAttribIFormat(layout, place, count, GL_UNSIGNED_INT, static_cast<GLuint>(offset));
    glVertexArrayAttribBinding(layout, place, stream);
  };
  glCreateVertexArrays(1, &meshLayout_);
  attribute(meshLayout_, 0, 3, GL_FLOAT, offsetof(Vertex, position));
  // The packed format demands four parts; the fourth is the two-bit sign.
  attribute(meshLayout_, 1, 4, GL_INT_2_10_10_10_REV, offsetof(Vertex, normal));
  attribute(meshLayout_, 2, 4, GL_INT_2_10_10_10_REV, offsetof(Vertex, tangent));
  attribute(meshLayout_, 3, 2, GL_FLOAT, offsetof(Vertex, uv));
  attribute(meshLayout_, 4, 4, GL_UNSIGNED_BYTE, offsetof(Vertex, color));
  numbers(meshLayout_, 5, 2, 0, kInstanceStream);
  // Moves on once for each instance instead of each vertex.
  glVertexArrayBindingDivisor(meshLayout_, kInstanceStream, 1);

  glCreateVertexArrays(1, &shapeLayout_);
  attribute(shapeLayout_, 0, 3, GL_FLOAT, offsetof(UiVertex, position));
  attribute(shapeLayout_, 1, 2, GL_FLOAT, offsetof(UiVertex, uv));
  attribute(shapeLayout_, 2, 4, GL_UNSIGNED_BYTE, offsetof(UiVertex, color));
  numbers(shapeLayout_, 3, 1, offsetof(UiVertex, style), kVertexStream);
  numbers(shapeLayout_, 4, 2, 0, kInstanceStream);
  glVertexArrayBindingDivisor(shapeLayout_, kInstanceStream, 1);

  // Has no attributes, but the core profile draws nothing unless some layout is bound.
  glCreateVertexArrays(1, &plainLayout_);
}

void Device::BindArrays(Handle layout, Handle vertices, size_t vertexBytes, Handle indices, const Stream& instances) {
  if (boundLayout_ != layout) glBindVertexArray(layout);
  boundLayout_ = layout;
  // The buffers are set with each call, even for a bound layout, as the instances lie elsewhere in
  // the ring each time.
  glVertexArrayVertexBuffer(layout, kVertexStream, vertices, 0, static_cast<GLsizei>(vertexBytes));
  glVertexArrayVertexBuffer(layout, kInstanceStream, instances.buffer, static_cast<GLintptr>(instances.offset),
                            2 * sizeof(uint32_t));
  glVertexArrayElementBuffer(layout, indices);
}

void Device::BindMeshes(Handle vertices, Handle indices, const Stream& instances) {
  BindArrays(meshLayout_, vertices, sizeof(Vertex), indices, instances);
}

void Device::BindShapes(Handle vertices, Handle indices, const Stream& instances) {
  BindArrays(shapeLayout_, vertices, sizeof(UiVertex), indices, instances);
}

void Device::DrawMany(Topology topology, const Stream& commands, size_t first, size_t count) {
  if (count == 0) return;
  // In the order of Topology's values, which index it.
  static constexpr GLenum kModes[] = {GL_TRIANGLES, GL_LINES, GL_POINTS};
  glBindBuffer(GL_DRAW_INDIRECT_BUFFER, commands.buffer);
  // The commands come from the bound buffer, so the pointer is an offset in bytes. The closing 0
  // says that they lie without gaps, so DrawCommand has to be exactly OpenGL's five 32-bit
  // numbers.
  glMultiDrawElementsIndirect(kModes[static_cast<int>(topology)], GL_UNSIGNED_INT,
                              reinterpret_cast<const void*>(commands.offset + first * sizeof(DrawCommand)),
                              static_cast<GLsizei>(count), 0);
}

// Not part of DrawState, so whoever turns it off has to turn it on again.
void Device::SetColorEncoding(bool on) {
  Enable(GL_FRAMEBUFFER_SRGB, on);
}

void Device::DrawPlain(int vertexCount) {
  if (boundLayout_ != plainLayout_) glBindVertexArray(plainLayout_);
  boundLayout_ = plainLayout_;
  glDrawArrays(GL_TRIANGLES, 0, vertexCount);
}

void Device::Dispatch(int groups) {
  if (groups == 0) return;
  glDispatchCompute(static_cast<GLuint>(groups), 1, 1);
  // Lets later storage reads, buffer writes and copies see what the program wrote; without it they
  // could meet the old bytes.
  glMemoryBarrier(GL_SHADER_STORAGE_BARRIER_BIT | GL_BUFFER_UPDATE_BARRIER_BIT);
}

}  // namespace engine::gpu
