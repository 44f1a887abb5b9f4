#pragma once

#include <cstdint>
#include <memory>
#include <string>

namespace engine {

// The OpenGL 4.5 context that everything is drawn with; made on the main thread and current there
// for its whole life. One at a time.
class GraphicsContext {
 public:
  // Both return none when the driver lacks something; `fault` then names it and says what to do.
  static std::unique_ptr<GraphicsContext> CreateOffscreen(std::string& fault);  // needs no display
  // For an SDL_Window* made with the flags SDL_WINDOW_OPENGL and, before it, PrepareWindow.
  static std::unique_ptr<GraphicsContext> CreateForWindow(void* sdlWindow, std::string& fault);
  static void PrepareWindow();  // sets the attributes that SDL must know before it makes the window

  virtual ~GraphicsContext() = default;
  virtual bool HasWindow() const = 0;
  virtual void ShowFrame() = 0;                // swaps the window's buffers
  virtual void SetWaitForScreen(bool on) = 0;  // a headset sets the pace itself: off
  virtual void MakeCurrent() const = 0;        // after calls of libraries that may leave another context, or none

  // What a headset's runtime needs to share the context. Null where it does not apply.
  struct Handles {
    enum class Kind { Glx, Egl } kind = Kind::Egl;
    void* display = nullptr;         // Display* or EGLDisplay
    void* config = nullptr;          // GLXFBConfig or EGLConfig
    void* context = nullptr;         // GLXContext or EGLContext
    uintptr_t drawable = 0;          // GLXDrawable
    uint32_t visual = 0;             // GLX visual id
    void* getProcAddress = nullptr;  // eglGetProcAddress
  };
  virtual Handles NativeHandles() const = 0;

  struct Card {
    std::string vendor, name, version;
    int memoryMegabytes = 0;  // 0: the driver does not tell
  };
  virtual const Card& GraphicsCard() const = 0;
};

}  // namespace engine
