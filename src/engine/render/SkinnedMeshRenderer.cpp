/*
 * Bends a mesh on the processor: blend shapes move the rest vertices first, then a weighted mix of
 * bone matrices places them. The setters only store their values and set changed_, and UpdateMesh
 * does the work when that flag is set or a bone has moved. The pose_ matrices link the two steps:
 * BonesMoved refreshes them and Bend reads them. SetMesh drops a skin whose counts differ from the
 * mesh's, because Bend indexes the skin by vertex.
 */
#include "engine/render/SkinnedMeshRenderer.h"

#include "engine/core/Log.h"
#include "engine/data/Fields.h"

namespace engine {

COMPONENT(SkinnedMeshRenderer, BASE(Renderable), FIELD(source_), FIELD(skin_), FIELD(bones_), FIELD(shapeWeights_))

namespace {

// Describes the first mismatch it meets, or returns an empty string if the skin fits.
std::string FindFault(const Mesh& mesh, const Skin& skin) {
  const size_t count = mesh.Vertices().size();
  if (!skin.boneWeights.empty() && skin.boneWeights.size() != count)
    return fmt::format("{} bone weights for {} vertices", skin.boneWeights.size(), count);
  for (const Skin::Shape& shape : skin.shapes)
    if (shape.moves.size() != count)
      return fmt::format("shape \"{}\" has {} bone weights for {} vertices", shape.name, shape.moves.size(), count);
  // All four bones of a vertex are checked, even those of weight 0, so unused places must name an
  // existing bone too; the default 0 does once there is one.
  for (const Skin::BoneWeights& vertex : skin.boneWeights)
    for (uint16_t bone : vertex.bones)
      if (bone >= skin.meshToBones.size()) return fmt::format("bone {} of {}", bone, skin.meshToBones.size());
  return {};
}

// From local transforms where possible, so that moving the whole mesh doesn't cause it to be skinned anew.
Mat4 BoneToOwner(const SceneObject& bone, const SceneObject& owner) {
  // Through world space the result also depends on where the owner is, so here moving the owner
  // alone counts as a change.
  if (!bone.IsSelfOrBelow(&owner)) return owner.WorldToLocal() * bone.LocalToWorld();
  Mat4 place(1);
  // Each parent is multiplied on from the left, so a hand below an arm gives arm * hand. The
  // owner's own transform stays out, and a bone that is the owner itself gives the identity.
  for (const SceneObject* object = &bone; object != &owner; object = object->Parent()) {
    Mat4 local = glm::mat4_cast(object->LocalRotation());
    // Scaling the columns of the rotation applies the scale before the turn.
    for (int axis = 0; axis < 3; ++axis) local[axis] *= object->LocalScale()[axis];
    local[3] = Vec4(object->LocalPosition(), 1);
    place = local * place;
  }
  return place;
}

}  // namespace

void SkinnedMeshRenderer::SetMesh(std::shared_ptr<engine::Mesh> mesh, std::shared_ptr<Skin> skin) {
  if (mesh && skin) {
    if (const std::string fault = FindFault(*mesh, *skin); !fault.empty()) {
      Log::Error("[Render] The skin of mesh \"{}\" does not fit it: {}", mesh->Name(), fault);
      skin = nullptr;
    }
  }
  source_ = std::move(mesh);
  skin_ = std::move(skin);
  // ShapeCount reads skin_, so this has to follow its assignment. Weights carry over by index, and
  // added ones start at 0.
  shapeWeights_.resize(static_cast<size_t>(ShapeCount()));
  changed_ = true;
}

void SkinnedMeshRenderer::SetBones(std::vector<Ref<SceneObject>> bones) {
  bones_ = std::move(bones);
  changed_ = true;
}

int SkinnedMeshRenderer::FindShape(std::string_view name) const {
  for (int i = 0; i < ShapeCount(); ++i)
    if (skin_->shapes[i].name == name) return i;
  return -1;
}

float SkinnedMeshRenderer::ShapeWeight(int shape) const {
  return shape >= 0 && shape < static_cast<int>(shapeWeights_.size()) ? shapeWeights_[shape] : 0;
}

void SkinnedMeshRenderer::SetShapeWeight(int shape, float percent) {
  if (shape < 0 || shape >= static_cast<int>(shapeWeights_.size()) || shapeWeights_[shape] == percent) return;
  shapeWeights_[shape] = percent;
  changed_ = true;
}

bool SkinnedMeshRenderer::BonesMoved() {
  if (!skin_ || skin_->boneWeights.empty()) return false;
  // A new number of bones counts as movement, whatever the matrices hold.
  bool moved = pose_.size() != skin_->meshToBones.size();
  pose_.resize(skin_->meshToBones.size());
  for (size_t i = 0; i < pose_.size(); ++i) {
    // The owner stands in for a bone that is missing from the list or has no object.
    const SceneObject* bone = i < bones_.size() && bones_[i] ? bones_[i].Get() : &Owner();
    const Mat4 place = BoneToOwner(*bone, Owner()) * skin_->meshToBones[i];
    moved |= place != pose_[i];
    pose_[i] = place;
  }
  return moved;
}

void SkinnedMeshRenderer::UpdateMesh() {
  // BonesMoved has to come first: after a true changed_ it would be skipped, and Bend would use an
  // old or empty pose_.
  if (BonesMoved() || changed_) Bend();
}

void SkinnedMeshRenderer::Bend() {
  changed_ = false;
  if (!source_) return SetDrawnMesh(nullptr);
  const bool hasBones = skin_ && !skin_->boneWeights.empty();
  // Starts from the rest vertices each time, so that moves don't pile up from one call to the
  // next.
  vertices_.assign(source_->Vertices().begin(), source_->Vertices().end());
  for (int shape = 0; shape < ShapeCount(); ++shape) {
    // At 50 percent the share is 0.5, and a move of 0.2 shifts the vertex by 0.1.
    const float share = ShapeWeight(shape) / 100;
    if (share == 0) continue;
    const std::vector<Vec3>& moves = skin_->shapes[shape].moves;
    for (size_t i = 0; i < vertices_.size(); ++i) vertices_[i].position += moves[i] * share;
  }
  // Bones come after the shapes, whose moves are measured in the mesh's rest space.
  for (size_t i = 0; hasBones && i < vertices_.size(); ++i) {
    const Skin::BoneWeights& vertex = skin_->boneWeights[i];
    Mat4 place(0);
    for (int k = 0; k < 4; ++k)
      if (vertex.weights[k] != 0) place += pose_[vertex.bones[k]] * vertex.weights[k];
    vertices_[i].position = place * Vec4(vertices_[i].position, 1);
    const Vec3 normal = Mat3(place) * UnpackDirection(vertices_[i].normal);
    // Opposed bones can cancel each other out; the normal then stays as it was, as a zero vector
    // can't be normalized.
    if (glm::length(normal) > 1e-5f) vertices_[i].normal = PackDirection(glm::normalize(normal));
  }
  MeshData data{.owner = source_->DataOwner(), .vertices = vertices_, .indices = source_->Indices()};
  data.parts.assign(source_->Parts().begin(), source_->Parts().end());
  Draw(source_->Name(), std::move(data));
}

}  // namespace engine
