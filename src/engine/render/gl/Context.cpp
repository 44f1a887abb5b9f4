/*
 * Opens an OpenGL 4.5 core context, either through EGL without a window or through SDL for one,
 * and turns it down with a readable fault if it lacks what the renderer needs. The two factories
 * build the object, call Open and drop it on failure, so the destructors have to cope with a
 * context that is only half open. Open makes the context current before FindLack and DescribeCard,
 * which ask whichever context is current. PrepareWindow has to run before the SDL window is
 * created, since SDL reads these attributes then.
 */
#include <epoxy/egl.h>
#include <epoxy/gl.h>
#include <epoxy/glx.h>
#include <SDL2/SDL.h>

#include "engine/core/Log.h"
#include "engine/render/GraphicsContext.h"

namespace engine {

namespace {

constexpr const char* kDriverHelp =
    "Install the graphics card's current driver, or, to draw without a card, Mesa's software driver "
    "(Debian package libgl1-mesa-dri).";

// Names the first thing that the current context lacks; empty when it will do.
std::string FindLack() {
  // Ten times the major version plus the minor one: 45 is OpenGL 4.5.
  const int version = epoxy_gl_version();
  if (version < 45) {
    const auto* name = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    return fmt::format("The graphics driver ({}) offers OpenGL {}.{}; 4.5 is needed. {}", name ? name : "unknown",
                       version / 10, version % 10, kDriverHelp);
  }
  // Asked separately, because OpenGL 4.5 allows a driver to offer no storage buffers at all in
  // vertex shaders.
  GLint blocks = 0;
  glGetIntegerv(GL_MAX_VERTEX_SHADER_STORAGE_BLOCKS, &blocks);
  if (blocks < 4) {
    return fmt::format("The graphics driver ({}) lets vertex shaders read {} storage buffers; 4 are needed. {}",
                       reinterpret_cast<const char*>(glGetString(GL_RENDERER)), blocks, kDriverHelp);
  }
  return {};
}

GraphicsContext::Card DescribeCard() {
  const auto text = [](GLenum what) {
    const auto* value = reinterpret_cast<const char*>(glGetString(what));
    // A std::string must not be made from null, which glGetString returns on an error.
    return std::string(value ? value : "");
  };
  GraphicsContext::Card card{text(GL_VENDOR), text(GL_RENDERER), text(GL_VERSION)};
  // Both extensions answer in kilobytes, so 8388608 becomes 8192. The first tells the card's own
  // memory, the second what is free at the moment. With neither, the card's default stays.
  if (epoxy_has_gl_extension("GL_NVX_gpu_memory_info")) {
    GLint kilobytes = 0;
    glGetIntegerv(GL_GPU_MEMORY_INFO_DEDICATED_VIDMEM_NVX, &kilobytes);
    card.memoryMegabytes = kilobytes / 1024;
  } else if (epoxy_has_gl_extension("GL_ATI_meminfo")) {
    // The query writes four numbers, so the array needs room for all of them; the first is the
    // total that is free.
    GLint kilobytes[4] = {};
    glGetIntegerv(GL_TEXTURE_FREE_MEMORY_ATI, kilobytes);
    card.memoryMegabytes = kilobytes[0] / 1024;
  }
  return card;
}

// A context without any surface: there is no default picture to draw into, only framebuffers. Each
// handle starts as EGL's value for none, from which the destructor tells how far Open came.
class OffscreenContext : public GraphicsContext {
 public:
  bool Open(std::string& fault) {
    if (!OpenDisplay()) {
      fault = fmt::format("No graphics driver could be opened without a display. {}", kDriverHelp);
      return false;
    }
    const EGLint configuration[] = {EGL_SURFACE_TYPE, EGL_PBUFFER_BIT, EGL_RENDERABLE_TYPE, EGL_OPENGL_BIT, EGL_NONE};
    EGLint count = 0;
    // Finding no configuration is not the end: some drivers make a context without one, and for
    // the others eglCreateContext fails below.
    if (!eglChooseConfig(display_, configuration, &config_, 1, &count) || count == 0) config_ = EGL_NO_CONFIG_KHR;
    const EGLint attributes[] = {
        EGL_CONTEXT_MAJOR_VERSION,           4,       EGL_CONTEXT_MINOR_VERSION, 5, EGL_CONTEXT_OPENGL_PROFILE_MASK,
        EGL_CONTEXT_OPENGL_CORE_PROFILE_BIT, EGL_NONE};
    // EGL makes contexts for OpenGL ES unless told otherwise, so this comes before
    // eglCreateContext.
    eglBindAPI(EGL_OPENGL_API);
    context_ = eglCreateContext(display_, config_, EGL_NO_CONTEXT, attributes);
    if (context_ == EGL_NO_CONTEXT) {
      fault = fmt::format("The graphics driver ({}) does not offer OpenGL 4.5. {}",
                          eglQueryString(display_, EGL_VENDOR), kDriverHelp);
      return false;
    }
    // Drawing without a surface is optional for drivers, hence a fault of its own.
    if (!eglMakeCurrent(display_, EGL_NO_SURFACE, EGL_NO_SURFACE, context_)) {
      fault = fmt::format("The graphics driver can't draw without a window. {}", kDriverHelp);
      return false;
    }
    fault = FindLack();
    if (fault.empty()) card_ = DescribeCard();
    return fault.empty();
  }

