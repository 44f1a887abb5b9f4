#pragma once

#include <string>
#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/render/DynamicRenderable.h"

namespace engine {

// How a mesh bends: which bones its vertices hang on, and shapes that it can be blended into. An asset
// beside its mesh, with a place for each of its vertices.
class Skin : public Object {
 public:
  struct BoneWeights {
    uint16_t bones[4] = {};
    float weights[4] = {1, 0, 0, 0};  // their sum is 1
  };
  struct Shape {
    std::string name;
    std::vector<Vec3> moves;  // from the mesh's position of each vertex, at full weight
  };
  std::vector<BoneWeights> boneWeights;  // none: only shapes
  std::vector<Mat4> meshToBones;         // for each bone, at rest
  std::vector<Shape> shapes;
};

// Shows a mesh that follows bones and blends shapes. Costs time only in frames in which they change.
class SkinnedMeshRenderer : public DynamicRenderable {
  RECORD(SkinnedMeshRenderer);
  const std::shared_ptr<engine::Mesh>& Mesh() const { return source_; }  // as it is at rest
  // A skin that does not fit the mesh is logged and left out.
  void SetMesh(std::shared_ptr<engine::Mesh> mesh, std::shared_ptr<Skin> skin);
  void SetBones(std::vector<Ref<SceneObject>> bones);  // in the skin's order

  int ShapeCount() const { return skin_ ? static_cast<int>(skin_->shapes.size()) : 0; }
  int FindShape(std::string_view name) const;  // -1 without one
  float ShapeWeight(int shape) const;          // percent; 0 for one that is not there
  void SetShapeWeight(int shape, float percent);

  void UpdateMesh() override;

 private:
  bool BonesMoved();
  void Bend();

  std::shared_ptr<engine::Mesh> source_;
  std::shared_ptr<Skin> skin_;
  std::vector<Ref<SceneObject>> bones_;
  std::vector<float> shapeWeights_;
  std::vector<Mat4> pose_;  // from the mesh to the owner by each bone, as last shown
  bool changed_ = true;
};

}  // namespace engine
