#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/devices/WindowEvent.h"

namespace engine {

class GraphicsContext;

// The program's window, with mouse, keyboard and clipboard. One at a time; main thread.
class Window {
 public:
  // None without a display, or when the graphics driver lacks something; `fault` then says which.
  static std::unique_ptr<Window> Open(const std::string& title, Int2 size, std::string& fault);
  ~Window();
  Window(const Window&) = delete;
  Window& operator=(const Window&) = delete;

  // For the renderer, which must be destroyed before the window.
  std::unique_ptr<GraphicsContext> TakeGraphics() { return std::move(graphics_); }

  std::vector<WindowEvent> TakeEvents();
  Int2 Size() const;  // pixels
  bool IsFullscreen() const;
  void SetFullscreen(bool on);
  void HoldMouse(bool on);  // hides the cursor, which then moves without limits; afterwards it is back in its place

  static std::string ReadClipboard();
  static void WriteClipboard(const std::string& text);

 private:
  Window() = default;
  struct Sdl;
  std::optional<Int2> heldAt_;  // where the cursor was when it was hidden
  std::unique_ptr<Sdl> sdl_;
  std::unique_ptr<GraphicsContext> graphics_;
};

}  // namespace engine