  ~OffscreenContext() override {
    // Without a display nothing was created, and the calls below would have nothing to work on.
    if (display_ == EGL_NO_DISPLAY) return;
    // Let go of first, since EGL puts off destroying a context while it is current.
    eglMakeCurrent(display_, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
    if (context_ != EGL_NO_CONTEXT) eglDestroyContext(display_, context_);
    eglTerminate(display_);
  }

  bool HasWindow() const override { return false; }
  // There is nothing to swap; this hands the commands to the driver without waiting for them.
  void ShowFrame() override { glFlush(); }
  void SetWaitForScreen(bool) override {}
  void MakeCurrent() const override {
    if (eglGetCurrentContext() != context_) eglMakeCurrent(display_, EGL_NO_SURFACE, EGL_NO_SURFACE, context_);
  }
  Handles NativeHandles() const override {
    return {Handles::Kind::Egl, display_, config_, context_, 0, 0, reinterpret_cast<void*>(eglGetProcAddress)};
  }
  const Card& GraphicsCard() const override { return card_; }

 private:
  // Stores the display only once it is initialized, so a stored display is one that the destructor
  // has to terminate.
  bool TryDisplay(EGLDisplay display) {
    if (display == EGL_NO_DISPLAY || !eglInitialize(display, nullptr, nullptr)) return false;
    display_ = display;
    return true;
  }

  // Tries Mesa's platform without surfaces, then the first of up to eight devices that
  // initializes, and last the default display. The first two need no display server. Their
  // extensions belong to EGL itself rather than to a display, so they are asked for with
  // EGL_NO_DISPLAY.
  bool OpenDisplay() {
    if (epoxy_has_egl_extension(EGL_NO_DISPLAY, "EGL_MESA_platform_surfaceless") &&
        TryDisplay(eglGetPlatformDisplayEXT(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr)))
      return true;
    if (epoxy_has_egl_extension(EGL_NO_DISPLAY, "EGL_EXT_device_enumeration")) {
      EGLDeviceEXT devices[8];
      EGLint count = 0;
      eglQueryDevicesEXT(8, devices, &count);
      for (EGLint i = 0; i < count; ++i)
        if (TryDisplay(eglGetPlatformDisplayEXT(EGL_PLATFORM_DEVICE_EXT, devices[i], nullptr))) return true;
    }
    return TryDisplay(eglGetDisplay(EGL_DEFAULT_DISPLAY));
  }

  EGLDisplay display_ = EGL_NO_DISPLAY;
  EGLConfig config_ = nullptr;
  EGLContext context_ = EGL_NO_CONTEXT;
  Card card_;
};

// Borrows the window, which has to outlive this object, as showing a frame and making the context
// current both use it.
class WindowContext : public GraphicsContext {
 public:
  explicit WindowContext(SDL_Window* window) : window_(window) {}

  bool Open(std::string& fault) {
    // SDL also makes the new context current, which the queries below rely on.
    context_ = SDL_GL_CreateContext(window_);
    if (!context_) {
      fault = fmt::format("The graphics driver does not offer OpenGL 4.5 ({}). {}", SDL_GetError(), kDriverHelp);
      return false;
    }
    fault = FindLack();
    // The context exists by now; the destructor deletes it when the factory drops this object.
    if (!fault.empty()) return false;
    card_ = DescribeCard();
    return true;
  }

