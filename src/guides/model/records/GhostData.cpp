/*
 * Creates a ghost's record from single values, from a guide file or from the ghost in the scene.
 * The last of these hands over to the first, so a new field has to be added to both, and to the
 * reading constructor.
 */
#include "guides/model/records/GhostData.h"

#include "engine/core/SceneObject.h"
#include "guides/model/records/Tool.h"
#include "guides/objects/GuidesGhost.h"
#include "guides/objects/ToolActivator.h"

namespace brindlow::Data {

GhostData::GhostData(engine::Vec3 position, engine::Vec3 rotation, GhostType type, bool required,
                     engine::Guid activatorId, std::string snapComment)
    : SnapEvent_(std::move(snapComment)),
      Required_(required),
      Type_(type),
      position_(position),
      rotation_(rotation),
      linkedToolActivatorId_(activatorId) {}

GhostData::GhostData(const GuideXML::GhostPos& read)
    : SnapEvent_(read.SnapEvent),
      Required_(read.Required.Read()),
      Type_(GetTypeFromString(read.Type)),
      position_(read.Pos.Value),
      rotation_(read.Rot.Value),
      linkedToolActivatorId_(read.LinkedToolActivatorId) {}

// The ghost must have an active transform; the pose is copied, so later moves need SavePosition.
GhostData::GhostData(GuidesGhost& ghost)
    : GhostData(ghost.ActiveTransform()->Position(), ghost.ActiveTransform()->Angles(), ghost.GhostType(),
                ghost.IsRequired(), ghost.LinkedActivatorId(), ghost.SnapCommentText()) {}

GhostType GhostData::GetTypeFromString(std::string_view name) {
  // "Screwdriver" is replaced before CurrentToolName sees it, and the result must match an
  // enumerator of GhostType to be kept.
  const std::string current = CurrentToolName(name == "Screwdriver" ? "PhillipsScrewdriver" : name);
  return engine::ParseEnum<GhostType>(current).value_or(GhostType::Normal);
}

}  // namespace brindlow::Data
