#pragma once

#include <string>
#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "inspection/measuring/MeasurementType.h"
#include "inspection/measuring/RulerEndNode.h"
#include "layoutmodel/ProductionLayoutConfiguration.h"

namespace engine {
class Renderable;
class UiImage;
class UiText;
}  // namespace engine

namespace brindlow {

class DraggableAnnotationHandler;

enum class RulerType { PointToPoint, PointToFloor, Position, Offset };  // not the numbers of MeasurementType
ENUM_NAMES(RulerType, PointToPoint, PointToFloor, Position, Offset)

// One measurement in the scene. It extends between the attachment points of its ends, and its label shows the length or
// the coordinates. Labels call the upright axis Z, as CAD programs do.
class RulerLine : public engine::Component {
  RECORD(RulerLine);

 public:
  static constexpr int kNotShared = -1;

  MeasurementType Kind() const;
  RulerEndNode* RulerLineStartNode() const { return rulerLineStartNode_; }
  RulerEndNode* RulerLineEndNode() const { return rulerLineEndNode_; }  // of the two-point kinds
  engine::SceneObject* AttachmentPointStart() const { return rulerLineStartNode_->AttachmentPoint(); }
  engine::SceneObject* AttachmentPointEnd() const;
  const std::string& LabelText() const;

  int InstanceId() const { return instanceId_; }
  void SetInstance(int instanceId) { instanceId_ = instanceId; }
  bool IsClientRuler() const { return isClientRuler_; }  // made in a session by a follower; not shared
  void SetIsClient(bool isClientRuler);                  // also colours it

  void SetSelectable(bool isSelectable);  // whether its ends can be dragged
  void SetCollidable(bool isCollidable);  // whether rays meet it
  bool ShouldMeasurementBeActive() const;
  bool IsRulerValidInTabletop() const;
  void OnExplode() { Owner().SetActive(false); }
  void OnExitExplode();

  void NotifyPosition() const;  // sends it to the other users
  void Remove();                // a presenter also removes it for the other users

  // No caller yet.
  engine::Vec3 AttachmentPointEndPosition() const { return engine::Vec3(Points().end); }

 protected:
  void OnWake() override;
  void OnDestroy() override;

 private:
  struct Segment {
    glm::dvec3 start{0}, end{0};
    bool operator==(const Segment&) const = default;
  };
  struct Reading {  // the values that the label shows
    Segment points;
    float scale = 0;
    ProductionLayoutConfiguration::UnitType units{};
    bool operator==(const Reading&) const = default;
  };

  Segment Points() const;  // in the world
  bool IsOnlyAttachedToModels() const;
  double Zoom() const;
  void Send(const StringVector3Struct& start, const StringVector3Struct& end) const;

  void OnDraggableAnnotationUpdated();
  void UpdateLabelText(const Segment& points);
  void UpdateRulerLine(engine::Vec3 start, engine::Vec3 end);
  void KeepLabelLegible();
  void TabletopModeResponder(bool isTabletopMode);
  void OnPopUpActivated();

  RulerType rulerType_ = RulerType::PointToPoint;
  engine::Ref<engine::SceneObject> rulerLine_;  // the body: one unit long along y
  engine::Ref<RulerEndNode> rulerLineStartNode_, rulerLineEndNode_;
  engine::Ref<engine::SceneObject> floorMark_;
  std::vector<engine::Ref<engine::SceneObject>> offsetAxis_;  // bars along the engine's x, y and z
  engine::Ref<engine::UiText> rulerText_;
  engine::Ref<engine::UiImage> labelBackgroundImage_;
  std::vector<engine::Ref<engine::Renderable>> mainRulerLineRenderers_, labelAnnotationLineRenderers_;
  engine::Ref<DraggableAnnotationHandler> draggableAnnotationHandler_;

  int instanceId_ = kNotShared;
  bool isClientRuler_ = false;
  bool isRemoved_ = false;
  Reading shown_;
};

}  // namespace brindlow
