/*
 * Wraps an SDL window with its graphics context and turns SDL's events into the engine's
 * WindowEvents. Open builds everything step by step and gives up at the first step that fails;
 * TakeEvents then drains SDL's queue through Translate. Points are fractions of the window with y
 * upwards, and while the mouse is held they all stay where the cursor was hidden.
 */
#include "engine/app/Window.h"

#include <SDL2/SDL.h>

#include "engine/render/GraphicsContext.h"

namespace engine {

// Undoes what Open has begun: it is made only after the video subsystem has started, and its
// window stays null if creation fails.
struct Window::Sdl {
  SDL_Window* window = nullptr;
  ~Sdl() {
    if (window) SDL_DestroyWindow(window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
  }
};

namespace {

// Takes the middle of the unit square at x, y and turns y upwards: in a window of 100 by 50, the
// corner 0, 0 gives (0.005, 0.99). Mouse events count in window units, not in pixels as Size does.
Vec2 PlaceOf(SDL_Window* window, int x, int y) {
  int width = 1, height = 1;
  SDL_GetWindowSize(window, &width, &height);
  return {(float(x) + 0.5f) / float(width), 1 - (float(y) + 0.5f) / float(height)};
}

int ButtonOf(uint8_t button) {
  switch (button) {
    case SDL_BUTTON_LEFT:
      return WindowEvent::kLeft;
    case SDL_BUTTON_MIDDLE:
      return WindowEvent::kMiddle;
    case SDL_BUTTON_RIGHT:
      return WindowEvent::kRight;
    default:
      return 0;
  }
}

WindowEvent KeyEvent(const SDL_KeyboardEvent& key) {
  return {.kind = key.type == SDL_KEYDOWN ? WindowEvent::Kind::KeyDown : WindowEvent::Kind::KeyUp,
          .text = SDL_GetScancodeName(key.keysym.scancode),
          .shift = (key.keysym.mod & KMOD_SHIFT) != 0,
          .control = (key.keysym.mod & KMOD_CTRL) != 0};
}

// The wanted size, or as much of it as the screen has room for beside the window's frame.
Int2 FittedToScreen(Int2 size) {
  constexpr float kMostOfScreen = 0.92f;
  SDL_Rect screen;
  if (SDL_GetDisplayUsableBounds(0, &screen) != 0 || screen.w < 1 || screen.h < 1) return size;
  const Vec2 room = Vec2(screen.w, screen.h) * kMostOfScreen / Vec2(size);
  // One factor for both sides keeps the proportions, and the 1 prevents enlarging: 1920 by 1080 on
  // a usable 1600 by 900 shrinks by 0.767 to about 1472 by 828.
  return Int2(Vec2(size) * std::min({1.0f, room.x, room.y}));
}

void Translate(SDL_Window* window, const SDL_Event& event, std::vector<WindowEvent>& events) {
  using Kind = WindowEvent::Kind;
  switch (event.type) {
    // SDL sends this too when its last window is closed, so the window's own close event needs no
    // case.
    case SDL_QUIT:
      events.push_back({.kind = Kind::CloseAsked});
      break;
    case SDL_WINDOWEVENT:
      if (event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED) events.push_back({.kind = Kind::FocusGained});
      if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) events.push_back({.kind = Kind::FocusLost});
      break;
    case SDL_MOUSEMOTION:
      // SDL's y grows downwards, so the movement is negated to agree with PlaceOf.
      events.push_back({.kind = Kind::MouseMoved,
                        .point = PlaceOf(window, event.motion.x, event.motion.y),
                        .movement = Vec2(event.motion.xrel, -event.motion.yrel)});
      break;
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
      if (int button = ButtonOf(event.button.button))
        events.push_back({.kind = event.type == SDL_MOUSEBUTTONDOWN ? Kind::MouseDown : Kind::MouseUp,
                          .point = PlaceOf(window, event.button.x, event.button.y),
                          .button = button});
      break;
    case SDL_MOUSEWHEEL:
      events.push_back({.kind = Kind::Wheel, .movement = Vec2(event.wheel.preciseX, event.wheel.preciseY)});
      break;
    case SDL_KEYDOWN:
    case SDL_KEYUP:
      events.push_back(KeyEvent(event.key));
      break;
    case SDL_TEXTINPUT:
      events.push_back({.kind = Kind::Text, .text = event.text.text});
      break;
    default:
      break;
  }
}

}  // namespace

std::unique_ptr<Window> Window::Open(const std::string& title, Int2 size, std::string& fault) {
  // Set before the subsystem starts, which is when SDL would install its handlers for SIGINT and
  // SIGTERM and turn these into SDL_QUIT.
  SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
  SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");
  if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) {
    fault = fmt::format("there is no display ({})", SDL_GetError());
    return nullptr;
  }
  std::unique_ptr<Window> window(new Window);
  window->sdl_ = std::make_unique<Sdl>();
  std::string_view driver = SDL_GetCurrentVideoDriver();
  // These drivers start without an error but show nothing on a screen.
  if (driver == "offscreen" || driver == "dummy") {
    fault = "there is no display";
    return nullptr;
  }
  size = FittedToScreen(size);
  GraphicsContext::PrepareWindow();
  window->sdl_->window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, size.x, size.y,
                                          SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
  if (!window->sdl_->window) {
    fault = fmt::format("the window can't be opened: {}", SDL_GetError());
    return nullptr;
  }
  window->graphics_ = GraphicsContext::CreateForWindow(window->sdl_->window, fault);
  if (!window->graphics_) return nullptr;
  SDL_StartTextInput();
  return window;
}

// Defined here, where Sdl is complete. Members go in reverse order, so a context that was not
// taken is destroyed before its window.
Window::~Window() = default;

std::vector<WindowEvent> Window::TakeEvents() {
  std::vector<WindowEvent> events;
  SDL_Event event;
  while (SDL_PollEvent(&event)) Translate(sdl_->window, event, events);
  if (heldAt_)
    for (WindowEvent& each : events) each.point = PlaceOf(sdl_->window, heldAt_->x, heldAt_->y);
  return events;
}

Int2 Window::Size() const {
  Int2 size{1};
  SDL_GL_GetDrawableSize(sdl_->window, &size.x, &size.y);
  return size;
}

bool Window::IsFullscreen() const {
  return SDL_GetWindowFlags(sdl_->window) & SDL_WINDOW_FULLSCREEN_DESKTOP;
}
void Window::SetFullscreen(bool on) {
  SDL_SetWindowFullscreen(sdl_->window, on ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
}

void Window::HoldMouse(bool on) {
  // A second call with true would otherwise overwrite the place to return to.
  if (on == heldAt_.has_value()) return;
  if (on) {
    heldAt_.emplace();
    SDL_GetMouseState(&heldAt_->x, &heldAt_->y);
    SDL_SetRelativeMouseMode(SDL_TRUE);
    return;
  }
  // The warp moves the visible cursor only outside relative mode, so that ends first.
  SDL_SetRelativeMouseMode(SDL_FALSE);
  SDL_WarpMouseInWindow(sdl_->window, heldAt_->x, heldAt_->y);
  heldAt_.reset();
}

std::string Window::ReadClipboard() {
  char* text = SDL_GetClipboardText();
  // SDL's buffer belongs to the caller and must be freed; null becomes an empty string.
  std::string copy = text ? text : "";
  SDL_free(text);
  return copy;
}

void Window::WriteClipboard(const std::string& text) {
  SDL_SetClipboardText(text.c_str());
}

}  // namespace engine
