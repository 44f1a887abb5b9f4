#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "engine/core/Event.h"
#include "engine/data/Record.h"
#include "engine/scene/Template.h"
#include "layoutmodel/paths/Path.h"
#include "shell/Property.h"

namespace engine {
class LineRenderer;
class Material;
class MeshRenderer;
class ParentConstraint;
}  // namespace engine

namespace brindlow {

class PathDisplayManager;
class PathNodeIndicator;
class UserPathGhostVisuals;

// Shows one path: a ghost of what was tracked at the playback's time and, except for a hand, a line with a marker at
// each sample. The spheres of a component's long path are not objects, but shaded points of one mesh.
class PathDisplay : public engine::Component {
  RECORD(PathDisplay);

 public:
  engine::Event<> LineCompleted;

  void DisplayPath(std::shared_ptr<Path> path, PathDisplayManager* manager);
  void ClearCurrentPath();  // returns the display to the pool
  const std::shared_ptr<Path>& PathToDisplay() const { return pathToDisplay_; }
  UserPathGhostVisuals* UserGhostVisuals() const { return userGhostVisuals_; }  // of a head path
  bool TrackedObjectIsAvatarRelated() const { return Type() != TrackedObjectType::Component; }
  std::optional<float> Distance() const;  // the path's TotalDistance, once the line is complete

  void UpdateAvatarPosition(double seconds);  // before the path's start and after its end the ghost stays at that point

  void SetVisibility(bool isVisible);  // of everything
  // Of line and markers. With `updateClassVariable` it is the user's choice for this path, kept as PathVisualsVisible.
  void SetPathVisualsVisibility(bool isVisible, bool updateClassVariable);
  void SetPathGhostVisibility(bool isVisible);

  void SetPathVisualsColor(const engine::Color& colour);  // also of the ghost, and those of the additional displays
  void SetTrackedObjectVisualColor(const engine::Color& colour);
  void ManageAdditionalDisplays(std::vector<engine::Ref<PathDisplay>> displays);

  // For a video of the playback: the real component, or a controller model, follows in the ghost's place.
  bool NeedsParentConstraintInPostRecordingVideo() const { return Type() != TrackedObjectType::User; }
  void AttachParentConstraint();
  void DetachParentConstraint();  // the component returns to where it was

  // For the manager: each works until the slice is spent.
  bool BuildGhostAndLine(const engine::TimeSlice& slice);  // true when both are complete
  void UpdateMarkers(const engine::TimeSlice& slice);
  bool IsBuilt() const { return isLineComplete_ && shownMarkers_ == WantedMarkers(); }

  PROPERTY(bool, PathVisualsVisible, true)

 protected:
  void OnWake() override;

 private:
  TrackedObjectType Type() const { return pathToDisplay_->TrackedObjectType; }
  bool IsHand() const { return Type() == TrackedObjectType::RightHand || Type() == TrackedObjectType::LeftHand; }
  bool HasDotsForMarkers() const;
  size_t WantedMarkers() const;
  void ShowDots();
  void AddLinePiece();
  void UpdateVisibility();
  void MakeAvatarGhost();
  engine::SceneObject* ShownComponent() const;  // none when the layout no longer has it
  void MakeComponentGhost();
  void SetGhost(engine::SceneObject* ghost);
  engine::SceneObject* MakeControllerModel() const;

  // Set in the template.
  engine::Ref<engine::MeshRenderer> dotRenderer_;
  engine::Ref<engine::SceneObject> avatarContainer_;          // carries the playback's pose
  engine::Ref<engine::SceneObject> avatarComponentFallback_;  // for a component that is not in the layout
  std::shared_ptr<engine::Template> avatarTemplate_;
  std::shared_ptr<engine::Material> originalNodeMat_, originalLineMat_, originalDotMat_, originalUserMat_;

  engine::Ref<PathDisplayManager> displayManager_;
  std::shared_ptr<Path> pathToDisplay_;
  std::vector<engine::Ref<PathDisplay>> additionalDisplaysToManage_;
  std::shared_ptr<engine::Material> nodeMatInstance_, lineMatInstance_, ghostObjectMatInstance_;
  engine::Ref<engine::SceneObject> ghostVisuals_, controllerModel_;
  engine::Ref<UserPathGhostVisuals> userGhostVisuals_;
  engine::Ref<engine::ParentConstraint> componentConstraint_;
  bool visibleState_ = true;
  bool showsLine_ = true;
  bool needsComponentGhost_ = false;

  std::vector<engine::Vec3> linePoints_;                       // while they are read
  std::vector<engine::Ref<engine::LineRenderer>> linePieces_;  // several, as one long line would stall a frame
  size_t usedLinePieces_ = 0;
  double distance_ = 0;
  bool isLineComplete_ = false;
  std::vector<PathNodeIndicator*> nodeIndicators_;  // from the path's start on
  size_t shownMarkers_ = 0;                         // the first of these
};

}  // namespace brindlow
