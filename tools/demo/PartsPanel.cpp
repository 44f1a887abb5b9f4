/*
 * Builds a panel whose controls drive a pump, and marks one chosen part with a glow. Make creates
 * the canvas and Build fills it, connecting the slider, the toggle and the search field to their
 * handlers. A click on a list row and a trigger press over the scene both end in Choose, which
 * keeps the glow, the caption and chosen_ in step. rows_ pairs each list button with its part, so
 * Filter can hide rows without touching the pump.
 */
#include "PartsPanel.h"

#include "engine/data/Text.h"
#include "engine/devices/Devices.h"
#include "engine/devices/XrOrigin.h"
#include "engine/physics/Physics.h"
#include "engine/render/Renderable.h"
#include "engine/ui/UiInput.h"
#include "engine/ui/Widgets.h"
#include "SamplePump.h"

namespace engine {
namespace {

constexpr Vec4 kGlow{0.10f, 0.34f, 0.5f, 1};

}  // namespace

PartsPanel& PartsPanel::Make(SamplePump& pump) {
  Canvas& canvas = widgets::MakeCanvas("Parts", {760, 980});
  auto& panel = *canvas.Owner().Add<PartsPanel>();
  panel.Build(pump);
  return panel;
}

void PartsPanel::Build(SamplePump& pump) {
  // Has to be set before BuildList, which reads the pump's parts through it.
  pump_ = &pump;
  widgets::MakePanel(Owner());
  SceneObject& column = widgets::MakeColumn(Owner(), 18, {32, 32, 28, 28}).Owner();
  RectOf(column).Stretch();
  widgets::MakeText(column, "Pump station", TextKind::Title);
  chosenName_ = &widgets::MakeText(column, "Point at a part and press the trigger", TextKind::Caption);
  widgets::MakeLine(column);

  widgets::MakeText(column, "Take apart");
  Slider& slider = widgets::MakeSlider(column, 0, 1, 0);
  slider.Owner().SetName("Spread");
  slider.Changed.Add(this, [this](float spread) { pump_->SetSpread(spread); });
  widgets::MakeToggle(column, "Turn slowly").Changed.Add(this, [this](bool turns) { pump_->SetTurning(turns); });
  widgets::MakeInputField(column, "Find a part").Changed.Add(this, [this](const std::string& text) { Filter(text); });
  BuildList(column);

  for (Hand hand : kHands)
    Devices::Get().Action(hand, Devices::Input::Trigger).Started.Add(this, [this, hand](InputAction&) {
      ChoosePointedPart(hand);
    });
}

void PartsPanel::BuildList(SceneObject& column) {
  ScrollView& list = widgets::MakeScrollView(column, 4);
  list.Owner().GetOrAdd<LayoutElement>()->SetFlexible({1, 1});
  for (SceneObject* part : pump_->Parts()) {
    Button& button = widgets::MakeButton(list.Content()->Owner(), part->Name(), ControlLook::Quiet);
    button.Clicked.Add(this, [this, part] { Choose(part); });
    button.Owner().Get<HorizontalLayout>()->SetChildAlignment(Align::Left);
    rows_.push_back({&button.Owner(), part});
  }
}

void PartsPanel::Filter(std::string_view text) {
  for (const Row& row : rows_) row.row->SetActive(ContainsIgnoringCase(row.part->Name(), text));
}

void PartsPanel::Choose(SceneObject* part) {
  // The old glow goes first, so choosing the same part again clears it and sets it anew. A null
  // part leaves nothing glowing.
  if (chosen_) chosen_->Get<Renderable>()->ClearOverrides();
  chosen_ = part;
  chosenName_->SetText(part ? part->Name() : "Nothing is chosen");
  if (part) part->Get<Renderable>()->SetOverride("_EmissionColor", kGlow);
}

void PartsPanel::ChoosePointedPart(Hand hand) {
  const Pose aim = XrOrigin::ToWorld(Devices::Get().Current().Controller(hand).aim.pose);
  const Ray ray{aim.position, aim.rotation * kForward};
  // Without this test a press on a button would also choose whatever part stands behind the panel.
  if (UiInput::Get().Cast({.ray = ray})) return;  // the panel takes the press
  // A ray that meets nothing within 100 passes null on, so a press into empty space drops the
  // choice.
  const auto hit = Physics::CastRay(ray, 100);
  Choose(hit ? hit->object.Get() : nullptr);
}

}  // namespace engine
