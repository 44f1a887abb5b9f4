/*
 * Draws one measured gap from two world positions. SetRulerPositions is the entry: it stores the
 * ends, corrects the scale, and then lays out text, line and label, in an order that matters
 * because the later steps divide by the corrected scale. After that only the label is updated,
 * each frame, as the camera moves. Other users see the ruler only when NotifyPosition is called.
 */
#include "layout/alignment/rulers/AlignmentDistanceRuler.h"

#include <algorithm>

#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "engine/render/Camera.h"
#include "engine/ui/UiText.h"
#include "inspection/measuring/RulerDisplayManager.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/LayoutActions.h"
#include "shell/ApplicationManager.h"
#include "shell/SessionState.h"

namespace brindlow {

using engine::Vec3;

COMPONENT(AlignmentDistanceRuler, FIELD(rulerLine_).Required(), FIELD(rulerStart_).Required(),
          FIELD(rulerEnd_).Required(), FIELD(textCanvas_).Required(), FIELD(rulerText_).Required())

namespace {

constexpr float kNearestReading = 0.5f;  // metres; closer than this the label keeps its size

}  // namespace

engine::SceneObject& AlignmentDistanceRuler::GetTextTransform() const {
  return rulerText_->Owner();
}

void AlignmentDistanceRuler::SetRulerPositions(Vec3 start, Vec3 end) {
  startPosition_ = start;
  endPosition_ = end;
  // In metres at the layout's scale, independent of the scale of the model that it is a child of.
  const float layoutScale = BaseComponentManager::Instance ? BaseComponentManager::Instance->WorldScale() : 1;
  // Multiplying by the ratio of wanted to present world scale cancels the parents' scale. At a
  // layout scale of 0.5 and a world scale of 0.1, a local scale of 1 becomes 5, which gives 0.5 in
  // the world.
  Owner().SetLocalScale(Owner().LocalScale() * (layoutScale / Owner().WorldScale().x));
  UpdateLabelText();
  UpdateRulerLine();
  UpdateRuler();
}

void AlignmentDistanceRuler::UpdateLabelText() {
  if (const RulerDisplayManager* display = RulerDisplayManager::Instance)
    rulerText_->SetText(display->GetDistanceString(GetDistance()));
}

void AlignmentDistanceRuler::UpdateRulerLine() {
  engine::SceneObject& axis = *rulerLine_->Parent();
  // The parts are placed in the axis's local units, so the world distance is divided by its scale.
  const float length = GetDistance() / axis.WorldScale().x;
  const float startCap = rulerStart_->LocalScale().y, endCap = rulerEnd_->LocalScale().y;
  Owner().SetPosition((startPosition_ + endPosition_) / 2.0f);
  axis.SetUp(endPosition_ - startPosition_);

  Vec3 lineScale = rulerLine_->LocalScale();
  // The line fills what the caps leave, halved because its mesh is two units long. For length 10
  // and caps of 1 and 2 the scale is 3.5 and the centre -0.5, so it runs from -4 to 3, where the
  // caps are placed. A gap shorter than both caps gives a line of zero length, not a negative one.
  lineScale.y = std::max(0.0f, (length - startCap - endCap) / 2);
  rulerLine_->SetLocalScale(lineScale);
  rulerLine_->SetLocalPosition({0, (startCap - endCap) / 2, 0});
  rulerStart_->SetLocalPosition({0, startCap - length / 2, 0});
  rulerEnd_->SetLocalPosition({0, length / 2 - endCap, 0});
}

void AlignmentDistanceRuler::UpdateRuler() {
  const engine::Camera* camera = engine::Camera::Main();
  if (!camera) return;
  const Vec3 away = textCanvas_->Position() - camera->Owner().Position();
  engine::Quat rotation = engine::LookRotation(away);
  // If the label's right points against the camera's right, as when the camera is upside down,
  // half a turn about the view direction makes the text readable.
  const bool readsBackwards = glm::dot(rotation * engine::kRight, camera->Owner().Right()) < 0;
  if (readsBackwards) rotation = rotation * engine::AngleAxis(180, engine::kForward);
  textCanvas_->SetRotation(rotation);
  // Growing with distance keeps the apparent size constant. At 2 metres and a ruler scale of 0.5
  // the local scale is 4.
  textCanvas_->SetLocalScale(Vec3(std::max(glm::length(away), kNearestReading) / Owner().WorldScale().x));
}

void AlignmentDistanceRuler::NotifyPosition() const {
  auto* listener = SessionState::Publish(ApplicationManager::Instance().LayoutActionListener());
  if (!listener) return;
  const bool isOn = GetVisibility();
  // A hidden ruler is sent with zero positions, so stale ends do not travel.
  listener->AutoDimension(instanceId_, static_cast<int>(alignmentDirection_), isOn, isOn ? startPosition_ : Vec3(0),
                          isOn ? endPosition_ : Vec3(0));
}

}  // namespace brindlow
