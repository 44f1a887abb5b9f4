/*
 * Treats the paths of one recording as a single timeline and converts between seconds and a
 * progress from 0 to 1. The timeline's length is the latest end time among the paths, worked out
 * anew at each call, so it follows changes to them.
 */
#include "layoutmodel/paths/PathAnalysisDefinition.h"

#include <algorithm>

#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "shell/DisplayText.h"

namespace brindlow {

FIELDS(PathVideo, FIELD(PathVideoGUID), FIELD(Type), FIELD(Name), FIELD(ExternalViewPosition), FIELD(VideoResolution))
FIELDS(PathAnalysisDefinition, FIELD(Name), FIELD(GuidString).Elem("Guid"), FIELD(LastModifiedTimeUTC),
       FIELD(RecordingPlatform).Elem("Device Platform"), FIELD(Paths), FIELD(PathVideos))

engine::Guid PathAnalysisDefinition::GUID() const {
  return engine::Guid::Parse(GuidString).value_or(engine::Guid());
}

int PathAnalysisDefinition::PathDisplayCount() const {
  return static_cast<int>(std::count_if(Paths.begin(), Paths.end(), [](const std::shared_ptr<Path>& path) {
    return path->TrackedObjectType == TrackedObjectType::User ||
           path->TrackedObjectType == TrackedObjectType::Component;
  }));
}

void PathAnalysisDefinition::InitialiseFromXML() {
  for (const std::shared_ptr<Path>& path : Paths) path->InitialiseFromXML();
}

std::shared_ptr<PathAnalysisDefinition> PathAnalysisDefinition::Clone() const {
  // The copy first shares its paths and videos with this one; the loops then replace each by a
  // copy. Nodes cannot be copied, so both recordings point to the same ones.
  auto clone = std::make_shared<PathAnalysisDefinition>(*this);
  for (std::shared_ptr<Path>& path : clone->Paths) path = std::make_shared<Path>(*path);
  if (clone->PathVideos)
    for (std::shared_ptr<PathVideo>& video : *clone->PathVideos) video = std::make_shared<PathVideo>(*video);
  return clone;
}

double PathAnalysisDefinition::GetTotalElapsedTime() const {
  double total = 0;
  for (const std::shared_ptr<Path>& path : Paths) total = std::max(total, path->EndTime());
  return total;
}

std::string PathAnalysisDefinition::GetElapsedTimeString() const {
  return VantorHelpers::GetTimeDisplayString(GetTotalElapsedTime());
}

float PathAnalysisDefinition::GetProgress01FromTime(double seconds) const {
  const auto total = static_cast<float>(GetTotalElapsedTime());
  // With a total of 8, 2 seconds give 0.25 and 10 seconds give 1. The test avoids a division by
  // zero.
  return total > 0 ? std::clamp(static_cast<float>(seconds), 0.0f, total) / total : 0;
}

double PathAnalysisDefinition::GetTimeFromProgress01(float progress) const {
  return GetTotalElapsedTime() * engine::Clamp01(progress);
}

}  // namespace brindlow
