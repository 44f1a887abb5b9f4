// The product structure of a model file. An object is a part or sub-assembly; an instance places one
// object below another. Both are known by name: instances by their key, unique in the file.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/Types.h"
#include "model/file/NamedTable.h"

namespace brindlow {

struct InstanceDefinition {
  std::string objectName;  // the object it places
  engine::Quat transform = engine::kNoRotation;
  engine::Vec3 position{0};  // metres, from the parent
  engine::Vec3 scale{1};     // never 0 in any direction
};

struct ObjectDefinition {
  std::vector<std::string> children;  // instance keys, in order
  bool HasChildren() const { return !children.empty(); }
};

class IAssemblyDefinition {
 public:
  virtual ~IAssemblyDefinition() = default;
  virtual const std::string& RootName() const = 0;
  virtual bool HasChildren(std::string_view objectName) const = 0;
  // The keys of the object's child instances; none for an object that is not in the table.
  virtual const std::vector<std::string>* GetInstances(std::string_view objectName) const = 0;
  // The name of the object that the instance places; none for an unknown key.
  virtual const std::string* GetInstanceName(std::string_view instanceKey) const = 0;
};

class IAssemblyDefinitionInternal : public IAssemblyDefinition {
 public:
  // Scene nodes that the structure needs: the root and everything placed below it, counted as often
  // as it is placed.
  virtual int InstanceCount() const = 0;
  virtual float Units() const = 0;  // the length of a file unit in millimetres; above 0
  virtual const InstanceDefinition* GetInstance(std::string_view instanceKey) const = 0;
  virtual void Clear() = 0;
};

// What the reader hands out has no cycles below the root, is at most kMaxDepth levels deep and needs
// at most kMaxPlaced nodes, so that it may be walked without further checks. Children may still name
// instances that are not there.
class AssemblyDefinition final : public IAssemblyDefinitionInternal {
 public:
  static constexpr int kMaxDepth = 1'000;
  static constexpr int kMaxPlaced = 2'000'000;

  AssemblyDefinition(std::string rootName, float units, NamedTable<InstanceDefinition> instances,
                     NamedTable<ObjectDefinition> objects);  // throws when the structure can't be built

  const std::string& RootName() const override { return rootName_; }
  bool HasChildren(std::string_view objectName) const override;
  const std::vector<std::string>* GetInstances(std::string_view objectName) const override;
  const std::string* GetInstanceName(std::string_view instanceKey) const override;
  int InstanceCount() const override { return instanceCount_; }
  float Units() const override { return units_; }
  const InstanceDefinition* GetInstance(std::string_view instanceKey) const override;
  void Clear() override;

  // The weight of every object placed, the root included, added up. For a child whose instance is missing it is called
  // with none. Throws when the sum is above kMaxPlaced.
  using Weight = std::function<int64_t(const std::string* objectName)>;
  int64_t SumOverPlacements(const Weight& weight) const;

 private:
  std::string rootName_;
  float units_;
  NamedTable<InstanceDefinition> instances_;
  NamedTable<ObjectDefinition> objects_;
  int instanceCount_ = 1;
};

}  // namespace brindlow
