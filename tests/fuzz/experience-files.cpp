// Reads the input as a snapshot sequence, an animation, waypoints, a world scene's metadata, a graphics preset and a
// panorama's point list, and uses what could be read. Run with a folder of such files.
#include <fstream>

#include "../support/TempFolder.h"
#include "engine/core/Log.h"
#include "engine/data/Xml.h"
#include "engine/math/IsFinite.h"
#include "experiences/animation/AnimationDefinition.h"
#include "experiences/panoramas/PanoramicPoint.h"
#include "experiences/snapshots/SnapshotData.h"
#include "scenes/graphics/GraphicsSettingsPresetHelper.h"
#include "scenes/waypoints/LoadWaypointsFile.h"
#include "scenes/worldscenes/WorldSceneMetaData.h"

using namespace brindlow;

namespace {

// Reading and using share one try block, so a DataError from either just ends this attempt and the
// next record type still gets the same text.
template <class Record, class Use>
void Try(std::string_view text, Use&& use) {
  try {
    Record record = engine::ReadXml<Record>(text);
    use(record);
  } catch (const engine::DataError&) {
  }
}

void UseSequence(const SnapshotData& sequence) {
  for (const SnapshotEntry& entry : sequence.snapshots) {
    for (const SnapshotInstance& instance : entry.instances) {
      SnapshotData::PrepareNameForInstanceLookup(instance.name);
      const engine::Quat turn = instance.Orientation();
      // The dot product sums the squares of all four components, so one NaN or infinite component
      // is enough to make it non-finite.
      if (!engine::IsFinite(instance.Translation()) || !std::isfinite(glm::dot(turn, turn))) __builtin_trap();
    }
    for (const SnapshotAnnotation& annotation : entry.GetAnnotations()) annotation.GetFontSize();
  }
}

// What is sent must arrive as it was.
void UseWaypoints(WaypointsDefinition& waypoints) {
  // Comes first, because the positions checked below are those present after initialising.
  waypoints.Initialise();
  for (const auto& waypoint : waypoints.Waypoints)
    if (!engine::IsFinite(waypoint->WaypointPosition)) __builtin_trap();
  // The comparison starts from text the program wrote itself, since the input may be formatted
  // differently and still mean the same.
  const std::string sent = LoadWaypointsFile::GetXMLStringFromDefinition(&waypoints);
  const auto received = LoadWaypointsFile::GetDefinitionFromXMLString(sent);
  if (!received || LoadWaypointsFile::GetXMLStringFromDefinition(&*received) != sent) __builtin_trap();
}

void ReadPoints(std::string_view text) {
  // One folder serves all runs, and each run overwrites the same file.
  static const TempFolder folder;
  // The temporary stream is closed at the end of this statement, so the file is complete before
  // ReadPointList opens it. Binary mode keeps line ends as they came.
  std::ofstream(folder / "points.csv", std::ios::binary) << text;
  try {
    for (const PanoramicPoint& point : ReadPointList(folder / "points.csv", folder.Path()))
      if (!engine::IsFinite(point.Position) || !engine::IsFinite(point.Rotation)) __builtin_trap();
  } catch (const engine::DataError&) {
  }
}

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  engine::Log::SetConsole(false);
  const std::string_view text(reinterpret_cast<const char*>(data), size);
  Try<SnapshotData>(text, UseSequence);
  Try<AnimationDefinition>(text, [](AnimationDefinition& animation) { animation.Decode(); });
  Try<WaypointsDefinition>(text, UseWaypoints);
  Try<WorldSceneMetaData>(text, [](WorldSceneMetaData& metaData) { metaData.Initialise(); });
  Try<GraphicsSettingsPreset>(text, [](const GraphicsSettingsPreset& preset) {
    // Compares the preset with default settings, so that values read from the input go through the
    // comparison.
    GraphicsSettingsPresetHelper().GetPresetDifferences({}, preset);
  });
  ReadPoints(text);
  return 0;
}
