/*
 * Builds widgets below a parent, mostly from named templates that a callback sets up, and a few
 * directly in code. Make instantiates a template, and MakeLabelled builds on it for buttons and
 * toggles. The code relies on each template holding the components and child names it asks for,
 * such as Icon or Placeholder, so a change there must be matched here. Callbacks capture arguments
 * by reference and move from some, so they have to run once, before Make returns.
 */
#include "engine/ui/Widgets.h"

#include "engine/scene/Template.h"

namespace engine::widgets {
namespace {

// The wrapper is there because prepare may be empty, and calling an empty std::function throws.
SceneObject& Make(std::string_view name, SceneObject& parent, const std::function<void(SceneObject&)>& prepare = {}) {
  return *Template::Get(name)->Make(&parent, [&](SceneObject& made) {
    if (prepare) prepare(made);
  });
}

// Makes a control and names its object after its text, so that scripts find it by that.
template <class Control>
Control& MakeLabelled(std::string_view name, SceneObject& parent, std::string text,
                      const std::function<void(Control&)>& prepare) {
  SceneObject& object = Make(name, parent, [&](SceneObject& made) {
    // The label comes first and takes its text from the original, as the name then moves it away.
    // Templates without a child called Text skip this.
    if (SceneObject* label = made.FindChild("Text")) label->Get<UiText>()->SetText(text);
    made.SetName(std::move(text));
    prepare(*made.Get<Control>());
  });
  return *object.Get<Control>();
}

}  // namespace

SceneObject& MakeObject(std::string name, SceneObject* parent) {
  SceneObject* object = World::Get().Create(std::move(name), parent);
  if (parent) object->SetLayer(parent->Layer());
  // Called only so that the object gets its rectangle.
  RectOf(*object);
  return *object;
}

Canvas& MakeCanvas(std::string name, Vec2 size, SceneObject* parent) {
  SceneObject* object = World::Get().Create(std::move(name), parent);
  // The size is set before the canvas is added, so the canvas starts out with it.
  RectOf(*object).SetSize(size);
  return *object->Add<Canvas>();
}

SceneObject& MakePanel(SceneObject& parent) {
  return Make("Surface", parent);
}

VerticalLayout& MakeColumn(SceneObject& parent, float spacing, Margins padding) {
  auto* column = Make("Column", parent).Get<VerticalLayout>();
  column->SetSpacing(spacing);
  column->SetPadding(padding);
  return *column;
}

HorizontalLayout& MakeRow(SceneObject& parent, float spacing, Margins padding) {
  auto* row = Make("Row", parent).Get<HorizontalLayout>();
  row->SetSpacing(spacing);
  row->SetPadding(padding);
  return *row;
}

SceneObject& MakeLine(SceneObject& parent) {
  return Make("FineLine", parent);
}

UiText& MakeText(SceneObject& parent, std::string text, TextKind kind, Align alignment) {
  auto* made = MakeObject("Text", &parent).Add<UiText>();
  made->SetKind(kind);
  made->SetAlignment(alignment);
  made->SetText(std::move(text));
  return *made;
}

UiImage& MakeIcon(SceneObject& parent, std::string_view name, float size, Tone tone) {
  SceneObject& icon = Make("Icon", parent, [&](SceneObject& made) {
    made.Get<LayoutElement>()->SetMinimum(Vec2(size));
    made.Get<UiImage>()->SetTone(tone);
    made.Get<UiImage>()->SetSprite(Sprite::Icon(name));
  });
  return *icon.Get<UiImage>();
}

Button& MakeButton(SceneObject& parent, std::string text, ControlLook look, std::string_view icon) {
  // An empty icon name picks the plain template, and the same test below keeps the callback from
  // looking for an Icon child there.
  return MakeLabelled<Button>(icon.empty() ? "PushButton" : "IconTextButton", parent, std::move(text),
                              [&](Button& button) {
                                button.SetLook(look);
                                if (!icon.empty())
                                  button.Owner().FindChild("Icon")->Get<UiImage>()->SetSprite(Sprite::Icon(icon));
                              });
}

Button& MakeIconButton(SceneObject& parent, std::string_view icon, ControlLook look) {
  // There is no text here, so the icon's name becomes the object's name, by which scripts can find
  // it.
  return MakeLabelled<Button>("IconButton", parent, std::string(icon), [&](Button& button) {
    button.SetLook(look);
    button.Owner().FindChild("Icon")->Get<UiImage>()->SetSprite(Sprite::Icon(icon));
  });
}

Toggle& MakeToggle(SceneObject& parent, std::string text, bool isOn) {
  return MakeLabelled<Toggle>("CheckBox", parent, std::move(text), [&](Toggle& toggle) { toggle.SetOnQuietly(isOn); });
}

Toggle& MakeRadio(SceneObject& parent, std::string text, ToggleGroup& group, bool isOn) {
  return MakeLabelled<Toggle>("RadioButton", parent, std::move(text), [&](Toggle& toggle) {
    toggle.SetOnQuietly(isOn);
    toggle.SetGroup(&group);
  });
}

Slider& MakeSlider(SceneObject& parent, float minimum, float maximum, float value) {
  SceneObject& object = Make("ValueSlider", parent, [&](SceneObject& made) {
    // Limits come first, so that the value is set within its own range and not the template's.
    made.Get<Slider>()->SetLimits(minimum, maximum);
    made.Get<Slider>()->SetValueQuietly(value);
  });
  return *object.Get<Slider>();
}

ScrollView& MakeScrollView(SceneObject& parent, float spacing, Margins padding) {
  SceneObject& object = Make("ScrollList", parent, [&](SceneObject& made) {
    // Looks among inactive objects too, so the column is found even if the new object isn't active
    // yet.
    auto* column = made.GetBelow<VerticalLayout>(Reach::InactiveToo);
    column->SetSpacing(spacing);
    column->SetPadding(padding);
  });
  return *object.Get<ScrollView>();
}

InputField& MakeInputField(SceneObject& parent, std::string placeholder, ContentType type) {
  SceneObject& object = Make("TextField", parent, [&](SceneObject& made) {
    made.Get<InputField>()->SetContentType(type);
    made.FindChild("Placeholder")->Get<UiText>()->SetText(placeholder);
    // The field goes by its placeholder, which is moved only after the text above has been set
    // from it.
    made.SetName(std::move(placeholder));
  });
  return *object.Get<InputField>();
}

Dropdown& MakeDropdown(SceneObject& parent, std::vector<std::string> options, int value) {
  SceneObject& object = Make("ChoiceField", parent, [&](SceneObject& made) {
    // The options go in before the value, which picks one of them.
    made.Get<Dropdown>()->SetOptions(std::move(options));
    made.Get<Dropdown>()->SetValueQuietly(value);
  });
  return *object.Get<Dropdown>();
}

}  // namespace engine::widgets
