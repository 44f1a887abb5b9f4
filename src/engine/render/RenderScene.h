#pragma once

#include <cstdint>
#include <memory>
#include <unordered_map>
#include <variant>
#include <vector>

#include "engine/core/CarriedItems.h"
#include "engine/math/Types.h"
#include "engine/render/Culling.h"
#include "engine/render/MaterialLook.h"
#include "engine/render/ResourceTable.h"

namespace engine {

class Camera;
class DynamicRenderable;
class Light;
class ReflectionProbe;
class Material;
class Mesh;
class Texture;
class UiDrawList;

inline constexpr int32_t kNoOutlineNormals = INT32_MIN;

// An instance's place as the shaders read it.
struct ObjectData {
  Vec4 rows[3] = {{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}};  // of the matrix to the world
  uint32_t receivesShadows = 1;
  uint32_t layers = 1;                         // its layer as a bit
  int32_t outlineNormals = kNoOutlineNormals;  // plus a vertex's number: its place among the outline normals
  uint32_t padding = 0;
};
static_assert(sizeof(ObjectData) == 64);

// What one command draws: a run of indices at an instance's place with a material.
struct Draw {
  uint32_t firstIndex = 0;
  uint32_t indexCount = 0;
  int32_t baseVertex = 0;
  uint32_t instance = 0;
  uint32_t material = 0;
};

// Draws that need the same settings of the graphics card, as parallel arrays.
struct DrawGroup {
  DrawKey key;
  CullData cull;
  std::vector<Draw> draws;
  std::vector<uint32_t> items;  // the scene's numbers of the draws
  size_t added = 0;             // since the draws were last put in order
};

// Where a mesh lies in the graphics card's memory.
struct MeshPlace {
  uint32_t firstIndex = 0;
  int32_t baseVertex = 0;
  int32_t outlineNormals = kNoOutlineNormals;  // the first of them, less baseVertex
  bool isThere = false;
};

// Everything that can be drawn, in the form that the renderer needs, so that unchanged parts cost nothing. Exists with
// or without a renderer, for the whole run. Main thread.
class RenderScene {
 public:
  static RenderScene& Get();

  ResourceTable<Mesh> meshes;
  ResourceTable<Texture> textures;
  ResourceTable<Material> materials;
  std::vector<Camera*> cameras;  // those that are on
  std::vector<Light*> lights;
  std::vector<ReflectionProbe*> probes;
  std::vector<DynamicRenderable*> dynamic;
  ResourceTable<UiDrawList> canvases;

  using Materials = std::vector<std::shared_ptr<Material>>;

  // Instances: a mesh with materials at a place. `materials` must outlive the instance or the next call.
  uint32_t AddInstance();
  void RemoveInstance(uint32_t instance);
  void SetLook(uint32_t instance, const Mesh* mesh, const Materials* materials);
  void SetPlace(uint32_t instance, const Mat4& toWorld);
  void SetShown(uint32_t instance, bool shown);
  void SetLayer(uint32_t instance, int layer);
  void SetShadows(uint32_t instance, bool casts, bool receives);
  void SetMinimumSize(uint32_t instance, float fraction);
  // From the next ObjectMoved on the instance follows this object; a world-space one only its layer.
  void Follow(uint32_t instance, const SceneObject& object, bool inWorldSpace);
  void ObjectMoved(const SceneObject& object, const Mat4& toWorld);
  void FollowCarriers();  // after the objects that moved by themselves

  void MeshChanged(const Mesh& mesh);  // its arrays or parts
  void SetMeshPlace(uint32_t mesh, const MeshPlace& place);

  // Brings the groups up to date. Before each picture, after which the changed materials and objects
  // are to be given to the graphics card.
  void Update();
  // The same, called by work in time slices. Draws are then not sorted in this frame, which is full, while more are to
  // come.
  void CatchUp();
  std::vector<DrawGroup>& Groups() { return groups_; }
  const std::vector<ObjectData>& Objects() const { return objects_; }
  const std::vector<MaterialData>& MaterialValues() const { return materialData_; }
  std::vector<uint32_t>& ChangedObjects() { return changedObjects_; }
  std::vector<uint32_t>& ChangedMaterials() { return changedMaterials_; }
  void ForgetChanges();
  void MarkAllChanged();  // for a new renderer

 private:
  static constexpr uint32_t kNone = UINT32_MAX;
  struct Instance {
    const Mesh* mesh = nullptr;
    const Materials* materials = nullptr;
    uint32_t firstItem = kNone;
    uint32_t nextOfObject = kNone;
    uint32_t object = kNone;  // its slot
    uint32_t nextOfMesh = kNone, previousOfMesh = kNone;
    Vec3 meshCentre{0};  // of the sphere round the mesh as it was when its draws were made
    float meshRadius = 0;
    Vec3 centre{0};
    float radius = 0;
    float minimumSize = 0;
    uint8_t layer = 0;
    bool isShown = false;
    bool castsShadows = true;
    bool isLookStale = false;
    bool isPlaceChanged = false;
    bool inWorldSpace = false;
    bool isMirrored = false;
  };
  struct Item {  // one draw of an instance
    uint32_t group = 0;
    uint32_t index = 0;
    uint32_t next = kNone;  // of the same instance
  };
  struct MaterialState {
    DrawKey key;
    uint32_t groups[6] = {kNone, kNone, kNone, kNone, kNone, kNone};  // by topology and mirrored or not
  };
  struct MeshState {
    MeshPlace place;
    uint32_t firstInstance = kNone;
  };

  void TakeMaterialNews();
  void RegroupDraws(const std::vector<uint32_t>& materials);
  void UpdateDraws();
  void Rebuild(uint32_t instance);
  void RemoveDraws(Instance& instance);
  void AddDraw(uint32_t instance, uint32_t material, gpu::Topology topology, uint32_t firstIndex, uint32_t indexCount);
  void PutInGroup(uint32_t item, uint32_t group, const Draw& draw);
  void TakeFromGroup(uint32_t item);
  uint32_t GroupFor(uint32_t material, gpu::Topology topology, bool isMirrored);
  void MeasureSphere(Instance& instance, uint32_t index);
  void WriteCullData(const Instance& instance);
  void MarkPlaceChanged(uint32_t instance);
  void MarkLookStale(uint32_t instance);
  void LinkToMesh(uint32_t instance, const Mesh* mesh);
  void SortIfWorthwhile(DrawGroup& group);
  MeshState& StateOfMesh(uint32_t mesh);

  std::vector<Instance> instances_;
  std::vector<ObjectData> objects_;  // by instance
  std::vector<uint32_t> freeInstances_;
  std::vector<uint32_t> firstOfObject_;   // by the scene object's slot
  CarriedItems<std::monostate> carried_;  // by instance
  std::vector<Item> items_;
  uint32_t freeItem_ = kNone;
  std::vector<DrawGroup> groups_;
  bool isFrameBusy_ = false;
  std::vector<MaterialState> materialStates_;
  std::vector<MaterialData> materialData_;
  std::vector<MeshState> meshStates_;
  std::vector<uint32_t> staleLooks_;
  std::vector<uint32_t> changedObjects_;
  std::vector<uint32_t> changedMaterials_;
  std::vector<uint32_t> regrouped_;
};

}  // namespace engine
