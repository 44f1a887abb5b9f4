#include "engine/physics/ColliderTree.h"

namespace engine {
namespace {

constexpr size_t kFewLoose = 64;
constexpr float kWorn = 1.6f;  // a tree whose surface has grown so much is replaced

}  // namespace

uint32_t ColliderTree::Add(Collider& collider, const Bounds& box) {
  constexpr size_t kMany = 2048, kUsualMost = 1 << 17;
  if (entries_.size() == kMany) entries_.reserve(kUsualMost);  // address space only; copying would cost a frame
  if (free_.empty()) {
    free_.push_back(static_cast<uint32_t>(entries_.size()));
    entries_.emplace_back();
  }
  uint32_t slot = free_.back();
  free_.pop_back();
  entries_[slot].collider = &collider;
  ++count_;
  Move(slot, box);
  return slot;
}

// A slot that a tree has, or is being given, belongs to a leaf at the old collider's place. A collider from
// elsewhere would stretch that leaf's whole branch, so the slot is used again only after the next tree.
void ColliderTree::Remove(uint32_t slot) {
  Entry& entry = entries_[slot];
  entry.collider = nullptr;
  Move(slot, {});
  (entry.place == Place::Tree || building_ ? retired_ : free_).push_back(slot);
  --count_;
}

void ColliderTree::Move(uint32_t slot, const Bounds& box) {
  Entry& entry = entries_[slot];
  entry.box = box;
  if (entry.place == Place::Tree) {
    moved_.push_back(slot);
  } else if (entry.place == Place::None && !box.IsEmpty()) {
    entry.place = Place::Loose;
    loose_.push_back(slot);
  }
}

void ColliderTree::Update() {
  if (building_ && building_->IsComplete()) {
    AdoptTree(building_->Result());
    building_.reset();
  }
  size_t inTree = tree_.Items().size();
  if (!moved_.empty()) {
    auto boxOf = [this](uint32_t slot) -> const Bounds& { return entries_[slot].box; };
    if (moved_.size() > inTree / 8)
      tree_.Refit(boxOf);
    else
      tree_.Refit(moved_, boxOf);
    movedSinceMeasured_ += moved_.size();
    moved_.clear();
  }
  if (building_) return;
  bool isWorn = false;
  if (movedSinceMeasured_ > inTree) {
    movedSinceMeasured_ = 0;
    isWorn = tree_.Surface() > surface_ * kWorn;
  }
  if (isWorn || loose_.size() > kFewLoose + inTree / 16 || retired_.size() > kFewLoose + inTree / 4) StartTree();
}

void ColliderTree::StartTree() {
  std::vector<Bounds> boxes;
  std::vector<uint32_t> slots;
  boxes.reserve(count_);
  slots.reserve(count_);
  for (uint32_t slot = 0; slot < entries_.size(); ++slot) {
    if (entries_[slot].box.IsEmpty()) continue;
    boxes.push_back(entries_[slot].box);
    slots.push_back(slot);
  }
  leftOut_ = std::exchange(retired_, {});
  auto build = [boxes = std::move(boxes), slots = std::move(slots)] { return BoxTree(boxes, slots); };
  building_ = StartJob(std::move(build));
}

// Much may have changed since the tree was begun. Colliders that have gone leave empty boxes in it.
void ColliderTree::AdoptTree(BoxTree tree) {
  tree_ = std::move(tree);
  free_.insert(free_.end(), leftOut_.begin(), leftOut_.end());
  leftOut_.clear();
  for (Entry& entry : entries_) entry.place = Place::None;
  for (uint32_t slot : tree_.Items()) entries_[slot].place = Place::Tree;
  loose_.clear();
  for (uint32_t slot = 0; slot < entries_.size(); ++slot) {
    if (entries_[slot].place == Place::Tree || entries_[slot].box.IsEmpty()) continue;
    entries_[slot].place = Place::Loose;
    loose_.push_back(slot);
  }
  moved_.clear();
  movedSinceMeasured_ = 0;
  tree_.Refit([this](uint32_t slot) -> const Bounds& { return entries_[slot].box; });
  surface_ = tree_.Surface();
}

}  // namespace engine
