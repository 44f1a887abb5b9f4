#pragma once

#include <functional>
#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class MeshRenderer;
}

namespace brindlow {

class QuadTree;
class QuadTreeItem;

// On a model's root: lays a grid of cells over the model, and gives its parts their QuadTreeItem and box proxy. This
// takes many frames for a large model, whose parts stay as they are meanwhile.
class QuadTreeManager : public engine::Component {
  RECORD(QuadTreeManager);

 public:
  static constexpr int kMostCellsPerSide = 100;  // beyond that the cells grow

  enum class Placement {
    WorldOrigin,  // or on the parts, if they reach beyond a grid that lies there
    BaseScenery,  // at the bounds' centre
    Local,        // the same, and scaled with the model
  };
  using DestroyAction = std::function<void(engine::SceneObject* holder)>;

  float QuadTreeWidth() const { return cellSize_.x; }
  // The cells themselves are as high as the model is long.
  float QuadTreeHeight() const { return cellSize_.y; }
  float QuadTreeDepth() const { return cellSize_.z; }
  void SetCellSize(float metres) { cellSize_ = engine::Vec3(metres); }  // before Initialise

  // Gives the object that holds the cells. `destroyAction` runs when this manager is destroyed.
  engine::SceneObject* Initialise(const engine::Bounds& modelBounds, DestroyAction destroyAction, Placement placement);
  void RepositionAsBaseScenery(const engine::Bounds& modelBounds);
  void GenerateBoxes();  // after Initialise; again for parts that were added since
  bool IsBuilding() const { return build_.IsRunning(); }

  static float DiagonalOf(const engine::Bounds& modelBounds, const engine::SceneObject& modelRoot);  // in the world

 protected:
  void OnDestroy() override;

 private:
  using Items = std::vector<engine::Ref<QuadTreeItem>>;

  engine::Routine Build();
  engine::Routine MakeCells(engine::TimeSlice* slice);
  engine::Task<Items> MakeProxies(engine::TimeSlice* slice);
  engine::Task<std::vector<engine::Vec3>> FindCentres(const Items* items, engine::TimeSlice* slice);  // in the grid
  void MoveGridOnto(std::vector<engine::Vec3>& centres);
  engine::Routine BeginCells(std::vector<engine::Vec3> centres);
  engine::Vec2 GridCorner() const;
  bool PartsBeginHidden() const;
  std::vector<size_t> CellsByDistance() const;

  engine::Vec3 cellSize_{2};
  Placement placement_ = Placement::WorldOrigin;
  float diagonal_ = 0;
  engine::Int2 counts_{0};  // along x and z
  DestroyAction destroyAction_;
  engine::Ref<engine::SceneObject> quadTreeHolder_;
  std::vector<engine::Ref<QuadTree>> cells_;  // by x, then z
  engine::RoutineHandle build_;
};

}  // namespace brindlow
