// The records of the models placed in a layout. Poses are kept as the texts of the package, see PoseText.h.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/data/Guid.h"
#include "engine/data/Record.h"

namespace brindlow {

// A part that was split off a scenery model.
struct DisassembledSceneryStruct {
  RECORD(DisassembledSceneryStruct);
  std::string Name;  // ComponentInstance::FullPath
  int InstanceID = 0;
  std::string Position;  // under its parent; in the model's units unless the parent is the scenery itself
  std::string Orientation;
};

class LayoutComponent {
  RECORD(LayoutComponent);
  enum class ComponentType { Scenery, Movable, Locked, Rigid };
  enum class ComponentStatus { New, Moved, Unchanged, Exisiting, Changed, Added, Deleted };  // spelt as in files

  virtual ~LayoutComponent() = default;
  virtual std::shared_ptr<LayoutComponent> Clone() const { return std::make_shared<LayoutComponent>(*this); }
  bool IsLocked() const { return Type == ComponentType::Locked || Type == ComponentType::Rigid; }

  std::string Name;
  int InstanceID = 0;
  ComponentType Type = ComponentType::Scenery;
  std::optional<std::string> Class;  // of other programs
  // The position of the model's own origin, in the base model's units. Used only if Position is empty.
  std::string GlobalPosition;
  std::string Position;                           // metres, at full scale
  std::string Orientation;                        // empty: the model's axis rotation
  ComponentStatus Status = ComponentStatus::New;  // compared with the layout as it was loaded
  std::string Station;
  engine::Guid GUID;                              // of the model
  std::optional<std::string> UniqueOccurrenceID;  // of other programs
  std::vector<engine::Guid> AdditiveExperiences;
  std::vector<DisassembledSceneryStruct> DisassembledSceneryParts;
};
ENUM_NAMES(LayoutComponent::ComponentType, Scenery, Movable, Locked, Rigid)
ENUM_NAMES(LayoutComponent::ComponentStatus, New, Moved, Unchanged, Exisiting, Changed, Added, Deleted)

using LayoutComponents = std::vector<std::shared_ptr<LayoutComponent>>;

class LayoutComponentPointCloud : public LayoutComponent {
  RECORD(LayoutComponentPointCloud);
  std::shared_ptr<LayoutComponent> Clone() const override { return std::make_shared<LayoutComponentPointCloud>(*this); }

  uint32_t ReadOneInEveryX = 0;
};

enum class PoseableType { Kelvane };
ENUM_NAMES(PoseableType, Kelvane)

// A built-in figure, known by its Name; its GUID is empty.
class LayoutComponentPoseable : public LayoutComponent {
  RECORD(LayoutComponentPoseable);
  std::shared_ptr<LayoutComponent> Clone() const override { return std::make_shared<LayoutComponentPoseable>(*this); }

  brindlow::PoseableType PoseableType = brindlow::PoseableType::Kelvane;
  std::string Pose;  // its index; empty while it was never changed
};

// An output file of another model.
class LayoutComponentSliceFile : public LayoutComponent {
  RECORD(LayoutComponentSliceFile);
  std::shared_ptr<LayoutComponent> Clone() const override { return std::make_shared<LayoutComponentSliceFile>(*this); }

  engine::Guid BaseModelGUID;
};

}  // namespace brindlow
