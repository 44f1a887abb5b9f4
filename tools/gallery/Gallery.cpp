/*
 * Lays out a sample sheet of the user interface's widgets on one large canvas. MakeGallery makes
 * three columns, and each section in them is a headed column that a helper fills with one family
 * of controls. States that normally come from a user are put on by SetState right after a control
 * is made, so a picture can show them without input. The canvas is returned for the caller to run
 * and draw.
 */
#include "Gallery.h"

#include "engine/ui/Widgets.h"

namespace engine {
namespace {

using namespace widgets;

constexpr float kPadding = 32;

// A column with a heading, `width` wide.
SceneObject& MakeSection(SceneObject& parent, std::string title) {
  VerticalLayout& column = MakeColumn(parent, 14);
  MakeText(column.Owner(), std::move(title), TextKind::Heading);
  return column.Owner();
}

// Sends the control the events a pointer would send, so highlighted and pressed looks come about
// by the usual route. Nothing sends the matching leave or release, so the state stays. Normal
// falls to the default and changes nothing.
void SetState(Selectable& control, SelectionState state) {
  switch (state) {
    case SelectionState::Highlighted:
      return control.OnPointerEnter({.ray = 0});
    case SelectionState::Pressed:
      return control.OnPointerDown({.ray = 0});
    case SelectionState::Disabled:
      return control.SetInteractable(false);
    default:
      return;
  }
}

constexpr SelectionState kStates[] = {SelectionState::Normal, SelectionState::Highlighted, SelectionState::Pressed,
                                      SelectionState::Disabled};

void MakeButtons(SceneObject& section) {
  // One row for each look, with the four states side by side; each button's label is the name of
  // its state.
  for (ControlLook look : {ControlLook::Accent, ControlLook::Plain, ControlLook::Danger, ControlLook::Quiet}) {
    SceneObject& row = MakeRow(section, 14).Owner();
    for (SelectionState state : kStates) {
      Button& button = MakeButton(row, std::string(EnumText(state)), look);
      // The same share for each button divides the row evenly, whatever the length of the labels.
      button.Owner().Get<LayoutElement>()->SetFlexible({1, -1});
      SetState(button, state);
    }
  }
  SceneObject& row = MakeRow(section, 14).Owner();
  MakeButton(row, "Load model", ControlLook::Accent, "cube-outline");
  for (const char* icon : {"eye", "eye-off", "ruler", "rotate-3d", "delete"}) MakeIconButton(row, icon);
}

void MakeToggles(SceneObject& section) {
  SceneObject& row = MakeRow(section, 8).Owner();
  MakeToggle(row, "Off");
  MakeToggle(row, "On", true);
  SetState(MakeToggle(row, "Highlighted", true), SelectionState::Highlighted);
  SetState(MakeToggle(row, "Disabled", true), SelectionState::Disabled);
  SceneObject& group = MakeRow(section, 8).Owner();
  // The group sits on the row itself, and the three radios are tied together by being given the
  // same one.
  auto* choice = group.Add<ToggleGroup>();
  MakeRadio(group, "Metres", *choice, true);
  MakeRadio(group, "Inches", *choice);
  MakeRadio(group, "Feet", *choice);
}

void MakeFields(SceneObject& section) {
  MakeInputField(section, "Name of the model");
  MakeInputField(section, "Name").SetText("Pump station 4");
  MakeInputField(section, "Password", ContentType::Password).SetText("secret12");
  InputField& editing = MakeInputField(section, "Selected");
  editing.SetText("Being edited");
  InputField& lines = MakeInputField(section, "Notes");
  lines.Owner().Get<LayoutElement>()->SetPreferredHeight(150);
  lines.SetHasLines(true);
  lines.SetText("Several lines of text that wrap at the edge of the field.\nAnd a new one.");
  InputField& disabled = MakeInputField(section, "Disabled");
  disabled.SetText("Not to be changed");
  SetState(disabled, SelectionState::Disabled);
  // Editing begins after the fields are made and filled. The range 6 to 12 covers the word
  // "edited" in "Being edited", so the text must be set before it.
  editing.BeginEdit();
  editing.SetSelection(6, 12);
}

void MakeTexts(SceneObject& section) {
  MakeText(section, "Title of a panel", TextKind::Title);
  // Tries out the markup, a word in angle brackets that merely looks like a tag, wrapping, and
  // letters beyond plain ASCII, Cyrillic among them.
  MakeText(section,
           "Body text, <b>bold</b>, <i>italic</i>, <color=#5BB8F5>coloured</color>, <size=40>larger</size> and "
           "<unknown>, wrapped at the edge of its rectangle. Größe 25 °C · Überprüfung · Łódź · Проверка");
  MakeText(section, "A caption beside the main thing", TextKind::Caption).SetTone(Tone::TextMuted);
  UiText& cut = MakeText(section, "One line that is too long for the room it has, and so it is cut off at its end");
  // With wrapping on, the text would go to a second line instead of running out of room, and there
  // would be nothing to shorten.
  cut.SetWraps(false);
  cut.SetOverflow(TextOverflow::Ellipsis);
  MakeLine(section);
  SceneObject& row = MakeRow(section, 20).Owner();
  // The first pair is spelled out because the list's type is deduced from it; the braced ones
  // after it are converted to that type.
  for (auto [icon, tone] : {std::pair("check-circle", Tone::Good),
                            {"alert", Tone::Warning},
                            {"close-octagon", Tone::Danger},
                            {"information", Tone::Accent}})
    MakeIcon(row, icon, 56, tone);
  // Starts as an icon, then loses its sprite to leave a plain shape. A radius of 36 is half of the
  // size of 72, which rounds the square to a circle, filled clockwise to 70 percent.
  UiImage& ring = MakeIcon(row, "check", 72, Tone::Accent);
  ring.SetSprite(nullptr);
  ring.SetRadius(36);
  ring.SetTone(Tone::Accent);
  ring.SetFill(ImageFill::Clockwise);
  ring.SetFillAmount(0.7f);
}

void MakeList(SceneObject& section) {
  ScrollView& list = MakeScrollView(section, 4);
  list.Owner().Get<LayoutElement>()->SetMinimum({300, 400});
  const char* names[] = {"Housing", "Impeller", "Shaft", "Seal ring", "Bearing", "Cover", "Gasket", "Motor", "Flange"};
  // Nine names go round over thirty rows, and the number keeps the labels distinct: row ten is
  // "Housing 10".
  for (int i = 0; i < 30; ++i) {
    Button& row =
        MakeButton(list.Content()->Owner(), fmt::format("{} {}", names[i % 9], i + 1), ControlLook::Quiet, "cube");
    row.Owner().Get<HorizontalLayout>()->SetChildAlignment(Align::Left);
    // One row, "Seal ring 4", shows how a quiet button looks under the pointer.
    if (i == 3) SetState(row, SelectionState::Highlighted);
  }
}

}  // namespace

Canvas& MakeGallery() {
  Canvas& canvas = MakeCanvas("Gallery", {2360, 1560});
  SceneObject& root = canvas.Owner();
  MakePanel(root);
  SceneObject& columns = MakeRow(root, 48, Margins::All(kPadding)).Owner();
  columns.Get<HorizontalLayout>()->SetExpands(false, true);
  columns.Get<HorizontalLayout>()->SetChildAlignment(Align::TopLeft);

  SceneObject& first = MakeColumn(columns, 36).Owner();
  MakeButtons(MakeSection(first, "Buttons"));
  MakeToggles(MakeSection(first, "Toggles and groups"));
  SceneObject& sliders = MakeSection(first, "Sliders and progress");
  MakeSlider(sliders, 0, 1, 0.4f);
  SetState(MakeSlider(sliders, 0, 10, 7), SelectionState::Disabled);
  MakeProgressBar(sliders, 0.6f);

  SceneObject& second = MakeColumn(columns, 36).Owner();
  MakeTexts(MakeSection(second, "Texts and icons"));
  MakeFields(MakeSection(second, "Input fields"));

  SceneObject& third = MakeColumn(columns, 36).Owner();
  SceneObject& choices = MakeSection(third, "Dropdown and colour");
  MakeDropdown(choices, {"Perspective", "Front", "Top", "Left", "Section A", "Section B", "Section C", "Section D"}, 1);
  SetState(MakeDropdown(choices, {"Disabled"}), SelectionState::Disabled);
  MakeColorPicker(choices, {0.25f, 0.7f, 0.6f, 1});
  SceneObject& list = MakeSection(third, "Scroll view");
  // Lets this section take the height that the dropdown and colour section above it leaves free.
  list.Add<LayoutElement>()->SetFlexible({-1, 1});
  MakeList(list);
  // The widths fill the canvas exactly: 860 + 760 + 580 is 2200, two gaps of 48 and two paddings
  // of 32 add 160, and the canvas is 2360 wide. A change to one of these numbers needs another to
  // make up for it.
  for (auto [column, width] : {std::pair(&first, 860.0f), {&second, 760}, {&third, 580}}) {
    auto* element = column->Add<LayoutElement>();
    element->SetPreferredWidth(width);
    // No share of spare width, so the columns keep the widths above, but a full share of the
    // height.
    element->SetFlexible({0, 1});
  }
  return canvas;
}

}  // namespace engine
