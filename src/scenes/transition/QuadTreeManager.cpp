#include "scenes/transition/QuadTreeManager.h"

#include <numeric>

#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Template.h"
#include "model/tree/MeshNodeViewModel.h"
#include "scenes/transition/QuadTree.h"
#include "scenes/transition/QuadTreeBoxContainer.h"
#include "scenes/transition/QuadTreeItem.h"
#include "scenes/transition/QuadTreeStabilizer.h"
#include "shell/ExperienceState.h"
#include "shell/VectorExtensions.h"

using namespace engine;

namespace brindlow {

COMPONENT(QuadTreeManager)

namespace {

constexpr double kSliceMilliseconds = 2;
// A cell that is switched on meets all its parts in the next frame, so only so many begin together.
constexpr int kContactsPerFrame = 600;
constexpr size_t kMostNodesOfSmallModel = 6;  // which gets a proxy for each mesh, not for each part

bool IsLeaf(const SceneObject& node) {
  return std::ranges::none_of(node.Children(),
                              [](const SceneObject* child) { return child->Get<MeshNodeViewModel>(); });
}

std::vector<MeshRenderer*> RenderersWithColliders(const SceneObject& top) {
  std::vector<MeshRenderer*> renderers = top.GetAllBelow<MeshRenderer>(Reach::InactiveToo);
  std::erase_if(renderers, [](const MeshRenderer* renderer) { return !renderer->Owner().Get<Collider>(); });
  return renderers;
}

// The meshes that an assembly has beside its parts.
std::vector<MeshRenderer*> OwnRenderers(const SceneObject& assembly) {
  std::vector<MeshRenderer*> renderers;
  for (const SceneObject* child : assembly.Children())
    if (child->Get<MeshRenderer>() && child->Get<Collider>() && !child->Get<MeshNodeViewModel>())
      renderers.push_back(child->Get<MeshRenderer>());
  return renderers;
}

}  // namespace

// A layout may hold far more than can be drawn: at full scale its components' parts stay off until a cell asks for
// them. The base model is on show already, perhaps around the user.
bool QuadTreeManager::PartsBeginHidden() const {
  const ExperienceState& experience = ExperienceState::Instance();
  return placement_ != Placement::BaseScenery && experience.IsLayoutOpen() && !experience.IsTableTop();
}

float QuadTreeManager::DiagonalOf(const Bounds& modelBounds, const SceneObject& modelRoot) {
  const float diagonal = modelBounds.IsEmpty() ? 0 : glm::length(modelBounds.Size()) * modelRoot.WorldScale().x;
  return std::isfinite(diagonal) ? std::abs(diagonal) : 0;
}

SceneObject* QuadTreeManager::Initialise(const Bounds& modelBounds, DestroyAction destroyAction, Placement placement) {
  destroyAction_ = std::move(destroyAction);
  placement_ = placement;
  Log::Info("[Transition] Bounds: centre {}, size {}", VectorExtensions::ToFullString(modelBounds.Centre()),
            VectorExtensions::ToFullString(modelBounds.Size()));
  diagonal_ = DiagonalOf(modelBounds, Owner());
  cellSize_ = glm::max(cellSize_, diagonal_ / kMostCellsPerSide);
  counts_ = glm::min(Int2(glm::ceil(diagonal_ / Vec2(cellSize_.x, cellSize_.z))), kMostCellsPerSide);

  quadTreeHolder_ = Owner().World().Create("QuadTreeHolder");
  quadTreeHolder_->Add<QuadTreeStabilizer>();
  quadTreeHolder_->SetParent(&Owner(), placement == Placement::Local ? KeepPose::Local : KeepPose::World);
  if (placement != Placement::WorldOrigin) RepositionAsBaseScenery(modelBounds);
  return quadTreeHolder_;
}

void QuadTreeManager::RepositionAsBaseScenery(const Bounds& modelBounds) {
  if (quadTreeHolder_) quadTreeHolder_->SetLocalPosition(modelBounds.Centre());
}

void QuadTreeManager::OnDestroy() {
  build_.Stop();
  if (destroyAction_) destroyAction_(quadTreeHolder_);
}

void QuadTreeManager::GenerateBoxes() {
  build_.Stop();
  build_ = engine::StartRoutine(Build());  // not this component's own: goes on while the model is switched off
}

Routine QuadTreeManager::Build() {
  // A grid that is switched off at once is built when it is switched on: its cells would meet all parts in one frame.
  const auto isWanted = [this] { return !quadTreeHolder_ || quadTreeHolder_->IsActive(); };
  if (!ExperienceState::Instance().IsLayoutOpen()) {  // there the parts must be hidden from the start
    co_await NextFrame();
    co_await Until(isWanted);
  }
  TimeSlice slice(kSliceMilliseconds);
  co_await MakeCells(&slice);
  const Items items = co_await MakeProxies(&slice);
  std::vector<Vec3> centres = co_await FindCentres(&items, &slice);
  if (placement_ == Placement::WorldOrigin) MoveGridOnto(centres);
  co_await BeginCells(std::move(centres));
  co_await NextFrame();
  co_await NextFrame();
  // No cell will ever ask for a part that lies outside the grid.
  for (const Ref<QuadTreeItem>& item : items) {
    if (item && item->GetCurrentQuadTreeParentCollection().empty()) item->EnableCheck();
    co_await slice;
  }
}

Vec2 QuadTreeManager::GridCorner() const {
  return Vec2(cellSize_.x, cellSize_.z) * Vec2(counts_) / -2.0f;
}

Routine QuadTreeManager::MakeCells(TimeSlice* slice) {
  const auto cellTemplate = Template::Get("QuadTreeCell");
  for (auto n = static_cast<int>(cells_.size()); n < counts_.x * counts_.y && quadTreeHolder_; ++n) {
    const Vec2 corner = GridCorner() + Vec2(cellSize_.x, cellSize_.z) * Vec2(n / counts_.y, n % counts_.y);
    auto* cell = cellTemplate->Make(quadTreeHolder_)->Get<QuadTree>();
    cell->InitializeQuadTreeNew({corner.x, 0, corner.y}, {cellSize_.x, diagonal_, cellSize_.z}, &Owner());
    cells_.emplace_back(cell);
    co_await *slice;
  }
}

Task<QuadTreeManager::Items> QuadTreeManager::MakeProxies(TimeSlice* slice) {
  std::vector<Ref<SceneObject>> nodes;
  for (std::vector<Ref<SceneObject>> open{&Owner()}; !open.empty(); co_await *slice) {
    SceneObject* object = open.back();
    open.pop_back();
    if (!object || object == quadTreeHolder_ || (!object->IsActive() && object != &Owner())) continue;
    if (object->Get<MeshNodeViewModel>()) nodes.emplace_back(object);
    open.insert(open.end(), object->Children().rbegin(), object->Children().rend());
  }

  Items items;
  const auto proxyTemplate = Template::Get("QuadTreeBox");
  const auto addProxy = [&](SceneObject& owner, std::span<MeshRenderer* const> renderers) {
    if (renderers.empty()) return;
    owner.GetOrAdd<QuadTreeBoxContainer>()->DetermineBoxSize(renderers, Owner(), *proxyTemplate);
    for (MeshRenderer* renderer : renderers) {
      items.emplace_back(renderer->Owner().Get<QuadTreeItem>());
      if (PartsBeginHidden() && items.back()->GetCurrentQuadTreeParentCollection().empty()) items.back()->Hide();
    }
  };
  if (nodes.size() > kMostNodesOfSmallModel) {
    for (const Ref<SceneObject>& node : nodes) {
      if (node && IsLeaf(*node))
        addProxy(*node, RenderersWithColliders(*node));
      else if (node)
        for (MeshRenderer* renderer : OwnRenderers(*node)) addProxy(renderer->Owner(), {&renderer, 1});
      co_await *slice;
    }
  } else if (!nodes.empty() && nodes.front()) {
    const std::vector<MeshRenderer*> found = RenderersWithColliders(*nodes.front());
    const std::vector<Ref<MeshRenderer>> renderers(found.begin(), found.end());
    for (const Ref<MeshRenderer>& kept : renderers) {
      if (MeshRenderer* renderer = kept) addProxy(renderer->Owner(), {&renderer, 1});
      co_await *slice;
    }
  }
  co_return items;
}

Task<std::vector<Vec3>> QuadTreeManager::FindCentres(const Items* items, TimeSlice* slice) {
  std::vector<Vec3> centres;
  for (const Ref<QuadTreeItem>& item : *items) {
    if (const Collider* collider = item && quadTreeHolder_ ? item->Owner().Get<Collider>() : nullptr)
      centres.push_back(quadTreeHolder_->ToLocal(collider->WorldBounds().Centre()));
    co_await *slice;
  }
  co_return centres;
}

// Models are often loaded away from the origin, and parts outside the grid would be drawn at any distance.
void QuadTreeManager::MoveGridOnto(std::vector<Vec3>& centres) {
  Bounds parts;
  for (const Vec3 centre : centres) parts.Grow(centre);
  const Bounds grid = Bounds::Around(Vec3(0), {-2 * GridCorner().x, diagonal_, -2 * GridCorner().y});
  if (!quadTreeHolder_ || parts.IsEmpty() || (grid.Contains(parts.min) && grid.Contains(parts.max))) return;
  quadTreeHolder_->SetPosition(quadTreeHolder_->ToWorld(parts.Centre()));
  for (Vec3& centre : centres) centre -= parts.Centre();
}

// The nearest to the user first: a part that reaches into several cells would vanish while only far ones know it.
std::vector<size_t> QuadTreeManager::CellsByDistance() const {
  std::vector<size_t> order(cells_.size());
  std::iota(order.begin(), order.end(), size_t{0});
  const Camera* head = Camera::Main();
  if (!head) return order;
  std::vector<float> distances;
  for (const QuadTree* cell : cells_)
    distances.push_back(cell ? glm::distance(cell->Owner().Position(), head->Owner().Position()) : 0);
  std::ranges::stable_sort(order, {}, [&](size_t cell) { return distances[cell]; });
  return order;
}

Routine QuadTreeManager::BeginCells(std::vector<Vec3> centres) {
  std::vector<int> contacts(cells_.size(), 1);
  for (const Vec3 centre : centres) {
    const Vec2 at = (Vec2(centre.x, centre.z) - GridCorner()) / Vec2(cellSize_.x, cellSize_.z);
    if (!(at.x >= 0 && at.y >= 0 && at.x < Vec2(counts_).x && at.y < Vec2(counts_).y)) continue;
    if (const size_t cell = Int2(at).x * counts_.y + Int2(at).y; cell < contacts.size()) ++contacts[cell];
  }
  int inThisFrame = 0;
  const std::vector<size_t> order = CellsByDistance();
  for (const size_t i : order) {
    if (inThisFrame > 0 && inThisFrame + contacts[i] > kContactsPerFrame) {
      co_await NextFrame();
      inThisFrame = 0;
    }
    inThisFrame += contacts[i];
    if (cells_[i]) cells_[i]->Begin();
  }
}

}  // namespace brindlow
