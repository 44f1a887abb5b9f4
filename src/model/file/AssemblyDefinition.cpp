/*
 * Holds the tables of objects and instances and answers lookups by name, with null for what is not
 * in them. The constructor walks the structure from the root, which counts the nodes and rejects
 * what can't be built. The walk keeps its own stack and remembers the finished sum of each object,
 * so that placing a sub-assembly again costs one addition.
 */
#include "model/file/AssemblyDefinition.h"

namespace brindlow {
namespace {

// Adds up a weight over every placement: sub-assemblies count as often as they are placed, but are
// walked once. Throws for structures that can't be built: an object inside itself, too deep, or too
// much of it (shared sub-assemblies multiply).
class PlacementSum {
 public:
  PlacementSum(const NamedTable<InstanceDefinition>& instances, const NamedTable<ObjectDefinition>& objects,
               const AssemblyDefinition::Weight& weight)
      : instances_(instances), objects_(objects), weight_(weight) {}

  // The bottom entry of the stack has no object and collects the total, root included; the loop
  // ends when only that entry is left. Depth is known only on the way back up, so recursion could
  // exhaust the call stack before the limit is checked.
  int64_t Of(const std::string& root) {
    Subtree whole;
    open_.push_back({nullptr, &whole});
    Place(root);
    while (open_.size() > 1) {
      Visit& visit = open_.back();
      if (visit.next < visit.object->children.size()) {
        // The index advances before the call, which may grow the stack and leave visit dangling.
        VisitChild(visit.object->children[visit.next++]);
      } else {
        Leave();
      }
    }
    Check(whole);
    return whole.sum;
  }

 private:
  // What lies below one object, without the object's own weight. At weight 1, a wheel with 4 bolts
  // has the sum 4, and two placements of it add 2 * (1 + 4) = 10 to the parent.
  struct Subtree {
    int64_t sum = 0;
    int depth = 0;
    bool isOpen = true;
  };
  struct Visit {
    const ObjectDefinition* object;
    Subtree* subtree;
    size_t next = 0;
  };

  void VisitChild(const std::string& instanceKey) {
    if (const InstanceDefinition* instance = instances_.Find(instanceKey)) {
      Place(instance->objectName);
    } else {
      open_.back().subtree->sum += weight_(nullptr);
    }
  }

  void Place(const std::string& name) {
    open_.back().subtree->sum += weight_(&name);
    const ObjectDefinition* object = objects_.Find(name);
    if (!object) return;
    // A known object is either still open, and so an ancestor of this placement, or finished, with
    // a sum that can be added again.
    auto [found, isNew] = subtrees_.try_emplace(object);
    if (isNew) {
      open_.push_back({object, &found->second});
    } else if (found->second.isOpen) {
      throw std::runtime_error("The assembly '" + name + "' contains itself");
    } else {
      AddToParent(found->second);
    }
  }

  void Leave() {
    Subtree& subtree = *open_.back().subtree;
    // Checked before the parent receives it, so that sums which multiply from level to level are
    // stopped at the first one above the limit.
    Check(subtree);
    subtree.isOpen = false;
    open_.pop_back();
    AddToParent(subtree);
  }

  void AddToParent(const Subtree& child) {
    Subtree& parent = *open_.back().subtree;
    parent.sum += child.sum;
    parent.depth = std::max(parent.depth, child.depth + 1);
  }

  static void Check(const Subtree& subtree) {
    if (subtree.sum > AssemblyDefinition::kMaxPlaced) {
      throw std::runtime_error(fmt::format("The assembly places more than {} parts", AssemblyDefinition::kMaxPlaced));
    }
    if (subtree.depth > AssemblyDefinition::kMaxDepth) {
      throw std::runtime_error(fmt::format("The assembly is more than {} levels deep", AssemblyDefinition::kMaxDepth));
    }
  }

  const NamedTable<InstanceDefinition>& instances_;
  const NamedTable<ObjectDefinition>& objects_;
  const AssemblyDefinition::Weight& weight_;
  // The stack points into these entries; an unordered_map keeps its elements in place when it
  // grows.
  std::unordered_map<const ObjectDefinition*, Subtree> subtrees_;
  std::vector<Visit> open_;
};

}  // namespace

AssemblyDefinition::AssemblyDefinition(std::string rootName, float units, NamedTable<InstanceDefinition> instances,
                                       NamedTable<ObjectDefinition> objects)
    : rootName_(std::move(rootName)), units_(units), instances_(std::move(instances)), objects_(std::move(objects)) {
  // The cast can't lose anything, as a sum above kMaxPlaced has thrown by then.
  instanceCount_ = static_cast<int>(SumOverPlacements([](const std::string*) { return 1; }));
}

int64_t AssemblyDefinition::SumOverPlacements(const Weight& weight) const {
  return PlacementSum(instances_, objects_, weight).Of(rootName_);
}

bool AssemblyDefinition::HasChildren(std::string_view objectName) const {
  const ObjectDefinition* object = objects_.Find(objectName);
  return object && object->HasChildren();
}

const std::vector<std::string>* AssemblyDefinition::GetInstances(std::string_view objectName) const {
  const ObjectDefinition* object = objects_.Find(objectName);
  // A known object without children gives an empty list, not null.
  return object ? &object->children : nullptr;
}

const std::string* AssemblyDefinition::GetInstanceName(std::string_view instanceKey) const {
  const InstanceDefinition* instance = instances_.Find(instanceKey);
  return instance ? &instance->objectName : nullptr;
}

const InstanceDefinition* AssemblyDefinition::GetInstance(std::string_view instanceKey) const {
  return instances_.Find(instanceKey);
}

// The root name, the units and the instance count keep their values.
void AssemblyDefinition::Clear() {
  instances_.Clear();
  objects_.Clear();
}

}  // namespace brindlow
