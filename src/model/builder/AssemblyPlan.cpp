/*
 * Flattens the assembly's instance tree into numbered nodes and works out their bounds, without
 * touching the scene. The steps build on each other: PlaceNodes lists the parts, PlaceModels may
 * give a lone part its geometry, PlaceMeshes collects what is to be drawn, MeasureNodes boxes it
 * and CentreRoot derives the size and the root's offset. Parents get lower numbers than their
 * children, which lets MeasureNodes run forwards for matrices and backwards for bounds.
 */
#include "model/builder/AssemblyPlan.h"

#include "engine/core/Tasks.h"
#include "engine/math/Math.h"

namespace brindlow {
namespace {

using engine::Bounds;
using engine::Mat4;
using engine::Vec3;

const Bounds kNoExtent{Vec3(0), Vec3(0)};

bool IsPoint(const Bounds& box) {
  // Compares squares: the limit is a diagonal of 0.00001 in the box's own unit.
  const Vec3 size = box.Size();
  return glm::dot(size, size) < 1e-10f;
}

Mat4 LocalMatrix(const PlannedNode& node) {
  if (!node.instance) return Mat4(1);
  const InstanceDefinition& instance = *node.instance;
  Mat4 matrix = glm::mat4_cast(instance.transform);
  // Scaling the columns of the rotation makes the scale act first, then the rotation, then the
  // position.
  for (int axis = 0; axis < 3; ++axis) matrix[axis] *= instance.scale[axis];
  matrix[3] = engine::Vec4(instance.position, 1);
  return matrix;
}

}  // namespace

AssemblyPlan::AssemblyPlan(const IAssemblyDefinitionInternal& assembly, const IObjectDetailManager& details,
                           const Mat4& toWorld, const std::stop_token& cancel) {
  PlaceNodes(assembly, details);
  PlaceModels(details);
  if (cancel.stop_requested()) throw engine::Cancelled();
  PlaceMeshes();
  // Four placements of a part with 300 indices count 400 triangles, which become 800 here.
  if (details.IsDoubleSided()) trianglesInstanced *= 2;
  if (cancel.stop_requested()) throw engine::Cancelled();
  MeasureNodes(toWorld);
  CentreRoot(toWorld);
}

// Depth first. Children whose object has neither geometry nor children of its own are left out.
void AssemblyPlan::PlaceNodes(const IAssemblyDefinitionInternal& assembly, const IObjectDetailManager& details) {
  struct Visit {
    int node;
    const std::vector<std::string>* children;
    size_t next = 0;
  };
  // A stack of its own instead of recursion, so the depth of a model can't exhaust the call stack.
  std::vector<Visit> open;
  const auto place = [&](int parent, const std::string& name, const InstanceDefinition* instance,
                         const std::string& objectName) {
    const auto number = static_cast<int>(nodes.size());
    const ModelData* model = details.HasModel(objectName) ? &details.GetModel(objectName) : nullptr;
    nodes.push_back({parent, &name, instance, model});
    if (assembly.HasChildren(objectName)) open.push_back({number, assembly.GetInstances(objectName)});
  };
  nodes.reserve(static_cast<size_t>(assembly.InstanceCount()));
  place(-1, assembly.RootName(), nullptr, assembly.RootName());
  while (!open.empty()) {
    Visit& visit = open.back();
    if (visit.next == visit.children->size()) {
      open.pop_back();
      continue;
    }
    // Advanced before place is called, which may grow `open` and leave the reference `visit`
    // dangling.
    const std::string& key = (*visit.children)[visit.next++];
    const InstanceDefinition* instance = assembly.GetInstance(key);
    if (!instance) throw std::runtime_error("Failed to build assembly - there is no instance '" + key + "'");
    if (details.HasModel(instance->objectName) || assembly.HasChildren(instance->objectName))
      place(visit.node, key, instance, instance->objectName);
  }
}

// In a file of one part, the geometry's name may differ from the part's.
void AssemblyPlan::PlaceModels(const IObjectDetailManager& details) {
  if (nodes.size() > 1) return;
  for (const std::string_view name : details.ModelNames()) {
    const ModelData& model = details.GetModel(name);
    if (&model == nodes[0].model) continue;
    // A lone part without geometry takes the first model found; another one after it throws.
    if (nodes[0].model)
      throw std::runtime_error(fmt::format("Failed to populate object {}:\n the only part, '{}', has geometry already",
                                           name, *nodes[0].name));
    nodes[0].model = &model;
  }
}

void AssemblyPlan::PlaceMeshes() {
  for (size_t node = 0; node < nodes.size(); ++node) {
    if (!nodes[node].model) continue;
    for (const ModelObject& object : nodes[node].model->objects) {
      if (object.IsEmpty()) continue;
      meshes.push_back({static_cast<int>(node), &object});
      if (object.HasFaces())
        trianglesInstanced += static_cast<int64_t>(object.data.indices.size() / 3);
      else
        hasPointClouds = true;
    }
  }
}

// A part's bounds are those of its geometry, or else of all its children.
void AssemblyPlan::MeasureNodes(const Mat4& toWorld) {
  std::vector<Mat4> matrices(nodes.size());
  for (size_t i = 0; i < nodes.size(); ++i) {
    if (i == 0) {
      matrices[i] = toWorld;
      // Leaves out the container's position, so that the boxes are relative to the root's origin,
      // but along world axes and in world scale.
      matrices[i][3] = engine::Vec4(0, 0, 0, 1);
    } else {
      matrices[i] = matrices[nodes[i].parent] * LocalMatrix(nodes[i]);
    }
    nodes[i].bounds.scale = glm::length(Vec3(matrices[i][0]));
  }
  for (const PlannedMesh& mesh : meshes) {
    const Bounds& box = mesh.object->data.bounds;
    if (mesh.object->HasFaces() && IsPoint(box)) continue;
    nodes[mesh.node].bounds.meshBounds.Grow(box);
    nodes[mesh.node].bounds.rendererBounds.Grow(Transformed(box, matrices[mesh.node]));
  }
  // Backwards, so that a node's box is complete before it is passed up to its parent.
  for (size_t i = nodes.size(); i-- > 0;) {
    PlannedNode& node = nodes[i];
    BoundsData& bounds = node.bounds;
    if (bounds.rendererBounds.IsEmpty()) bounds.rendererBounds = bounds.meshBounds = kNoExtent;
    const Vec3 position = node.instance ? node.instance->position : Vec3(0);
    bounds.centre = (bounds.rendererBounds.Centre() - position) / bounds.scale;
    // Parents with geometry ignore their children's boxes. Boxes without extent are held back,
    // since kNoExtent would stretch the parent's to the origin.
    if (i == 0 || nodes[node.parent].model || IsPoint(bounds.rendererBounds)) continue;
    nodes[node.parent].bounds.meshBounds.Grow(Transformed(bounds.meshBounds, LocalMatrix(node)));
    nodes[node.parent].bounds.rendererBounds.Grow(bounds.rendererBounds);
  }
}

void AssemblyPlan::CentreRoot(const Mat4& toWorld) {
  PlannedNode& root = nodes[0];
  // Only a lone root without geometry has none; it keeps diameter 0 and passes, whereas several
  // nodes without extent throw below.
  root.hasBounds = root.model || nodes.size() > 1;
  if (!root.hasBounds) return;
  diameter = glm::length(root.bounds.rendererBounds.Size());
  if (!std::isfinite(diameter)) throw std::runtime_error("The model is too large to be shown");
  if (diameter == 0) throw std::runtime_error("No geometry was found for " + *root.name);
  // Brings the centre from world axes back to the container's: at container scale 2, a centre at 4
  // along x gives a position of -2.
  rootPosition = glm::inverse(engine::Mat3(toWorld)) * -root.bounds.rendererBounds.Centre();
}

}  // namespace brindlow
