/*
 * Turns one recorded path into a ghost, a line and sample markers, spread over several frames.
 * DisplayPath does the cheap part at once: it places the display, chooses the ghost's material and
 * makes the ghost of a head or hand. BuildGhostAndLine then resumes on each call where its time
 * slice ran out, first copying a component's ghost, then reading the points, then filling line
 * pieces. UpdateMarkers brings the number of shown markers towards what the current visibility
 * asks for. ClearCurrentPath undoes all of this and gives the display back to the manager, so
 * every per-path field must be reset there or in DisplayPath.
 */
#include "pathanalysis/display/PathDisplay.h"

#include <numeric>

#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/scene/ParentConstraint.h"
#include "input/player/DeviceManager.h"
#include "layout/editing/StoredPlaces.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/swap/OriginalComponentModel.h"
#include "model/ObjectDuplicator.h"
#include "pathanalysis/display/PathDisplayManager.h"
#include "pathanalysis/display/PathNodeIndicator.h"
#include "pathanalysis/display/UserPathGhostVisuals.h"
#include "shell/ColorExtensions.h"
#include "ui/space/GlobalMaterialsManager.h"

namespace brindlow {

using engine::Material;
using engine::SceneObject;

COMPONENT(PathDisplay, FIELD(avatarContainer_).Required(), FIELD(avatarComponentFallback_).Required(),
          FIELD(avatarTemplate_).Required(), FIELD(originalNodeMat_).Required(), FIELD(originalLineMat_).Required(),
          FIELD(dotRenderer_).Required(), FIELD(originalDotMat_).Required(), FIELD(originalUserMat_).Required())

namespace {

constexpr const char* EMISSION_COLOR_STRING = "_EmissionColor";
// Weakens the emission to a third: a channel of 0.9 becomes 0.3.
constexpr float EMISSION_FACTOR = 1.0f / 3;
constexpr float kLineWidth = 0.05f;
// A piece of this many steps has one point more, up to 1001, because it shares its first point
// with the piece before.
constexpr size_t kStepsOfLinePiece = 1000;
constexpr size_t kMostSphereObjects = 500;  // of one path

// Keeps the material's own alpha, so that a translucent ghost stays translucent whatever alpha the
// colour has.
void Tint(Material& material, const engine::Color& colour) {
  material.SetMainColor(ColorExtensions::ModifyAlpha(colour, material.MainColor().a));
}

// Fills each material slot with the same material, so a renderer with three slots keeps three and
// one without any gets one. Inactive renderers are included, or parts switched on later would show
// their old materials.
void Paint(SceneObject& object, const std::shared_ptr<Material>& material) {
  for (auto* renderer : object.GetAllBelow<engine::Renderable>(engine::Reach::InactiveToo))
    renderer->SetSharedMaterials({std::max<size_t>(renderer->SharedMaterials().size(), 1), material});
}

}  // namespace

// The copies belong to this display, so tinting one path leaves the others and the originals as
// they are. They are made once and outlive the single path, unlike the ghost's material, which
// DisplayPath makes anew.
void PathDisplay::OnWake() {
  nodeMatInstance_ = Material::Copy(*originalNodeMat_);
  lineMatInstance_ = Material::Copy(*originalLineMat_);
  dotRenderer_->SetSharedMaterial(Material::Copy(*originalDotMat_));
}

// Needs a display that is free and a path with at least one node. The line and a component's ghost
// are not there yet on return; they come with later calls of BuildGhostAndLine.
void PathDisplay::DisplayPath(std::shared_ptr<Path> path, PathDisplayManager* manager) {
  assert(!pathToDisplay_ && path->StartNode());
  displayManager_ = manager;
  pathToDisplay_ = std::move(path);
  pathToDisplay_->CurrentPathDisplay = this;
  // ShowDots stores its points relative to this position, so the display must stand here before
  // the line is built.
  Owner().SetPosition(StoredPlaces::ToWorld(pathToDisplay_->StartNode()->Position()));
  SetVisibility(true);
  SetPathVisualsVisibility(true, true);
  SetPathGhostVisibility(true);

  distance_ = 0;
  // A hand has no line, so it counts as complete from the start and BuildGhostAndLine returns at
  // once.
  isLineComplete_ = IsHand();
  needsComponentGhost_ = Type() == TrackedObjectType::Component;
  // The choice must match SetTrackedObjectVisualColor, which sets the emission of a component's
  // ghost but the main colour of a head or hand.
  ghostObjectMatInstance_ =
      Material::Copy(needsComponentGhost_ ? *BaseGlobalMaterialsManager::Instance->GhostCloneMat() : *originalUserMat_);
  avatarComponentFallback_->SetActive(false);
  if (!needsComponentGhost_) MakeAvatarGhost();
  UpdateAvatarPosition(0);
}

// The path is released before UpdateVisibility, which switches the display off because there is
// none. Returning to the pool comes last, as the manager may hand the display out again from then
// on.
void PathDisplay::ClearCurrentPath() {
  DetachParentConstraint();
  pathToDisplay_.reset();
  additionalDisplaysToManage_.clear();
  if (ghostVisuals_) {
    ghostVisuals_->SetActive(false);  // the display may be used again in this frame
    Owner().World().Destroy(ghostVisuals_);
  }
  ghostVisuals_ = nullptr;
  userGhostVisuals_ = nullptr;
  linePoints_.clear();
  // The pieces stay as empty renderers, and AddLinePiece fills them again for the next path.
  for (engine::LineRenderer* piece : linePieces_) piece->SetPointCount(0);
  usedLinePieces_ = 0;
  dotRenderer_->SetMesh(nullptr);
  // Otherwise the listeners of this path would also be called when the next path's line is
  // complete.
  LineCompleted.Clear();
  UpdateVisibility();
  shownMarkers_ = 0;
  // The markers are handed over still switched on; the manager hides them within its time budget.
  // The exchange leaves an empty list, so the next path can't take them for its own.
  displayManager_->ReturnNodeIndicatorsToPool(std::exchange(nodeIndicators_, {}));
  displayManager_->ReturnPathDisplayToPool(this);
}

// The ghost -----------------------------------------------------------------------------------------------

SceneObject* PathDisplay::MakeControllerModel() const {
  return DeviceManager::Instance->GetDevicePlatformController(displayManager_->DevicePlatform(),
                                                              Type() == TrackedObjectType::RightHand);
}

void PathDisplay::MakeAvatarGhost() {
  SetGhost(IsHand() ? MakeControllerModel() : avatarTemplate_->Make(avatarContainer_));
  userGhostVisuals_ = ghostVisuals_->Get<UserPathGhostVisuals>();
  Paint(*ghostVisuals_, ghostObjectMatInstance_);
}

SceneObject* PathDisplay::ShownComponent() const {
  ComponentInstance* component = pathToDisplay_->LinkedComponentInstance();
  return component ? &OriginalComponentModel::ShownFor(*component).Owner() : nullptr;
}

// Without a component in the layout, or if the copy fails, the fallback object stands in and
// ghostVisuals_ stays null.
void PathDisplay::MakeComponentGhost() {
  const SceneObject* component = ShownComponent();
  SceneObject* ghost =
      component ? ObjectDuplicator::DuplicateObject(*component, false, ghostObjectMatInstance_) : nullptr;
  if (ghost) return SetGhost(ghost);
  engine::Log::Warning("Failed to find Component Instance for path {}, no ghost visuals created",
                       pathToDisplay_->ObjectName);
  avatarComponentFallback_->SetActive(true);
}

void PathDisplay::SetGhost(SceneObject* ghost) {
  // Read before the new parent is set, because the world scale depends on the parent. It then
  // becomes the ghost's local scale in the container.
  const engine::Vec3 scale = ghost->WorldScale();
  ghostVisuals_ = ghost;
  ghost->SetParent(avatarContainer_, engine::KeepPose::Local);
  ghost->SetLocalPose(engine::Vec3(0), engine::kNoRotation);
  ghost->SetLocalScale(scale);
}

// Blends between the two nodes around the time. With the previous node at 2.0 s, the next 0.5 s
// later and a time of 2.2 s, the fraction is 0.4. Clamping keeps the ghost from overshooting
// either node.
void PathDisplay::UpdateAvatarPosition(double seconds) {
  const PathNode* next = pathToDisplay_->GetFirstNodeAfterTime(seconds);
  if (!next) return;
  const PathNode* previous = next->Previous();
  // The first node has nothing to blend from, and two nodes with the same time would lead to a
  // division by zero, so the next node's pose is taken as it is.
  if (!previous || !(next->TimeSincePrevious() > 0))
    return avatarContainer_->SetPose(StoredPlaces::ToWorld(next->Position()), next->Rotation());
  const float fraction =
      engine::Clamp01(static_cast<float>((seconds - previous->TimeSinceStart) / next->TimeSincePrevious()));
  avatarContainer_->SetPose(StoredPlaces::ToWorld(engine::Lerp(previous->Position(), next->Position(), fraction)),
                            engine::Lerp(previous->Rotation(), next->Rotation(), fraction));
}

// Line and markers ----------------------------------------------------------------------------------------

bool PathDisplay::BuildGhostAndLine(const engine::TimeSlice& slice) {
  if (isLineComplete_) return true;
  if (slice.IsSpent()) return false;
  // The exchange clears the flag first, so the copy is made once per path even if it fails.
  if (std::exchange(needsComponentGhost_, false)) MakeComponentGhost();
  const Path::PathNodes& nodes = pathToDisplay_->Nodes;
  // The number of points read so far is also the index of the next node, which is how the loop
  // resumes in a later frame.
  while (linePoints_.size() < nodes.size()) {
    if (slice.IsSpent()) return false;
    const engine::Vec3 point = StoredPlaces::ToWorld(nodes[linePoints_.size()]->Position());
    if (!linePoints_.empty()) distance_ += glm::distance(linePoints_.back(), point);
    linePoints_.push_back(point);
  }
  // Piece n starts at point n * 1000. For 2500 points the pieces cover 0 to 1000, 1000 to 2000 and
  // 2000 to 2499; then 3 * 1000 + 1 is no longer below 2500 and the loop ends. A path of one point
  // gets no piece.
  while (usedLinePieces_ * kStepsOfLinePiece + 1 < linePoints_.size()) {
    AddLinePiece();
    if (slice.IsSpent()) return false;
  }
  // The dots are made from linePoints_, so this has to come before the points are dropped.
  if (HasDotsForMarkers()) ShowDots();
  linePoints_.clear();
  // Set before the event, so that a listener which asks for Distance() already gets the value.
  isLineComplete_ = true;
  LineCompleted();
  return true;
}

std::optional<float> PathDisplay::Distance() const {
  return isLineComplete_ && !IsHand() ? std::optional(static_cast<float>(distance_)) : std::nullopt;
}

// Each piece begins at the last point of the one before.
void PathDisplay::AddLinePiece() {
  // Creates a renderer only when those left from earlier paths are used up.
  if (usedLinePieces_ == linePieces_.size()) {
    auto* piece = Owner().World().Create("Line", &Owner())->Add<engine::LineRenderer>();
    piece->SetWidths(kLineWidth, kLineWidth);
    piece->SetSharedMaterial(lineMatInstance_);
    // The line may have been hidden while it was still being built; a new piece has to follow
    // that.
    piece->SetEnabled(showsLine_);
    linePieces_.emplace_back(piece);
  }
  const auto rest = std::span(linePoints_).subspan(usedLinePieces_ * kStepsOfLinePiece);
  engine::LineRenderer& piece = *linePieces_[usedLinePieces_++];
  // Takes up to 1001 points, the last of which is the first of the next piece.
  piece.SetPoints(rest.first(std::min(rest.size(), kStepsOfLinePiece + 1)));
  piece.UpdateMesh();  // now, so that it counts towards the slice
}

void PathDisplay::ShowDots() {
  // The arrays live in a shared object that is passed along as the data's owner; as plain locals
  // they would be gone when this method returns.
  struct Dots {
    std::vector<engine::ColoredPoint> points;
    std::vector<uint32_t> indices;
  };
  const auto dots = std::make_shared<Dots>();
  const engine::Vec3 origin = Owner().Position();
  dots->points.reserve(linePoints_.size());
  for (const engine::Vec3 point : linePoints_) dots->points.push_back({point - origin});
  dots->indices.resize(dots->points.size());
  std::iota(dots->indices.begin(), dots->indices.end(), 0u);
  const engine::MeshPart all{.indexCount = static_cast<uint32_t>(dots->indices.size()),
                             .topology = engine::Topology::Points};
  engine::MeshData data{.owner = dots, .points = dots->points, .indices = dots->indices, .parts = {all}};
  dotRenderer_->SetMesh(std::make_shared<engine::Mesh>("Samples", std::move(data)));
}

// A head's markers show the facing, which a dot can't.
bool PathDisplay::HasDotsForMarkers() const {
  // A component path of 500 nodes still gets marker objects, one of 501 gets dots.
  return Type() == TrackedObjectType::Component && pathToDisplay_->Nodes.size() > kMostSphereObjects;
}

// Zero for a hidden path or line makes UpdateMarkers switch the markers off, and a later change of
// visibility brings them back.
size_t PathDisplay::WantedMarkers() const {
  return visibleState_ && showsLine_ && !IsHand() && !HasDotsForMarkers() ? pathToDisplay_->Nodes.size() : 0;
}

void PathDisplay::UpdateMarkers(const engine::TimeSlice& slice) {
  // The shown markers are always the first shownMarkers_ of the list. Hiding works from the end
  // and showing continues from there, so either can stop at any point and go on in a later frame.
  const size_t wanted = WantedMarkers();
  while (shownMarkers_ > wanted && !slice.IsSpent()) nodeIndicators_[--shownMarkers_]->Owner().SetActive(false);
  for (; shownMarkers_ < wanted && !slice.IsSpent(); ++shownMarkers_) {
    // Hidden markers keep their node and material. If 300 were fetched and hiding stopped at 120,
    // showing goes on at index 120 and fetches nothing before index 300.
    if (shownMarkers_ == nodeIndicators_.size()) {
      PathNodeIndicator* marker = nodeIndicators_.emplace_back(displayManager_->GetAvailablePathNodeIndicator());
      marker->SetLinkedPathNode(*pathToDisplay_->Nodes[shownMarkers_], *pathToDisplay_);
      marker->SetMaterial(nodeMatInstance_);
    }
    nodeIndicators_[shownMarkers_]->Owner().SetActive(true);
  }
}

// Visibility and colour -----------------------------------------------------------------------------------

void PathDisplay::SetVisibility(bool isVisible) {
  visibleState_ = isVisible;
  UpdateVisibility();
}

void PathDisplay::UpdateVisibility() {
  // A display without a path stays off, whatever visibility was asked for.
  Owner().SetActive(pathToDisplay_ && visibleState_);
}

void PathDisplay::SetPathVisualsVisibility(bool isVisible, bool updateClassVariable) {
  if (updateClassVariable) SetPathVisualsVisible(isVisible);
  // Line pieces and dots change at once; the markers follow through WantedMarkers when
  // UpdateMarkers next runs.
  showsLine_ = isVisible;
  for (engine::LineRenderer* piece : linePieces_) piece->SetEnabled(isVisible);
  dotRenderer_->SetEnabled(isVisible);
}

void PathDisplay::SetPathGhostVisibility(bool isVisible) {
  avatarContainer_->SetActive(isVisible);
}

void PathDisplay::SetPathVisualsColor(const engine::Color& colour) {
  Tint(*nodeMatInstance_, colour);
  Tint(*lineMatInstance_, colour);
  Tint(*dotRenderer_->SharedMaterial(), colour);
  SetTrackedObjectVisualColor(colour);
  // Only the ghosts of these displays take the colour; their lines and markers keep their own.
  for (PathDisplay* display : additionalDisplaysToManage_) display->SetTrackedObjectVisualColor(colour);
}

// For a component, (0.9, 0.6, 0.3) gives an emission of (0.3, 0.2, 0.1), while its main colour
// stays.
void PathDisplay::SetTrackedObjectVisualColor(const engine::Color& colour) {
  if (TrackedObjectIsAvatarRelated()) return Tint(*ghostObjectMatInstance_, colour);
  ghostObjectMatInstance_->SetColor(
      EMISSION_COLOR_STRING, {colour.r * EMISSION_FACTOR, colour.g * EMISSION_FACTOR, colour.b * EMISSION_FACTOR, 1});
}

void PathDisplay::ManageAdditionalDisplays(std::vector<engine::Ref<PathDisplay>> displays) {
  additionalDisplaysToManage_ = std::move(displays);
}

// Videos --------------------------------------------------------------------------------------------------

void PathDisplay::AttachParentConstraint() {
  // A second call before DetachParentConstraint changes nothing, so no second model or constraint
  // is made.
  if (controllerModel_ || componentConstraint_) return;
  if (IsHand()) {
    controllerModel_ = MakeControllerModel();
    // Under the manager it is not affected when SetVisibility switches this display off.
    controllerModel_->SetParent(&displayManager_->Owner());
    controllerModel_->Add<engine::ParentConstraint>()->SetSource(avatarContainer_);
    return;
  }
  SceneObject* component = ShownComponent();
  if (!component || component->Get<engine::ParentConstraint>()) return;  // it follows something else
  componentConstraint_ = component->Add<engine::ParentConstraint>();
  componentConstraint_->SetSource(avatarContainer_);
}

// Both members are emptied as they are read, so repeated calls do nothing, and ClearCurrentPath
// can call this without knowing whether anything was attached.
void PathDisplay::DetachParentConstraint() {
  if (SceneObject* model = std::exchange(controllerModel_, nullptr)) Owner().World().Destroy(model);
  engine::ParentConstraint* constraint = std::exchange(componentConstraint_, nullptr);
  if (!constraint) return;
  // The source is removed first, so that the constraint no longer follows the ghost when the
  // component is put back.
  constraint->SetSource(nullptr);
  // The rest pose is used only from a constraint that has woken; otherwise the component is left
  // where it is.
  if (constraint->HasWoken())
    constraint->Owner().SetPose(constraint->RestPose().position, constraint->RestPose().rotation);
  Owner().World().Destroy(constraint);
}

}  // namespace brindlow
