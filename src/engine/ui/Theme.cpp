#include "engine/ui/Theme.h"

#include <charconv>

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

bool FromText(std::string_view text, HexColor& value) {
  if (!text.starts_with('#') || (text.size() != 7 && text.size() != 9)) return false;
  uint8_t parts[4] = {0, 0, 0, 255};
  for (size_t i = 0; i * 2 + 1 < text.size(); ++i) {
    const char* from = text.data() + 1 + i * 2;
    if (std::from_chars(from, from + 2, parts[i], 16).ptr != from + 2) return false;
  }
  value.color = {parts[0] / 255.0f, parts[1] / 255.0f, parts[2] / 255.0f, parts[3] / 255.0f};
  return true;
}

void AppendText(std::string& text, const HexColor& value) {
  const Color& color = value.color;
  text += '#';
  for (float part : {color.r, color.g, color.b, color.a})
    text += fmt::format("{:02X}", static_cast<int>(glm::clamp(part, 0.0f, 1.0f) * 255 + 0.5f));
}

const Theme& Theme::Get() {
  static const Theme theme = [] {
    Theme read;
    try {
      read = ReadXmlFile<Theme>(Assets::Folder() / "theme/Theme.xml");
    } catch (const std::exception& fault) {
      Log::Error("[Interface] The theme can't be read, panels look plain: {}", fault.what());
    }
    read.byTone_.assign(static_cast<size_t>(Tone::Clear) + 1, {0.25f, 0.28f, 0.32f, 1});
    for (Tone light : {Tone::None, Tone::Text, Tone::TextMuted, Tone::TextFaint, Tone::Accent})
      read.byTone_[static_cast<size_t>(light)] = {1, 1, 1, 1};
    for (Tone hovered : {Tone::ControlHover, Tone::PanelEdge, Tone::ControlEdge, Tone::Line})
      read.byTone_[static_cast<size_t>(hovered)] = {0.4f, 0.44f, 0.5f, 1};
    for (Tone dark : {Tone::Panel, Tone::Well, Tone::OnAccent})
      read.byTone_[static_cast<size_t>(dark)] = {0.1f, 0.12f, 0.14f, 1};
    read.byTone_.back() = {1, 1, 1, 0};
    for (const ToneColor& color : read.colors_) read.byTone_[static_cast<size_t>(color.tone)] = color.value.color;
    return read;
  }();
  return theme;
}

Color Theme::Color(Tone tone) const {
  return byTone_[static_cast<size_t>(tone)];
}

const LookTones& Theme::Look(ControlLook look) const {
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
