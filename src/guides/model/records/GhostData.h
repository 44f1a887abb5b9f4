#pragma once

#include <string>
#include <string_view>

#include "guides/model/package/GuideXML.h"
#include "guides/model/records/RecordList.h"
#include "guides/objects/GhostType.h"
#include "shell/Property.h"

namespace brindlow {
class GuidesGhost;
}  // namespace brindlow

namespace brindlow::Data {

// A target pose of a part on one step.
class GhostData {
  TEXT_PROPERTY(SnapEvent)  // the comment that shows when the part gets there
  PROPERTY(bool, Required, true)
  PROPERTY(GhostType, Type, GhostType::Normal)

 public:
  GhostData(engine::Vec3 position, engine::Vec3 rotation, GhostType type, bool required, engine::Guid activatorId,
            std::string snapComment);
  explicit GhostData(const GuideXML::GhostPos& read);
  explicit GhostData(GuidesGhost& ghost);

  static GhostType GetTypeFromString(std::string_view name);  // also by the names of older files; else Normal

  engine::Vec3 Position() const { return position_; }
  engine::Vec3 Rotation() const { return rotation_; }
  void SavePosition(engine::Vec3 position, engine::Vec3 rotation) { position_ = position, rotation_ = rotation; }

  bool HasLinkedActivator() const { return !linkedToolActivatorId_.IsEmpty(); }
  engine::Guid LinkedToolActivatorId() const { return linkedToolActivatorId_; }

  // No caller yet.
  void SetLinkedToolId(engine::Guid id) { linkedToolActivatorId_ = id; }

 private:
  engine::Vec3 position_, rotation_;
  engine::Guid linkedToolActivatorId_;
};

}  // namespace brindlow::Data
