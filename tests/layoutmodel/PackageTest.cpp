/*
 * Checks that layout packages, which are zip files of XML entries, are read and written without
 * loss, that damaged ones are refused, and that recorded paths can be merged and searched by time.
 * The fixture treats a package as a map from entry name to text: Read zips such a map to disk and
 * loads it, and Write saves a package in memory and unpacks it again. Contents are compared as
 * sets of flattened values, so layout and attribute order don't matter.
 */
#include <pugixml.hpp>

#include "../support/TempFolder.h"
#include "engine/data/File.h"
#include "engine/data/Zip.h"
#include "layoutmodel/package/LoadProductionLayoutFile.h"
#include "layoutmodel/package/SaveLayout.h"
#include "LayoutScene.h"

using testing::HasSubstr;
using testing::StartsWith;

namespace {

using Entries = std::map<std::string, std::string>;

Entries HandWritten() {
  Entries entries;
  for (const char* name : {"layout.xml", "pathAnalysis.xml", "toolLines.xml"})
    entries[name] = engine::ReadFile(std::string(SOURCE_FOLDER "/tests/layoutmodel/data/package/") + name);
  return entries;
}

// Every text and attribute of a document as "/layout/Component[1]/Name=Worker", by another parser than the one tested.
void Flatten(pugi::xml_node node, const std::string& path, std::set<std::string>& values) {
  for (const pugi::xml_attribute attribute : node.attributes())
    values.insert(path + "@" + attribute.name() + "=" + attribute.value());
  // Counts per element name, so siblings of another name in between don't shift an index. It also
  // tells leaves apart: an element without child elements contributes its text, even if that is
  // empty.
  std::map<std::string, int> seen;
  for (const pugi::xml_node child : node.children())
    if (child.type() == pugi::node_element)
      Flatten(child, fmt::format("{}/{}[{}]", path, child.name(), seen[child.name()]++), values);
  if (seen.empty()) values.insert(path + "=" + node.child_value());
}

std::set<std::string> Values(std::string_view xml) {
  pugi::xml_document document;
  EXPECT_TRUE(document.load_buffer(xml.data(), xml.size()));
  std::set<std::string> values;
  Flatten(document, "", values);
  // The hand-written file carries this attribute to show that an unknown one does no harm; it
  // isn't expected to survive, so it is left out of the comparison.
  values.erase("/layout[0]@vendor=unknown attribute");
  return values;
}

class PackageTest : public LayoutScene {
 protected:
  bool Read(const Entries& entries) {
    engine::ZipWriter zip;
    for (const auto& [name, content] : entries) zip.Add(name, content);
    engine::WriteFile(folder / "layout.exp", engine::AsText(zip.Finish()));
    // A fresh reader for each package, so that nothing from an earlier read can pass for a result
    // of this one.
    reader = LoadProductionLayoutFile(false);
    return reader.LoadFromZip(folder / "layout.exp", error);
  }
  // The package must have a layout, while paths and tool lines may be absent. A design review puts
  // the layout into review.xml instead of layout.xml.
  static Entries Write(const LayoutPackage& package, bool isDesignReview = false) {
    const engine::ZipReader zip(SaveLayout::SaveToZipBytes(
        *package.ProductionLayout, isDesignReview, package.PathAnalysisDefinitions, package.ToolMeshLines.get()));
    Entries entries;
    for (const engine::ZipEntry& entry : zip.Entries()) entries[entry.name] = engine::AsText(*zip.Read(entry.name));
    return entries;
  }

  TempFolder folder;
  LoadProductionLayoutFile reader{false};
  std::string error;
};

}  // namespace

// Nothing is placed here, as when no model can be fetched and no feature owns paths or lines.
TEST_F(PackageTest, AHandWrittenPackageLosesNothingOnItsWayThroughTheRegistry) {
  const Entries original = HandWritten();
  ASSERT_TRUE(Read(original)) << error;
  registry.KeepStoredLayout(reader);
  // No component was added, so the counter can come only from the layout that was kept.
  EXPECT_EQ(registry.CurrentInstanceId(), 42);
  const Entries written = Write(registry.GetUpdatedLayout());

  ASSERT_EQ(written.size(), original.size());
  for (const auto& [name, text] : original) {
    EXPECT_THAT(written.at(name), StartsWith("\xef\xbb\xbf<?xml version=\"1.0\" encoding=\"utf-8\"?>\n<"));
    // Writing may add values, such as defaults, but must not drop one.
    EXPECT_THAT(Values(written.at(name)), testing::IsSupersetOf(Values(text))) << name;
  }
}

