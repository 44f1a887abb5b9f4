#pragma once

#include <string>
#include <vector>

#include "engine/core/Object.h"
#include "engine/data/Record.h"
#include "engine/math/Types.h"

namespace engine {

// The purpose of a colour. Panels name the purpose; the theme defines the colour.
enum class Tone : uint8_t {
  None,
  Panel,
  PanelEdge,
  Header,
  Raised,
  Well,
  Line,
  Shadow,
  Control,
  ControlHover,
  ControlPress,
  ControlEdge,
  Text,
  TextMuted,
  TextFaint,
  Accent,
  AccentHover,
  AccentPress,
  OnAccent,
  AccentSoft,
  Good,
  Warning,
  Danger,
  DangerHover,
  DangerPress,
  Clear,
};
ENUM_NAMES(Tone, None, Panel, PanelEdge, Header, Raised, Well, Line, Shadow, Control, ControlHover, ControlPress,
           ControlEdge, Text, TextMuted, TextFaint, Accent, AccentHover, AccentPress, OnAccent, AccentSoft, Good,
           Warning, Danger, DangerHover, DangerPress, Clear)

// How the target graphic of a control is coloured in each of its states.
enum class ControlLook : uint8_t {
  Custom,  // the colours that the control itself has
  Plain,   // an ordinary button
  Accent,  // the one thing to do next
  Danger,  // destroys something
  Quiet,   // shows itself only under a ray: rows, icons in bars
  Field,   // holds text
  Handle,  // of sliders
  Bar,     // the handles of scroll bars
  Tint,    // for pictures: lighter and darker
};
ENUM_NAMES(ControlLook, Custom, Plain, Accent, Danger, Quiet, Field, Handle, Bar, Tint)

enum class TextKind : uint8_t { Custom, Title, Heading, Body, Strong, Caption, Number };
ENUM_NAMES(TextKind, Custom, Title, Heading, Body, Strong, Caption, Number)

struct ToneColor {
  RECORD(ToneColor, "Color");
  Tone tone = Tone::None;
  Color value;
};

struct LookTones {
  RECORD(LookTones, "Look");
  ControlLook look = ControlLook::Custom;
  Tone normal = Tone::None, highlighted = Tone::None, pressed = Tone::None, selected = Tone::None,
       disabled = Tone::None;
  Tone label = Tone::None;          // of the control's labels; None leaves theirs
  Tone disabledLabel = Tone::None;  // in its place while the control is disabled
};

struct TextForm {
  RECORD(TextForm, "Text");
  TextKind kind = TextKind::Custom;
  float size = 30;  // of the letters' em square, in units
  bool bold = false;
};

// The one set of colours and sizes of all panels, in assets/theme/Theme.xml. Spacing is set in the templates that
// panels are made of.
class Theme {
  RECORD(Theme);

 public:
  static const Theme& Get();  // read when first asked for; a plain one, and an error in the log, if it can't be

  engine::Color Color(Tone tone) const;
  const LookTones& Look(ControlLook look) const;
  const TextForm& Text(TextKind kind) const;

  float distance = 1.5f;  // metres, at which panels are read; sizes below are for it
  float radius = 20;      // of panels, in units as all that follows
  float controlRadius = 12;
  float controlHeight = 72;
  float targetWidth = 96;  // least width of anything to be hit
  float fadeSeconds = 0.1f;

 private:
  std::vector<ToneColor> colors_;
  std::vector<LookTones> looks_;
  std::vector<TextForm> texts_;
  std::vector<engine::Color> byTone_;
};

}  // namespace engine
