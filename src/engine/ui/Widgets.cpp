#include "engine/ui/Widgets.h"

namespace engine::widgets {
namespace {

constexpr float kBox = 44;  // of toggles and slider handles

const Theme& Look() {
  return Theme::Get();
}

UiImage& AddImage(SceneObject& object, Tone tone, float radius = 0) {
  auto* image = object.Add<UiImage>();
  if (tone != Tone::None) image->SetTone(tone);
  image->SetRadius(radius);
  return *image;
}

LayoutElement& SetRoom(SceneObject& object, Vec2 minimum, Vec2 flexible = Vec2(-1)) {
  auto* element = object.GetOrAdd<LayoutElement>();
  element->SetMinimum(minimum);
  element->SetPreferred(minimum);
  element->SetFlexible(flexible);
  return *element;
}

SceneObject& MakeBox(SceneObject& parent, std::string name, float size) {
  SceneObject& box = MakeObject(std::move(name), &parent);
  SetRoom(box, Vec2(size));
  return box;
}

Toggle& MakeMarked(SceneObject& parent, std::string text, bool isOn, float radius, float markInset, bool hasCheck) {
  SceneObject& object = MakeObject(text, &parent);
  AddImage(object, Tone::None, Look().controlRadius);
  auto* toggle = object.Add<Toggle>();
  toggle->SetLook(ControlLook::Quiet);
  SetRoom(object, {Look().targetWidth, Look().controlHeight});
  object.Get<LayoutElement>()->SetPreferred(Vec2(-1));
  auto* row = object.Add<HorizontalLayout>();
  row->SetPadding({14, 20, 8, 8});
  row->SetSpacing(16);
  row->SetChildAlignment(Align::Left);

  SceneObject& box = MakeBox(object, "Box", kBox);
  UiImage& ground = AddImage(box, Tone::Well, radius);
  ground.SetBorder(3, Tone::TextFaint);
  SceneObject& mark = MakeObject("Mark", &box);
  RectOf(mark).Stretch(markInset, markInset, markInset, markInset);
  UiImage& filled = AddImage(mark, Tone::Accent, std::max(0.0f, radius - markInset));
  if (hasCheck) {
    // As dark as the ground: it shows on the filled mark only.
    UiImage& check = MakeIcon(box, "check", kBox * 0.8f, Tone::Well);
    RectOf(check.Owner()).Stretch(4, 4, 4, 4);
    check.Owner().Get<LayoutElement>()->SetIgnored(true);
  }
  UiText& label = MakeText(object, std::move(text));
  toggle->AddLabel(label);
  toggle->SetMark(&filled);
  toggle->SetOnQuietly(isOn);
  return *toggle;
}

}  // namespace

SceneObject& MakeObject(std::string name, SceneObject* parent) {
  SceneObject* object = World::Get().Create(std::move(name), parent);
  if (parent) object->SetLayer(parent->Layer());
  RectOf(*object).Stretch();
  return *object;
}

Canvas& MakeCanvas(std::string name, Vec2 size, SceneObject* parent) {
  SceneObject* object = World::Get().Create(std::move(name), parent);
  RectOf(*object).SetSize(size);
  return *object->Add<Canvas>();
}

SceneObject& MakePanel(SceneObject& parent) {
  SceneObject& shadow = MakeObject("Shadow", &parent);
  RectOf(shadow).Stretch(8, 8, 20, -8);
  UiImage& dark = AddImage(shadow, Tone::Shadow, Look().radius);
  dark.SetSoftness(28);
  dark.SetTakesPointer(false);
  SceneObject& ground = MakeObject("Ground", &parent);
  AddImage(ground, Tone::Panel, Look().radius).SetBorder(Look().border, Tone::PanelEdge);
  for (SceneObject* part : {&shadow, &ground}) part->Add<LayoutElement>()->SetIgnored(true);
  return ground;
}

VerticalLayout& MakeColumn(SceneObject& parent, float spacing, Margins padding) {
  auto* column = MakeObject("Column", &parent).Add<VerticalLayout>();
  column->SetSpacing(spacing);
  column->SetPadding(padding);
  column->SetExpands(true, false);
  return *column;
}

HorizontalLayout& MakeRow(SceneObject& parent, float spacing, Margins padding) {
  auto* row = MakeObject("Row", &parent).Add<HorizontalLayout>();
  row->SetSpacing(spacing);
  row->SetPadding(padding);
  row->SetChildAlignment(Align::Left);
  return *row;
}

SceneObject& MakeLine(SceneObject& parent) {
  SceneObject& line = MakeObject("Line", &parent);
  AddImage(line, Tone::Line).SetTakesPointer(false);
  SetRoom(line, {0, 2}, {1, -1});
  return line;
}

UiText& MakeText(SceneObject& parent, std::string text, TextKind kind, Align alignment) {
  auto* made = MakeObject("Text", &parent).Add<UiText>();
  made->SetKind(kind);
  made->SetAlignment(alignment);
  made->SetText(std::move(text));
  return *made;
}

UiImage& MakeIcon(SceneObject& parent, std::string_view name, float size, Tone tone) {
  UiImage& icon = AddImage(MakeBox(parent, "Icon", size), tone);
  icon.SetSprite(Sprite::Icon(name));
  icon.SetTakesPointer(false);
  return icon;
}

// Controls --------------------------------------------------------------------------------------

Button& MakeButton(SceneObject& parent, std::string text, ControlLook look, std::string_view icon) {
  SceneObject& object = MakeObject(text, &parent);
  AddImage(object, Tone::None, Look().controlRadius);
  auto* button = object.Add<Button>();
  button->SetLook(look);
  auto* row = object.Add<HorizontalLayout>();
  row->SetPadding({28, 28, 8, 8});
  row->SetSpacing(14);
  row->SetChildAlignment(Align::Centre);
  auto* element = object.Add<LayoutElement>();
  element->SetMinimum({Look().targetWidth, Look().controlHeight});
  const Tone tone = look == ControlLook::Accent ? Tone::OnAccent : Tone::Text;
  if (!icon.empty()) button->AddLabel(MakeIcon(object, icon, 40, tone));
  if (!text.empty()) {
    UiText& label = MakeText(object, std::move(text), TextKind::Strong, Align::Centre);
    label.SetTone(tone);
    label.SetWraps(false);
    button->AddLabel(label);
  }
  return *button;
}

Button& MakeIconButton(SceneObject& parent, std::string_view icon, ControlLook look) {
  Button& button = MakeButton(parent, {}, look, icon);
  button.Owner().SetName(std::string(icon));
  return button;
}

Toggle& MakeToggle(SceneObject& parent, std::string text, bool isOn) {
  return MakeMarked(parent, std::move(text), isOn, 10, 0, true);
}

Toggle& MakeRadio(SceneObject& parent, std::string text, ToggleGroup& group, bool isOn) {
  Toggle& toggle = MakeMarked(parent, std::move(text), isOn, kBox / 2, 10, false);
  toggle.SetGroup(&group);
  return toggle;
}

Slider& MakeSlider(SceneObject& parent, float minimum, float maximum, float value) {
  SceneObject& object = MakeObject("Slider", &parent);
  AddImage(object, Tone::Clear);  // a press anywhere in its height counts
  SetRoom(object, {Look().targetWidth * 2, Look().controlHeight}, {1, -1});
  SceneObject& track = MakeObject("Track", &object);
  RectOf(track).SetAnchors({0, 0.5f}, {1, 0.5f});
  RectOf(track).SetSizeDelta({-kBox, 12});
  AddImage(track, Tone::Well, 6).SetBorder(2, Tone::Line);
  SceneObject& filled = MakeObject("Filled", &track);
  AddImage(filled, Tone::Accent, 6);
  SceneObject& handle = MakeObject("Handle", &track);
  RectOf(handle).SetAnchors(Vec2(0.5f), Vec2(0.5f));
  RectOf(handle).SetSizeDelta(Vec2(kBox));
  RectOf(handle).SetAnchoredPosition(Vec2(0));
  UiImage& knob = AddImage(handle, Tone::None, kBox / 2);
  knob.SetBorder(6, Tone::Raised);

  auto* slider = object.Add<Slider>();
  slider->SetLook(ControlLook::Handle);
  slider->SetTargetGraphic(&knob);
  slider->AddLabel(*filled.Get<UiImage>());
  slider->SetLimits(minimum, maximum);
  slider->SetValueQuietly(value);
  slider->SetParts(&RectOf(handle), &RectOf(filled));
  return *slider;
}

ScrollBar& MakeScrollBar(SceneObject& parent, SlideDirection direction) {
  SceneObject& object = MakeObject("Scroll bar", &parent);
  AddImage(object, Tone::Clear);
  SceneObject& track = MakeObject("Track", &object);
  RectOf(track).Stretch(12, 12, 4, 4);
  AddImage(track, Tone::Well, 8);
  SceneObject& handle = MakeObject("Handle", &track);
  UiImage& grip = AddImage(handle, Tone::None, 8);
  auto* bar = object.Add<ScrollBar>();
  bar->SetColors({.normal = Look().Color(Tone::TextFaint),
                  .highlighted = Look().Color(Tone::TextMuted),
                  .pressed = Look().Color(Tone::Accent),
                  .selected = Look().Color(Tone::TextFaint),
                  .disabled = Look().Color(Tone::Line),
                  .fadeSeconds = Look().fadeSeconds});
  bar->SetTargetGraphic(&grip);
  bar->SetHandle(&RectOf(handle), direction);
  return *bar;
}

ScrollView& MakeScrollView(SceneObject& parent, float spacing, Margins padding) {
  constexpr float kBarWidth = 40;
  SceneObject& object = MakeObject("Scroll view", &parent);
  object.Add<LayoutElement>()->SetFlexible({1, 1});
  SceneObject& window = MakeObject("Window", &object);
  RectOf(window).Stretch(0, kBarWidth);
  AddImage(window, Tone::Clear);  // gaps between the rows can be dragged too
  SceneObject& content = MakeObject("Content", &window);
  RectOf(content).SetPivot({0.5f, 1});
  RectOf(content).SetAnchors({0, 1}, {1, 1});
  RectOf(content).SetSizeDelta({0, 0});
  RectOf(content).SetAnchoredPosition({0, 0});
  auto* column = content.Add<VerticalLayout>();
  column->SetSpacing(spacing);
  column->SetPadding(padding);
  column->SetExpands(true, false);
  content.Add<ContentFitter>()->SetFit(Fit::Keep, Fit::Preferred);
  window.Add<ClipArea>();
  ScrollBar& bar = MakeScrollBar(object, SlideDirection::BottomToTop);
  RectOf(bar.Owner()).SetAnchors({1, 0}, {1, 1});
  RectOf(bar.Owner()).SetPivot({1, 0.5f});
  RectOf(bar.Owner()).SetSizeDelta({kBarWidth, 0});
  RectOf(bar.Owner()).SetAnchoredPosition({0, 0});
  auto* view = object.Add<ScrollView>();
  view->SetParts(&RectOf(window), &RectOf(content));
  view->SetBars(nullptr, &bar);
  return *view;
}

InputField& MakeInputField(SceneObject& parent, std::string placeholder, ContentType type) {
  SceneObject& object = MakeObject(placeholder, &parent);
  AddImage(object, Tone::None, Look().controlRadius).SetBorder(Look().border, Tone::TextFaint);
  SetRoom(object, {Look().targetWidth * 2, Look().controlHeight}, {1, -1});
  SceneObject& window = MakeObject("Window", &object);
  RectOf(window).Stretch(22, 22, 12, 12);
  SceneObject& shown = MakeObject("Text", &window);
  auto* text = shown.Add<UiText>();
  window.Add<ClipArea>();
  UiText& hint = MakeText(object, std::move(placeholder));
  RectOf(hint.Owner()).Stretch(22, 22, 12, 12);
  hint.SetTone(Tone::TextFaint);
  hint.SetOverflow(TextOverflow::Ellipsis);
  hint.SetWraps(false);
  SceneObject& ring = MakeObject("Focus", &object);
  UiImage& mark = AddImage(ring, Tone::Clear, Look().controlRadius);
  mark.SetBorder(4, Tone::Accent);
  mark.SetTakesPointer(false);

  auto* field = object.Add<InputField>();
  field->SetLook(ControlLook::Field);
  field->SetContentType(type);
  field->SetParts(text, &hint);
  field->SetFocusMark(&mark);
  field->AddLabel(*text);
  return *field;
}

Dropdown& MakeDropdown(SceneObject& parent, std::vector<std::string> options, int value) {
  SceneObject& object = MakeObject("Dropdown", &parent);
  AddImage(object, Tone::None, Look().controlRadius);
  SetRoom(object, {Look().targetWidth * 2, Look().controlHeight}, {1, -1});
  auto* row = object.Add<HorizontalLayout>();
  row->SetPadding({24, 16, 8, 8});
  row->SetSpacing(12);
  row->SetChildAlignment(Align::Left);
  UiText& caption = MakeText(object, {});
  caption.SetWraps(false);
  caption.SetOverflow(TextOverflow::Ellipsis);
  caption.Owner().Add<LayoutElement>()->SetFlexible({1, -1});
  UiImage& arrow = MakeIcon(object, "chevron-down", 40, Tone::TextMuted);
  auto* dropdown = object.Add<Dropdown>();
  dropdown->AddLabel(caption);
  dropdown->AddLabel(arrow);
  dropdown->SetOptions(std::move(options));
  dropdown->SetValueQuietly(value);
  dropdown->SetCaption(&caption);
  return *dropdown;
}

ColorPicker& MakeColorPicker(SceneObject& parent, const Color& color) {
  SceneObject& object = MakeObject("Color picker", &parent);
  SetRoom(object, {360, 340}, {1, -1});
  auto* column = object.Add<VerticalLayout>();
  column->SetSpacing(16);
  column->SetExpands(true, false);
  SceneObject& shades = MakeObject("Shades", &object);
  SetRoom(shades, {200, 180}, {1, 1});
  auto* area = shades.Add<ColorArea>();
  SceneObject& row = MakeRow(object, 16).Owner();
  SceneObject& hues = MakeObject("Hues", &row);
  SetRoom(hues, {200, 64}, {1, -1});
  auto* bar = hues.Add<ColorArea>();
  bar->SetShowsHues(true);
  UiImage& sample = AddImage(MakeObject("Sample", &row), Tone::None, 10);
  SetRoom(sample.Owner(), {96, 64});
  sample.SetBorder(2, Tone::PanelEdge);
  auto* picker = object.Add<ColorPicker>();
  picker->SetParts(area, bar, &sample);
  picker->SetColorQuietly(color);
  return *picker;
}

UiImage& MakeProgressBar(SceneObject& parent, float amount) {
  SceneObject& object = MakeObject("Progress", &parent);
  AddImage(object, Tone::Well, 9);
  SetRoom(object, {Look().targetWidth, 18}, {1, -1});
  UiImage& filled = AddImage(MakeObject("Filled", &object), Tone::Accent, 9);
  filled.SetFill(ImageFill::FromLeft);
  filled.SetFillAmount(amount);
  return filled;
}

}  // namespace engine::widgets
