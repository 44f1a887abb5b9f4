#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/core/World.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ScrollBar.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/UiImage.h"
#include "engine/ui/UiText.h"

// Makes the templates of assets/templates/ui from code, below a parent; they tell how widgets look.
namespace engine::widgets {

SceneObject& MakeObject(std::string name, SceneObject* parent);  // with a rectangle that fills the parent

// A canvas in the world, `size` in units; it reads from behind its forward direction.
Canvas& MakeCanvas(std::string name, Vec2 size, SceneObject* parent = nullptr);
// The ground of a panel, filling its parent.
SceneObject& MakePanel(SceneObject& parent);

VerticalLayout& MakeColumn(SceneObject& parent, float spacing, Margins padding = {});
HorizontalLayout& MakeRow(SceneObject& parent, float spacing, Margins padding = {});
SceneObject& MakeLine(SceneObject& parent);  // a fine horizontal line between groups

UiText& MakeText(SceneObject& parent, std::string text, TextKind kind = TextKind::Body, Align alignment = Align::Left);
UiImage& MakeIcon(SceneObject& parent, std::string_view name, float size = 40, Tone tone = Tone::Text);

Button& MakeButton(SceneObject& parent, std::string text, ControlLook look = ControlLook::Plain,
                   std::string_view icon = {});
Button& MakeIconButton(SceneObject& parent, std::string_view icon, ControlLook look = ControlLook::Quiet);
Toggle& MakeToggle(SceneObject& parent, std::string text, bool isOn = false);
Toggle& MakeRadio(SceneObject& parent, std::string text, ToggleGroup& group, bool isOn = false);
Slider& MakeSlider(SceneObject& parent, float minimum, float maximum, float value);
// A list that scrolls; rows go below Content().
ScrollView& MakeScrollView(SceneObject& parent, float spacing = 0, Margins padding = {});
InputField& MakeInputField(SceneObject& parent, std::string placeholder, ContentType type = ContentType::Standard);
Dropdown& MakeDropdown(SceneObject& parent, std::vector<std::string> options, int value = 0);

}  // namespace engine::widgets
