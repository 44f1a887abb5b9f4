#pragma once

#include <memory>
#include <vector>

#include "engine/physics/MeshCollider.h"
#include "engine/render/MeshRenderer.h"
#include "layout/editing/tools/StrokePlane.h"
#include "layoutmodel/package/ToolLines.h"

namespace brindlow {

// Turns the points of a drawn line into geometry: a double-sided ribbon in the plane of the stroke, which grows with
// each point. For the other line types the ribbon is a preview, which a tube replaces when the line is finished.
class MeshLineRenderer : public engine::Component {
 public:
  using Requires = engine::Companions<engine::MeshRenderer, engine::MeshCollider>;

  int LineIndex() const { return lineIndex_; }
  void SetLineIndex(int lineId) { lineIndex_ = lineId; }
  void SetWidth(float metres) { lineSize_ = metres; }
  void SetType(LineType type) { type_ = type; }
  void SetColliderState(bool isOn);  // an unfinished line is hit as far as it has come by this call

  void AddPoint(engine::Vec3 point);  // in the owner's space; ignored once the line is finished
  void FinishLine();                  // a tube is built on a worker, and shows a few frames later
  bool HasFinished() const { return hasFinished_; }

 protected:
  void OnWake() override;
  void OnDestroy() override { DestroyMarkers(); }

 private:
  struct Ribbon {
    std::vector<engine::Vertex> vertices;
    std::vector<uint32_t> indices;
    engine::Bounds bounds;
  };

  void BuildRibbon();
  void AddEdge();
  void SetEdge(size_t index);
  void ShowRibbon();
  void UpdateMarkers();
  engine::SceneObject* CreateSplineLineEndMarker(engine::Vec3 point);
  void DestroyMarkers();
  engine::Routine CreateSpline();

  int lineIndex_ = 0;
  float lineSize_ = 0.05f;
  LineType type_ = LineType::FlatRibbon;
  bool hasFinished_ = false;

  std::shared_ptr<Ribbon> ribbon_ = std::make_shared<Ribbon>();  // the mesh reads it in place
  std::shared_ptr<engine::Mesh> mesh_;
  std::vector<engine::Vec3> points_;
  StrokePlane plane_;
  engine::Vec3 normal_{0};  // of the plane as the ribbon shows it
  engine::Ref<engine::SceneObject> startMarker_, endMarker_;
};

}  // namespace brindlow
