/*
 * Turns trigger presses into lines, and keeps each line as a renderer to see and as records to
 * save. A local line runs from StartDrawing through SampleTip to StopDrawing, and SendLineSegment
 * cuts it into segments that are recorded and published. Segments from the package or other users
 * pass through lineQueue_, which DrawClientLines empties into the same records and renderers. The
 * line id joins the segments of a line, so erasing works by id on renderers, records and queue.
 */
#include "layout/editing/tools/DrawMeshLineManager.h"

#include "engine/app/DesktopView.h"
#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/scene/Template.h"
#include "input/gestures/GestureHandler.h"
#include "input/gestures/GestureManager.h"
#include "input/pointer/GazeRayHandler.h"
#include "layout/editing/tools/MeshLineRenderer.h"
#include "layout/editing/tools/ToolManager.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/LayoutActions.h"
#include "layoutmodel/package/LayoutPackage.h"
#include "shell/ApplicationManager.h"
#include "shell/ColorExtensions.h"

namespace brindlow {

using engine::SceneObject;
using engine::Vec3;

COMPONENT(DrawMeshLineManager, FIELD(lineRendererMaterial_).Required(), FIELD(splineLineRendererMaterial_).Required(),
          FIELD(triangleLineMarker_), FIELD(squareLineMarker_), FIELD(circleLineMarker_))

namespace {

constexpr std::string_view kAvatarTag = "RemoteUser";
constexpr float kAboveSurface = 0.002f;  // metres, of what the mouse draws

ILayoutActionListener* Listener() {
  return ApplicationManager::Instance().LayoutActionListener();
}

// Whether a trigger press is meant for a panel or another user, not for drawing.
bool IsOnInterface(const GazeRayHandler& ray) {
  if (ray.IsOnUI()) return true;
  if (!ray.IsHit()) return false;
  const SceneObject* hit = ray.Hit().object;
  if (hit->Layer() == engine::kUiLayer) return true;
  // The tag may be on a parent of the object that was hit, so the search goes up to the root.
  for (; hit; hit = hit->Parent())
    if (hit->Tag() == kAvatarTag) return true;
  return false;
}

}  // namespace

void DrawMeshLineManager::Initialise(const ToolManager& toolManager) {
  // The parent also marks that this has run; a second subscription would handle each trigger press
  // twice.
  if (lineParent_) return;
  lineParent_ = toolManager.SealerGunLineParent();
  GestureManager::Instance->PrimaryControllerGestureHandler()->TriggerStateChanged.Add(
      this, &DrawMeshLineManager::TriggerUpdate);
  BaseComponentManager::Instance->AddContent(this);
}

void DrawMeshLineManager::OnUpdate() {
  if (localLine_ && rayOrigin_) SampleTip();
  // One drain at a time: a second would take segments while the first waits between points, and
  // mix their order.
  if (!drain_ && !lineQueue_.empty() && ApplicationManager::Instance().IsEverythingLoaded())
    drain_ = StartRoutine(DrawClientLines());
}

// Drawing ---------------------------------------------------------------------------------------------

void DrawMeshLineManager::SetActiveState(bool isActive) {
  // Comes before the flag changes, because TriggerUpdate ignores the release of an inactive tool
  // and the line would stay open.
  if (!isActive) StopDrawing();
  active_ = isActive;
}

void DrawMeshLineManager::TriggerUpdate(bool isDown) {
  if (!active_) return;
  if (!isDown)
    StopDrawing();
  else if (isErasing_)
    EraseDrawing();
  else
    StartDrawing();
}

// The loop takes the first free id from instanceId_ on and reserves it. With 4 and 5 in use and
// instanceId_ at 4, two inserts fail and the line becomes 6.
void DrawMeshLineManager::StartDrawing() {
  if (localLine_ || IsOnInterface(*GazeManager::Instance->PointerRay())) return;
  while (!usedInstanceIds_.insert(instanceId_).second) ++instanceId_;
  // Copies the look, so a width or colour set during the stroke waits for the next line.
  localSegment_ = {.type = currentlySelectedLineType_, .width = width_, .colour = color_};
  hasSentSegment_ = false;
  localLine_ = CreateLine(instanceId_, localSegment_);
  engine::DesktopView::TraceUntilRelease();
}

// In the desktop view the hand is out of sight, so lines are drawn on the surface under the mouse. Drawing pauses while
// the mouse is over a panel or a user.
Vec3 DrawMeshLineManager::Tip() const {
  if (!engine::DesktopView::IsInUse()) return rayOrigin_->Position();
  const GazeRayHandler& ray = *GazeManager::Instance->PointerRay();
  // Returning the last point gives SampleTip a distance of 0, so it adds nothing; this is how
  // drawing pauses.
  if (!ray.IsHit() || IsOnInterface(ray)) return previousPoint_;
  const float scale = lineParent_->WorldScale().x;
  // Half the width keeps the line from sinking into the surface. A width of 0.01 gives 0.005 +
  // 0.002 = 0.007 m at scale 1, and 0.0007 m at scale 0.1.
  return ray.Position() + ray.Normal() * (localSegment_.width / 2 + kAboveSurface) * scale;
}

void DrawMeshLineManager::SampleTip() {
  const Vec3 tip = Tip();
  // Compared in the world, before the conversion to local, so the spacing is the same hand
  // movement at any scale of the layout.
  if (glm::distance(tip, previousPoint_) < MINIMUM_MOVE_DISTANCE) return;
  previousPoint_ = tip;
  localLine_->AddPoint(localSegment_.points.emplace_back(lineParent_->ToLocal(tip)));
  // A full segment goes out while the line is still being drawn; the next point starts a new
  // segment of the same line.
  if (localSegment_.points.size() == LineSegment::kMostPoints) SendLineSegment();
}

// A line of exactly kMostPoints points has already been sent by SampleTip. The final segment then
// has one point, a repeat of the last one.
void DrawMeshLineManager::StopDrawing() {
  if (!localLine_) return;
  localLine_->FinishLine();
  localSegment_.isFinal = true;
  // If the last segment was full, it has been sent already. A final segment must still follow, and an empty one would
  // be ignored.
  if (localSegment_.points.empty() && hasSentSegment_)
    localSegment_.points.push_back(lineParent_->ToLocal(previousPoint_));
  SendLineSegment();
  localLine_ = nullptr;
  ++instanceId_;
}

void DrawMeshLineManager::SendLineSegment() {
  // A press that gave no points leaves neither a record nor a message.
  if (localSegment_.points.empty()) return;
  // Goes straight to the records, since the line is already on show and the queue would draw it
  // again.
  lineData_.push_back(localSegment_.ToRecord(instanceId_));
  if (Listener()) Listener()->SealerGunLine(instanceId_, localSegment_.Encode());
  // Only the points go; type, width and colour stay for the line's next segment.
  localSegment_.points.clear();
  hasSentSegment_ = true;
}

MeshLineRenderer* DrawMeshLineManager::CreateLine(int lineId, const LineSegment& look) {
  SceneObject* object = Owner().World().Create(fmt::format("SealerGunLine{}", lineId), lineParent_);
  auto* line = object->Add<MeshLineRenderer>();
  line->SetLineIndex(lineId);
  line->SetWidth(look.width);
  line->SetType(look.type);
  // Each line gets its own copy, or its colour would spread to the lines that share the material.
  const auto material =
      engine::Material::Copy(look.type == LineType::FlatRibbon ? *lineRendererMaterial_ : *splineLineRendererMaterial_);
  material->SetMainColor(look.colour);
  object->Get<engine::MeshRenderer>()->SetSharedMaterial(material);
  allToolLines_.emplace_back(line);
  return line;
}

engine::Template* DrawMeshLineManager::GetSplineLineEndMarker(LineType type) const {
  if (type == LineType::Triangle) return triangleLineMarker_.get();
  if (type == LineType::Square) return squareLineMarker_.get();
  return type == LineType::Circle ? circleLineMarker_.get() : nullptr;
}

// Erasing ---------------------------------------------------------------------------------------------

void DrawMeshLineManager::SetLineColliderStates(bool isErasing) {
  isErasing_ = isErasing;
  for (MeshLineRenderer* line : allToolLines_)
    if (line) line->SetColliderState(isErasing);
}

void DrawMeshLineManager::EraseDrawing() {
  const GazeRayHandler& ray = *GazeManager::Instance->PointerRay();
  const MeshLineRenderer* line = ray.IsHit() ? ray.Hit().object->Get<MeshLineRenderer>() : nullptr;
  if (!line) return;
  // Read before EraseLine destroys the object that holds it.
  const int lineId = line->LineIndex();
  EraseLine(lineId);
  if (Listener()) Listener()->EraseSealerLine(lineId);
}

// The first set makes ReceiveSegment drop segments that arrive after the erasure, and the second
// keeps local lines from taking the id.
void DrawMeshLineManager::EraseClientLine(int lineId) {
  removedLineIndexes_.insert(lineId);
  usedInstanceIds_.insert(lineId);
  EraseLine(lineId);
}

void DrawMeshLineManager::EraseLine(int lineId) {
  // Goes through the whole list, as a segment that arrives after its line has finished gets a
  // second renderer with the same id.
  for (MeshLineRenderer* line : allToolLines_)
    if (line && line->LineIndex() == lineId) Owner().World().DestroyNow(&line->Owner());
  // References to destroyed lines read as null, which is what this removes.
  std::erase_if(allToolLines_, [](const engine::Ref<MeshLineRenderer>& line) { return !line; });
  const auto belongs = [lineId](const MeshLine& record) { return record.InstanceId == lineId; };
  std::erase_if(lineData_, belongs);
  // Segments still waiting would otherwise bring the line back.
  std::erase_if(lineQueue_, belongs);
}

void DrawMeshLineManager::EraseLines() {
  EraseClientLines();
  if (Listener()) Listener()->EraseSealerLines(0);
}

// Publishes nothing, so an erasure by another user is not sent back to the session.
void DrawMeshLineManager::EraseClientLines() {
  for (MeshLineRenderer* line : std::exchange(allToolLines_, {}))
    if (line) Owner().World().DestroyNow(&line->Owner());
  lineData_.clear();
  removedLineIndexes_.clear();
  usedInstanceIds_.clear();
  lineQueue_.clear();
  storedStarts_.clear();
}

// Stored and received lines -----------------------------------------------------------------------------

void DrawMeshLineManager::ReceiveSegment(int lineId, std::span<const Vec3> encoded) {
  if (removedLineIndexes_.contains(lineId)) return;
  const std::optional<LineSegment> segment = LineSegment::Decode(encoded);
  if (!segment) return engine::Log::Warning("[Tools] A malformed segment of line {} was dropped", lineId);
  if (!TakeStored(lineId, *segment)) EnqueueLineSegment(segment->ToRecord(lineId));
}

// Late joiners also receive the segments that are already in the saved layout. Returns true for one of those.
bool DrawMeshLineManager::TakeStored(int lineId, const LineSegment& segment) {
  constexpr float kTolerance = 0.001f;  // metres: the package has the points as text
  if (segment.points.empty()) return false;
  // A line has one entry for each stored segment, so the first point tells them apart: a start
  // 0.0004 m away matches, one 0.002 m away does not.
  const auto [first, last] = storedStarts_.equal_range(lineId);
  const auto stored = std::find_if(
      first, last, [&](const auto& start) { return glm::distance(start.second, segment.points.front()) < kTolerance; });
  if (stored == last) return false;
  // An entry serves one match, so a later segment with the same start counts as new.
  storedStarts_.erase(stored);
  return true;
}

void DrawMeshLineManager::LoadToolLinesFromLayout(const ToolLines& lines) {
  // A copy, because the colour is rewritten and the record then moved, while the package stays as
  // it is.
  for (MeshLine record : lines.Lines) {
    record.ColourString = ColorExtensions::ToRGBAString(LineSegment::Quantised(record.LineColour()));
    if (const std::vector<Vec3> points = record.LinePositions(); !points.empty())
      storedStarts_.emplace(record.InstanceId, points.front());
    EnqueueLineSegment(std::move(record));
  }
}

void DrawMeshLineManager::EnqueueLineSegment(MeshLine record) {
  // Reserved on queueing, so a local line started before this one is drawn cannot take its id.
  usedInstanceIds_.insert(record.InstanceId);
  lineQueue_.push_back(std::move(record));
}

engine::Routine DrawMeshLineManager::DrawClientLines() {
  while (!lineQueue_.empty()) {
    const int lineId = lineQueue_.front().InstanceId;
    // Read before the move below, which leaves the front record without reliable contents.
    const LineSegment segment = LineSegment::FromRecord(lineQueue_.front());
    // Recorded before drawing, so a save during the waits finds the segment once, either here or
    // in the queue. Segments that cannot be drawn are kept for saving too.
    lineData_.push_back(std::move(lineQueue_.front()));
    lineQueue_.pop_front();
    if (!segment.IsDrawable()) {
      engine::Log::Warning("[Tools] A stored segment of line {} has impossible values and is not shown", lineId);
      continue;
    }

    // Held as a reference because the line may be erased between two frames; it then turns null
    // and the loop ends.
    engine::Ref<MeshLineRenderer> line = FindUnfinishedLine(lineId);
    if (!line) line = CreateLine(lineId, segment);
    for (size_t i = 0; line && i < segment.points.size(); ++i) {
      line->AddPoint(segment.points[i]);
      co_await engine::NextFrame();
    }
    // Without the final mark the line stays open, and the next segment with its id continues it
    // through FindUnfinishedLine.
    if (line && segment.isFinal) line->FinishLine();
    // A line made while erasing has missed SetLineColliderStates.
    if (line && isErasing_) line->SetColliderState(true);
  }
}

MeshLineRenderer* DrawMeshLineManager::FindUnfinishedLine(int lineId) const {
  // The line in the user's hand is left out, so received points cannot run into it.
  for (MeshLineRenderer* line : allToolLines_)
    if (line && line != localLine_.Get() && line->LineIndex() == lineId && !line->HasFinished()) return line;
  return nullptr;
}

// The layout package ------------------------------------------------------------------------------------

std::shared_ptr<const ToolLines> DrawMeshLineManager::SaveToolLinesToLayout() const {
  if (lineData_.empty() && lineQueue_.empty()) return nullptr;
  const auto lines = std::make_shared<ToolLines>();
  lines->Lines = lineData_;
  // Queued segments follow the drawn ones, which keeps the segments of a line in order for the
  // next load.
  lines->Lines.insert(lines->Lines.end(), lineQueue_.begin(), lineQueue_.end());
  return lines;
}

std::string_view DrawMeshLineManager::PackageEntry() const {
  return LayoutPackage::XML_FILENAME_TOOL_LINES;
}

void DrawMeshLineManager::ReadFrom(const LayoutPackage& stored) {
  if (stored.ToolMeshLines) LoadToolLinesFromLayout(*stored.ToolMeshLines);
}

void DrawMeshLineManager::WriteTo(LayoutPackage& package) {
  package.ToolMeshLines = SaveToolLinesToLayout();
}

}  // namespace brindlow
