#pragma once

#include <deque>
#include <map>
#include <memory>
#include <set>
#include <span>
#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "layout/editing/tools/LineSegment.h"
#include "layoutmodel/ILayoutContent.h"

namespace engine {
class Material;
class Template;
}  // namespace engine

namespace brindlow {

class MeshLineRenderer;
class ToolManager;

// Owns the lines drawn in a layout: samples the tool's tip while the trigger is held, erases, saves, and shares lines
// in a session. Stored and received segments wait in one queue and appear at one point a frame. Points are in the space
// of the layout root, which is the world's except on the table top.
class DrawMeshLineManager : public engine::Component, public ILayoutContent {
  RECORD(DrawMeshLineManager);

 public:
  static constexpr float MINIMUM_MOVE_DISTANCE = 0.01f;  // metres of the tip between two points
  static inline engine::Ref<DrawMeshLineManager> Instance;

  void Initialise(const ToolManager& toolManager);

  // The tool in hand. Switching it off finishes the line being drawn.
  void SetActiveState(bool isActive);
  void SetRayOrigin(engine::SceneObject* tip) { rayOrigin_ = tip; }
  void SetLineColliderStates(bool isErasing);
  void TriggerUpdate(bool isDown);

  // For lines that are started later.
  void SetWidth(float metres) { width_ = metres; }
  void SetColor(engine::Color colour) { color_ = colour; }
  void SetSelectedLineType(LineType type) { currentlySelectedLineType_ = type; }

  void EraseLines();  // all, and for the other users too

  // What another user did.
  void ReceiveSegment(int lineId, std::span<const engine::Vec3> encoded);
  void EraseClientLines();
  void EraseClientLine(int lineId);

  std::shared_ptr<const ToolLines> SaveToolLinesToLayout() const;  // with the queued segments; none without lines
  void LoadToolLinesFromLayout(const ToolLines& lines);
  std::string_view PackageEntry() const override;
  void ReadFrom(const LayoutPackage& stored) override;
  void WriteTo(LayoutPackage& package) override;

  engine::Template* GetSplineLineEndMarker(LineType type) const;  // none for a ribbon

 protected:
  void OnWake() override { Instance = this; }
  void OnUpdate() override;

 private:
  void StartDrawing();
  engine::Vec3 Tip() const;
  void SampleTip();
  void StopDrawing();
  void SendLineSegment();
  void EraseDrawing();
  void EraseLine(int lineId);

  bool TakeStored(int lineId, const LineSegment& segment);
  void EnqueueLineSegment(MeshLine record);
  engine::Routine DrawClientLines();
  MeshLineRenderer* FindUnfinishedLine(int lineId) const;
  MeshLineRenderer* CreateLine(int lineId, const LineSegment& look);

  std::shared_ptr<engine::Material> lineRendererMaterial_, splineLineRendererMaterial_;
  std::shared_ptr<engine::Template> triangleLineMarker_, squareLineMarker_, circleLineMarker_;

  engine::Ref<engine::SceneObject> lineParent_, rayOrigin_;
  float width_ = 0.01f;
  engine::Color color_{1, 0, 1, 1};
  LineType currentlySelectedLineType_ = LineType::FlatRibbon;
  bool active_ = false;
  bool isErasing_ = false;

  engine::Ref<MeshLineRenderer> localLine_;  // being drawn
  LineSegment localSegment_;                 // its points that are not stored and sent yet
  bool hasSentSegment_ = false;
  engine::Vec3 previousPoint_{0};  // in the world; kept from line to line
  int instanceId_ = 0;

  std::deque<MeshLine> lineQueue_;
  engine::RoutineHandle drain_;
  std::vector<engine::Ref<MeshLineRenderer>> allToolLines_;
  std::vector<MeshLine> lineData_;
  std::set<int> usedInstanceIds_;  // also of erased lines, whose segments the other users would drop
  std::set<int> removedLineIndexes_;
  std::multimap<int, engine::Vec3> storedStarts_;  // line id, first point of each segment of the package
};

}  // namespace brindlow
