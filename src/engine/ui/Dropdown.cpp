/*
 * Shows the chosen option in a caption and builds the list of options anew each time it opens.
 * Open puts a canvas below the control, with a clear button around it that closes the list and a
 * scrolling panel with one button for each option. A click on an option closes the list and goes
 * through SetValue, which raises Changed if the index differs. Close destroys the whole list, so
 * no state of it survives.
 */
#include "engine/ui/Dropdown.h"

#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/ui/Widgets.h"

namespace engine {

COMPONENT(Dropdown, BASE(Selectable), FIELD(caption_), FIELD(options_), FIELD(value_), FIELD(Changed), METHOD(SetValue))

namespace {
constexpr int kListOrder = 1000;  // over everything else on the canvas
constexpr int kRowsShown = 6;
constexpr float kListPadding = 8;
constexpr float kListGap = 6;  // from the control
}  // namespace

void Dropdown::SetOptions(std::vector<std::string> options) {
  options_ = std::move(options);
  // The buttons of an open list hold indices into the old options, so it can't stay open.
  Close();
  SetValueQuietly(value_);
}

void Dropdown::SetValue(int value) {
  const int before = value_;
  SetValueQuietly(value);
  // Compared after clamping: with three options and value 2, setting 9 raises nothing.
  if (value_ != before) Changed(value_);
}

void Dropdown::SetValueQuietly(int value) {
  // With no options the value is 0, which is no valid index then; ShowValue checks for that.
  value_ = std::clamp(value, 0, std::max(0, static_cast<int>(options_.size()) - 1));
  ShowValue();
}

void Dropdown::ShowValue() {
  if (caption_) caption_->SetText(options_.empty() ? std::string() : options_[value_]);
}

void Dropdown::OnEnable() {
  Selectable::OnEnable();
  ShowValue();
}

void Dropdown::OnDisable() {
  Selectable::OnDisable();
  Close();
}

void Dropdown::OnPointerClick(const PointerEvent&) {
  if (!IsActiveAndEnabled() || !IsInteractable()) return;
  IsOpen() ? Close() : Open();
}

void Dropdown::Close() {
  if (!list_) return;
  // This also runs from clicks on buttons inside the list. Clearing the reference below makes
  // IsOpen false at once, so the dropdown can be opened again.
  list_->SetActive(false);
  World::Get().Destroy(list_);
  list_ = nullptr;
}

void Dropdown::Open() {
  if (IsOpen() || options_.empty()) return;
  const Canvas* root = Canvas::RootOf(Owner());
  if (!root) return;
  SceneObject& list = widgets::MakeObject("List", &Owner());
  list.Add<LayoutElement>()->SetIgnored(true);
  RectOf(list).Stretch();
  list.Add<Canvas>()->SetOrder(kListOrder);
  list_ = &list;

  // A press beside the list closes it.
  SceneObject& around = widgets::MakeObject("Around", &list);
  const Vec2 canvasSize = root->Owner().Get<RectTransform>()->Size();
  RectOf(around).SetAnchors(Vec2(0.5f), Vec2(0.5f));
  // Centred on the control, so it takes twice the canvas to cover it from any place: on a canvas
  // 1000 wide with the control at 100, it reaches from -900 to 1100.
  RectOf(around).SetSize(canvasSize * 2.0f);
  around.Add<UiImage>()->SetTone(Tone::Clear);
  auto* closer = around.Add<Button>();
  closer->SetLook(ControlLook::Custom);
  closer->Clicked.Add(this, &Dropdown::Close);

  // The corners read below are right only once pending layout is done.
  Layout::Finish();
  // Below the control, or above where there is more room.
  const float rowHeight = Theme::Get().controlHeight;
  const int rows = std::min(static_cast<int>(options_.size()), kRowsShown);
  // Ten options with a control height of 40 show six rows: 6 * 40 + 16 = 256.
  const float height = static_cast<float>(rows) * rowHeight + kListPadding * 2;
  const std::array<Vec3, 4> corners = Owner().Get<RectTransform>()->WorldCorners();
  const Rect canvas = root->Owner().Get<RectTransform>()->LocalRect();
  const float below = root->Owner().ToLocal(corners[0]).y - canvas.min.y;
  const float above = canvas.max.y - root->Owner().ToLocal(corners[1]).y;
  // Both must hold. With a height of 256, 100 below and 80 above, the list still opens downwards,
  // as there is even less room above.
  const bool opensUp = below < height && above > below;
  SceneObject& panel = widgets::MakeObject("Panel", &list);
  RectTransform& rect = RectOf(panel);
  // Pivot and anchors lie on the edges that face each other, so the panel grows away from the
  // control. Anchored from 0 to 1 across with no size delta, it is as wide as the control.
  rect.SetPivot({0.5f, opensUp ? 0.0f : 1.0f});
  rect.SetAnchors({0, opensUp ? 1.0f : 0.0f}, {1, opensUp ? 1.0f : 0.0f});
  rect.SetSizeDelta({0, height});
  rect.SetAnchoredPosition({0, opensUp ? kListGap : -kListGap});
  widgets::MakePanel(panel);

  ScrollView& view = widgets::MakeScrollView(panel);
  RectOf(view.Owner()).Stretch(kListPadding, kListPadding, kListPadding, kListPadding);
  if (rows == static_cast<int>(options_.size())) view.Window()->Stretch();  // no bar, so no room for one
  Button* chosen = nullptr;
  for (int i = 0; i < static_cast<int>(options_.size()); ++i) {
    Button& option = widgets::MakeButton(view.Content()->Owner(), options_[i], ControlLook::Quiet);
    option.Owner().Get<HorizontalLayout>()->SetChildAlignment(Align::Left);
    option.Owner().Get<HorizontalLayout>()->SetPadding({16, 16, 4, 4});
    auto* text = option.Owner().GetBelow<UiText>();
    text->SetKind(i == value_ ? TextKind::Strong : TextKind::Body);
    if (i == value_) text->SetTone(Tone::Accent);
    if (i == value_) chosen = &option;
    option.Clicked.Add(this, [this, i] {
      // Closed first, so that a handler of Changed finds the dropdown closed and may change its
      // options.
      Close();
      SetValue(i);
    });
  }
  Layout::RebuildNow(panel);
  // Works only after the rebuild above, which gives the rows their positions.
  if (chosen) view.BringIntoView(*chosen->Owner().Get<RectTransform>());
}

}  // namespace engine