  ~WindowContext() override {
    if (context_) SDL_GL_DeleteContext(context_);
  }

  bool HasWindow() const override { return true; }
  void ShowFrame() override { SDL_GL_SwapWindow(window_); }
  // SDL applies the interval to the current context, so this one has to be current.
  void SetWaitForScreen(bool on) override { SDL_GL_SetSwapInterval(on ? 1 : 0); }
  const Card& GraphicsCard() const override { return card_; }

  void MakeCurrent() const override {
    // GLX or EGL is asked directly, since code that switches contexts without SDL leaves SDL's own
    // record out of date.
    const void* current = UsesGlx() ? static_cast<void*>(glXGetCurrentContext()) : eglGetCurrentContext();
    if (current == context_) return;
    SDL_GL_MakeCurrent(window_, nullptr);  // SDL skips a call for the context that it made current last
    SDL_GL_MakeCurrent(window_, context_);
  }

  // Describes the context that is current, not necessarily context_, so MakeCurrent belongs before
  // it.
  Handles NativeHandles() const override {
    if (!UsesGlx()) {
      const EGLDisplay display = eglGetCurrentDisplay();
      EGLint id = 0, count = 0;
      eglQueryContext(display, eglGetCurrentContext(), EGL_CONFIG_ID, &id);
      // SDL does not hand out the configuration, so it is looked up by its number, which fits one
      // configuration only.
      const EGLint attributes[] = {EGL_CONFIG_ID, id, EGL_NONE};
      EGLConfig config = nullptr;
      eglChooseConfig(display, attributes, &config, 1, &count);
      return {Handles::Kind::Egl,
              display,
              config,
              eglGetCurrentContext(),
              0,
              0,
              reinterpret_cast<void*>(eglGetProcAddress)};
    }
    Display* display = glXGetCurrentDisplay();
    int id = 0;
    glXQueryContext(display, glXGetCurrentContext(), GLX_FBCONFIG_ID, &id);
    const int attributes[] = {GLX_FBCONFIG_ID, id, None};
    int count = 0;
    GLXFBConfig* configs = glXChooseFBConfig(display, DefaultScreen(display), attributes, &count);
    Handles handles{Handles::Kind::Glx, display, count > 0 ? configs[0] : nullptr, glXGetCurrentContext(),
                    glXGetCurrentDrawable()};
    // A configuration may have no visual; the handle's visual then keeps its default.
    if (count > 0) {
      if (XVisualInfo* visual = glXGetVisualFromFBConfig(display, configs[0])) {
        handles.visual = static_cast<uint32_t>(visual->visualid);
        XFree(visual);
      }
    }
    // Frees only the list. The configuration taken from it belongs to the display and stays
    // usable.
    if (configs) XFree(configs);
    return handles;
  }

 private:
  // On X11 SDL uses GLX unless the hint forces EGL; with other video drivers, such as Wayland, the
  // code takes the context for one of EGL.
  static bool UsesGlx() {
    const char* driver = SDL_GetCurrentVideoDriver();
    return driver && std::string_view(driver) == "x11" && !SDL_GetHintBoolean(SDL_HINT_VIDEO_X11_FORCE_EGL, SDL_FALSE);
  }

  SDL_Window* window_;
  SDL_GLContext context_ = nullptr;
  Card card_;
};

}  // namespace

std::unique_ptr<GraphicsContext> GraphicsContext::CreateOffscreen(std::string& fault) {
  auto context = std::make_unique<OffscreenContext>();
  if (!context->Open(fault)) return nullptr;
  return context;
}

std::unique_ptr<GraphicsContext> GraphicsContext::CreateForWindow(void* sdlWindow, std::string& fault) {
  auto context = std::make_unique<WindowContext>(static_cast<SDL_Window*>(sdlWindow));
  if (!context->Open(fault)) return nullptr;
  return context;
}

// Asks for the same version and profile as the offscreen context does.
void GraphicsContext::PrepareWindow() {
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 4);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 5);
  SDL_GL_SetAttribute(SDL_GL_DOUBLEBUFFER, 1);
  // A minimum of zero bits: the window's own picture needs no depth.
  SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
}

}  // namespace engine
