#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string_view>
#include <vector>

#include "engine/core/Layers.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "inspection/measuring/IAutoDimensions.h"
#include "inspection/measuring/MeasurementActions.h"
#include "inspection/measuring/MeasurementType.h"
#include "shell/IVisitTool.h"
#include "shell/RemoteEditQueue.h"
#include "ui/ToolScope.h"

namespace engine {
class Material;
class Template;
}  // namespace engine

namespace brindlow {

class IGazeRay;
class RulerEndNode;
class RulerLine;

// The measuring tool, and the owner of all rulers. Pressing the trigger begins a ruler or grabs an end of one. That end
// follows the pointer. Releasing the trigger keeps the ruler if the end is on something that can be measured.
class MeasurementBehaviour : public engine::Component, public IMeasurementActionHandler, public IVisitTool {
  RECORD(MeasurementBehaviour);

 public:
  enum class MeasurementMode { CreateNode, ModifyNode };
  struct Look {
    engine::Color colour;
    std::shared_ptr<engine::Material> body, leaderLine;
  };
  static constexpr std::string_view MEASUREMENT_INCOMPATIBLE_TAG = "Measurement Incompatible";
  static constexpr int kMaximumTries = 241;  // two minutes, for a ruler whose parts have not been loaded
  static inline engine::Ref<MeasurementBehaviour> Instance;

  bool IsVertexSnapping = true;  // to the nearest vertex of the triangle that is pointed at

  // The menu's cells ------------------------------------------------------------------------------
  void ChangeMeasurementType(MeasurementType measurementType, bool isOn);
  void MeasurePoint(bool isOn) { ChangeMeasurementType(MeasurementType::PointToPoint, isOn); }
  void MeasureDelete(bool isOn);
  void MeasureDeleteAll();  // asks first
  void VertexSnap(bool isOn) { IsVertexSnapping = isOn; }
  static void MeasureUnits(bool isInches);

  // Rulers ----------------------------------------------------------------------------------------
  const std::vector<engine::Ref<RulerLine>>& Rulers() const { return rulers_; }  // oldest first
  void RemoveAll();                                                              // that this user may remove
  void ForceClearAllRulers();
  void EndVisit() override { ForceClearAllRulers(); }

  bool MeasurementCreationActive() const { return currentMeasurementType_ != MeasurementType::None; }
  MeasurementMode Mode() const { return activeNode_ ? MeasurementMode::ModifyNode : MeasurementMode::CreateNode; }
  static bool IsClient();
  bool CanCreateRulerOnHit() const;
  static bool CanCreateRulerForCurrentTabletopState(MeasurementType measurementType);

  // For rulers and their ends -------------------------------------------------------------------------
  const Look& RulerLook(bool isClientRuler);
  bool IsRulerOnlyAttachedToModels(const RulerEndNode* end) const;
  static float UnitScaleOf(const engine::SceneObject& part);  // metres in a unit of its model
  void OnEndPointedAt(RulerEndNode& end, const IGazeRay* ray);
  void OnEndLeft(const IGazeRay* ray);
  void RemoveRuler(const RulerLine& ruler);  // called by the ruler when it removes itself

  // Other users' rulers (MeasurementBehaviourRemote.cpp) --------------------------------------------------
  void SetActiveState(bool isActive) override;
  void MeasurementPointToPoint(int instanceId, const std::vector<StringVector3Struct>& positionStructs) override;
  void MeasurementOffset(int instanceId, const std::vector<StringVector3Struct>& positionStructs) override;
  void MeasurementPointToFloor(int instanceId, const StringVector3Struct& positionStruct) override;
  void MeasurementPosition(int instanceId, const StringVector3Struct& positionStruct) override;
  void NewMeasurementIndexReceived(int index);  // new rulers are numbered after it

  void AddModelRulerManager(int instance, engine::Ref<IAutoDimensions> modelRulerManager);
  // `properties`: the ruler's index in x, 1 or 0 for on or off in y.
  void UpdateAutoDimension(int instance, engine::Vec3 properties, engine::Vec3 pointA, engine::Vec3 pointB);

  // No caller yet.
  void MeasureOffset(bool isOn) { ChangeMeasurementType(MeasurementType::Offset, isOn); }
  void MeasureFloor(bool isOn) { ChangeMeasurementType(MeasurementType::Floor, isOn); }
  void MeasurePosition(bool isOn) { ChangeMeasurementType(MeasurementType::Position, isOn); }
  void SetMeasureMode(bool isEnabled);  // whether their ends can be dragged
  void OnExplodeModeToggled(bool explodeMode);

 protected:
  void OnWake() override;
  void OnUpdate() override;
  void OnDestroy() override;

 private:
  struct Pick {  // where a ruler's end would go
    engine::SceneObject* object = nullptr;
    engine::Vec3 localPoint{0};
  };
  using Points = std::vector<StringVector3Struct>;

  void BindTool();
  void StartMeasurementCreation();
  void StopMeasurementCreation();
  void DeleteMeasurement();
  void BeginRuler();
  void BeginDrag(RulerEndNode& end);
  void CancelDrag();
  std::optional<Pick> PointerPick() const;
  void FollowPointer(RulerEndNode& end, const std::optional<Pick>& pick);
  void ShowIndicators(const std::optional<Pick>& pick);
  void OnOverlayMenuActiveStateChanged(bool overlayMenuActive);
  RulerLine& CreateMeasurementRuler(MeasurementType measurementType, int instance);

  void Receive(MeasurementType type, int instanceId, const Points& points);
  void Apply(MeasurementType type, int instanceId, const Points& points);
  RulerLine* FindShared(int instanceId) const;

  std::shared_ptr<engine::Template> pointToPointRuler_, offsetRuler_, floorRuler_, positionRuler_;
  engine::Ref<engine::SceneObject> axisIndicator_, vertexSnapIndicator_;
  engine::LayerMask measureCompatibleLayers_, measurementLayer_, sceneGeometryLayer_, ignoreForVertexSnapLayer_,
      cadModelLayer_;
  std::shared_ptr<engine::Material> mainRulerLineMaterialTemplate_, labelOffsetLineMaterialTemplate_;
  engine::Color labelColorHost_{0, 0.7518f, 1, 1}, labelColorPassive_{1, 0.5019f, 0, 1};
  float labelOffsetMatAlpha_ = 0.5f;
  ControllerTooltipsManager::Message rulerCreateMultiPointTooltipMessage_, rulerCreateSinglePointTooltipMessage_,
      rulerDeleteTooltipMessage_;

  MeasurementType currentMeasurementType_ = MeasurementType::None;
  bool isDeleting_ = false;
  bool isOverlayMenuOpen_ = false;
  ToolScope hint_;
  Look hostLook_, passiveLook_;
  std::vector<engine::Ref<RulerLine>> rulers_;
  engine::Ref<RulerEndNode> activeNode_;       // under the pointer
  engine::Ref<RulerLine> activeRuler_;         // being made or changed
  engine::Ref<RulerEndNode> activeRulerNode_;  // its end that follows the pointer

  int nextInstanceId_ = 0;
  RemoteEditQueue delayedMeasurements_{kMaximumTries};
  std::map<int, engine::Ref<IAutoDimensions>> alignableInstances_;
};

}  // namespace brindlow
