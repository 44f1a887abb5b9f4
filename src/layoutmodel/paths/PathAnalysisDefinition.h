#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/data/Bytes.h"
#include "engine/data/DateTime.h"
#include "engine/data/Guid.h"
#include "input/player/DevicePlatform.h"
#include "layoutmodel/paths/Path.h"

namespace brindlow {

enum class PathVideoType { HeadView, ExternalView };
ENUM_NAMES(PathVideoType, HeadView, ExternalView)

struct PathVideo {
  RECORD(PathVideo);
  engine::Guid PathVideoGUID;  // of the file on the platform; empty until it is uploaded
  PathVideoType Type = PathVideoType::HeadView;
  std::string Name;
  engine::Vec3 ExternalViewPosition{0};
  engine::Int2 VideoResolution{0};

  std::shared_ptr<const engine::Bytes> VideoBytes;  // until it is uploaded; never in the package
};

// One recording of how people and components moved in a layout.
class PathAnalysisDefinition {
  RECORD(PathAnalysisDefinition);
  std::string Name;
  std::string GuidString;
  engine::DateTime LastModifiedTimeUTC;
  DevicePlatform RecordingPlatform = DevicePlatform::None;
  std::vector<std::shared_ptr<Path>> Paths;
  std::optional<std::vector<std::shared_ptr<PathVideo>>> PathVideos;

  engine::Guid GUID() const;  // empty if GuidString is not a GUID
  void SetGUID(engine::Guid id) { GuidString = id.ToText(); }
  int PathDisplayCount() const;  // hands are not counted

  void InitialiseFromXML();
  // With paths and videos of its own, for a worker to write. The nodes are shared.
  std::shared_ptr<PathAnalysisDefinition> Clone() const;

  double GetTotalElapsedTime() const;
  std::string GetElapsedTimeString() const;
  float GetProgress01FromTime(double seconds) const;  // 0 for a recording without duration
  double GetTimeFromProgress01(float progress) const;
};

using PathAnalysisDefinitionList = std::vector<std::shared_ptr<PathAnalysisDefinition>>;

}  // namespace brindlow
