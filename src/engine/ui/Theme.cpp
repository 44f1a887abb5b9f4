/*
 * Reads the theme once from its XML file and answers lookups of colours by tone, control tones by
 * look and text forms by kind. Get() fills byTone_ with built-in colours first and lays those of
 * the file over them. Looks and text forms are searched for at each call, with a plain one when
 * the theme has none.
 */
#include "engine/ui/Theme.h"

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "engine/data/Xml.h"
#include "engine/scene/Assets.h"

namespace engine {

FIELDS(ToneColor, FIELD(tone).Attr(), FIELD(value).Attr())
FIELDS(LookTones, FIELD(look).Attr(), FIELD(normal).Attr(), FIELD(highlighted).Attr(), FIELD(pressed).Attr(),
       FIELD(selected).Attr(), FIELD(disabled).Attr(), FIELD(label).Attr(), FIELD(disabledLabel).Attr())
FIELDS(TextForm, FIELD(kind).Attr(), FIELD(size).Attr(), FIELD(bold).Attr())
FIELDS(Theme, FIELD(distance), FIELD(radius), FIELD(controlRadius), FIELD(controlHeight), FIELD(targetWidth),
       FIELD(fadeSeconds), FIELD(colors_), FIELD(looks_), FIELD(texts_))

const Theme& Theme::Get() {
  // Built at the first call and kept until the program ends, so later changes to the file aren't
  // seen.
  static const Theme theme = [] {
    Theme read;
    try {
      read = ReadXmlFile<Theme>(Assets::Folder() / "theme/Theme.xml");
    } catch (const std::exception& fault) {
      // The fault is only logged: read keeps its defaults, and the colours below still apply.
      Log::Error("[Interface] The theme can't be read, panels look plain: {}", fault.what());
    }
    // The size relies on Clear being the last tone; Color() indexes without a check.
    read.byTone_.assign(static_cast<size_t>(Tone::Clear) + 1, {0.25f, 0.28f, 0.32f, 1});
    for (Tone light : {Tone::None, Tone::Text, Tone::TextMuted, Tone::TextFaint, Tone::Accent})
      read.byTone_[static_cast<size_t>(light)] = {1, 1, 1, 1};
    for (Tone hovered : {Tone::ControlHover, Tone::PanelEdge, Tone::ControlEdge, Tone::Line})
      read.byTone_[static_cast<size_t>(hovered)] = {0.4f, 0.44f, 0.5f, 1};
    for (Tone dark : {Tone::Panel, Tone::Well, Tone::OnAccent})
      read.byTone_[static_cast<size_t>(dark)] = {0.1f, 0.12f, 0.14f, 1};
    // The last entry is Clear: white without any opacity.
    read.byTone_.back() = {1, 1, 1, 0};
    // Has to come last, or the built-in colours would hide the file's. If a tone is listed twice,
    // the later one holds.
    for (const ToneColor& color : read.colors_) read.byTone_[static_cast<size_t>(color.tone)] = color.value;
    return read;
  }();
  return theme;
}

Color Theme::Color(Tone tone) const {
  return byTone_[static_cast<size_t>(tone)];
}

const LookTones& Theme::Look(ControlLook look) const {
  // Static, because a reference to it is returned.
  static const LookTones plain{.normal = Tone::Control,
                               .highlighted = Tone::ControlHover,
                               .pressed = Tone::ControlPress,
                               .selected = Tone::Control,
                               .disabled = Tone::Control};
  for (const LookTones& tones : looks_)
    if (tones.look == look) return tones;
  return plain;
}

const TextForm& Theme::Text(TextKind kind) const {
  static const TextForm plain;
  for (const TextForm& form : texts_)
    if (form.kind == kind) return form;
  return plain;
}

}  // namespace engine