TEST_F(PackageTest, TheRecordsMeanWhatTheFilesSay) {
  ASSERT_TRUE(Read(HandWritten())) << error;
  EXPECT_EQ(reader.ProductionLayout->GetLayoutSourceType(), LayoutSourceType::ExtractTopLevelUtility);
  const LayoutComponents& records = reader.ProductionLayout->Components;
  ASSERT_EQ(records.size(), 4u);
  // The cast to a reference throws on another type, so this line also checks which kind of record
  // was made.
  EXPECT_EQ(dynamic_cast<LayoutComponentPoseable&>(*records[1]).Pose, "3");
  const ComponentInstance& turned = Add(records[0]);
  EXPECT_THAT(turned.Owner().Position(), IsNear(Vec3(1.5, 0, -2.25)));
  EXPECT_THAT(turned.Owner().Forward(), IsNear(engine::kRight));
  EXPECT_EQ(turned.Owner().Parent()->Name(), "Station 10");

  const MeshLine& line = reader.ToolMeshLines->Lines.at(0);
  EXPECT_EQ(line.LineType(), LineType::Circle);
  EXPECT_EQ(line.LineColour(), (engine::Color{1, 0, 0, 0.5f}));
  EXPECT_EQ(line.LinePositions().at(1), Vec3(0.5, 1, 0));

  PathAnalysisDefinition& recording = *reader.PathAnalysisDefinitions->at(0);
  // Must come before the checks below, which read what it works out from the stored form.
  recording.InitialiseFromXML();
  EXPECT_EQ(recording.RecordingPlatform, DevicePlatform::Index);
  EXPECT_EQ(recording.GetElapsedTimeString(), "0:02.500");
  EXPECT_FLOAT_EQ(recording.Paths.at(0)->TotalDistance(), 5);
}

TEST_F(PackageTest, OnlyWhatIsThereIsWritten) {
  // Absent and empty differ: parts that aren't there get no entry, whereas the empty path list
  // further down is written as an empty root element.
  const Entries bare = Write({.ProductionLayout = brindlow::Layout()}, true);
  ASSERT_EQ(bare.size(), 1u);
  EXPECT_THAT(bare.at("review.xml"), testing::EndsWith("?>\n<layout>\n  <source />\n</layout>"));
  const Entries noPaths = Write({brindlow::Layout(), PathAnalysisDefinitionList()});
  EXPECT_THAT(noPaths.at("pathAnalysis.xml"), testing::EndsWith("<ArrayOfPathAnalysisDefinition />"));
}

TEST_F(PackageTest, DamageIsToldAndNothingIsHalfRead) {
  const std::string failed = "Failed to process the Factory Layouts data:\n";
  const std::string xsi = "xmlns:xsi=\"http://www.w3.org/2001/XMLSchema-instance\"";
  // In turn: a design review where a layout is asked for, an empty entry, broken XML, a wrong
  // root, an id that isn't a number, a type that isn't a component, and a sound layout beside
  // broken tool lines. The last shows that one bad entry discards the whole package. Just the
  // start of a message is compared, as details may follow it.
  const std::pair<Entries, std::string> cases[] = {
      {{{"review.xml", "<layout/>"}}, "The experience definition data could not be found!"},
      {{{"layout.xml", ""}}, "The experience definition data could not be found!"},
      {{{"layout.xml", "<layout><Component></layout>"}}, failed},
      {{{"layout.xml", "<guide/>"}}, failed},
      {{{"layout.xml", "<layout><Component><InstanceID>x</InstanceID></Component></layout>"}}, failed},
      {{{"layout.xml", "<layout><Component xsi:type=\"Layout\" " + xsi + "/></layout>"}}, failed},
      {{{"layout.xml", "<layout/>"}, {"toolLines.xml", "<ToolLines>"}}, failed},
  };
  for (const auto& [entries, message] : cases) {
    EXPECT_FALSE(Read(entries)) << entries.begin()->second;
    EXPECT_THAT(error, StartsWith(message));
    EXPECT_FALSE(reader.ProductionLayout);
  }
  EXPECT_FALSE(reader.LoadFromZip(folder / "absent.exp", error));
  EXPECT_EQ(error, "The experience package file could not be found!");

  // A component marked as nil is skipped and leaves no null record in the list.
  ASSERT_TRUE(Read({{"layout.xml", "<layout><Component xsi:nil=\"true\" " + xsi + "/></layout>"}}));
  EXPECT_TRUE(reader.ProductionLayout->Components.empty());
  EXPECT_FALSE(reader.PathAnalysisDefinitions || reader.ToolMeshLines);
}

TEST(PathTest, MergingAndLookingUpByTime) {
  const auto make = [](std::vector<double> times) {
    Path path;
    for (const double time : times) {
      const auto node = std::make_shared<PathNode>();
      // The x coordinate equals the time, so distances can be read off the times. LastNode() is
      // asked before the node is added and so gives its predecessor.
      node->Initialise({time, 0, 0}, engine::FromAngles({0, -90, 0}), time, path.LastNode());
      path.AddPathNode(node);
    }
    return path;
  };
  Path path = make({1, 2});
  EXPECT_THAT(path.StartNode()->Rotation() * engine::kForward, IsNear(-engine::kRight));
  // A path that starts at 2 can't follow one that ends at 2. The one from 3 to 5 can, and the gap
  // between is counted: 1 to 5 makes 4.
  EXPECT_FALSE(path.AttemptMergePath(make({2, 3})));
  EXPECT_TRUE(path.AttemptMergePath(make({3, 5})));
  EXPECT_FLOAT_EQ(path.TotalDistance(), 4);
  // The node found is strictly later than the time, so 1 gives 2; from the last node on, the last
  // one is given. A negative time or an empty path gives null.
  for (const auto& [time, found] : std::vector<std::pair<double, double>>{{0, 1}, {1, 2}, {2.5, 3}, {5, 5}, {9, 5}})
    EXPECT_EQ(path.GetFirstNodeAfterTime(time)->TimeSinceStart, found) << time;
  EXPECT_EQ(path.GetFirstNodeAfterTime(-1), nullptr);
  EXPECT_EQ(Path().GetFirstNodeAfterTime(1), nullptr);
}
