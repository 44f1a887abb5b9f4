/*
 * Checks the records that pass between the application and the platform. Models go from XML to
 * objects and back, so that a lost field shows up in the written text. The other tests build their
 * records in code and check the links between models, which experiences are offered and under what
 * title, the comparison of dates, folder trees and avatar texts. Each test makes its own records
 * and shares none with the others.
 */
#include <gtest/gtest.h>

#include "engine/data/Fields.h"
#include "engine/data/Xml.h"
#include "web/LatestRecord.h"
#include "web/records/AdditionalFileKinds.h"
#include "web/records/CADFile.h"
#include "web/records/FileListings.h"
#include "web/records/PlatformRecords.h"
#include "web/records/ProjectFolder.h"

using namespace brindlow;
using Kind = EModelListingSelectableType;

TEST(Records, ModelListingKeepsItsForm) {
  const std::string text = R"(<?xml version="1.0" encoding="utf-8"?>
<ArrayOfCADFile>
  <CADFile>
    <Id>00000000-0000-0000-0000-000000000001</Id>
    <Name>Pump &amp; motor</Name>
    <Image>AQI=</Image>
    <FileSize>5000000000</FileSize>
    <GuideId>00000000-0000-0000-0000-000000000000</GuideId>
    <ModifiedDate>2024-05-31T08:15:30.1234567Z</ModifiedDate>
    <ArrayOfExperience>
      <Experience Id="00000000-0000-0000-0000-000000000002" Name="Hall" FileSize="7" ModifiedDate="2024-05-31T08:15:30" Type="FactoryLayout" File="Hall.exp" />
    </ArrayOfExperience>
    <ArrayOfRendererRecommendation>
      <RendererRecommendation Name="Axis Rotation" Value="90,0,0" />
    </ArrayOfRendererRecommendation>
    <ArrayOfOutput>
      <Outputs Id="00000000-0000-0000-0000-000000000003" Name="small" Size="9" Type="alt_bin" />
    </ArrayOfOutput>
  </CADFile>
</ArrayOfCADFile>)";
  const auto files = engine::ReadXml<CADFiles>(text);
  ASSERT_EQ(files.size(), 1u);
  const CADFile& file = *files[0];
  // More than 32 bits can hold (at most 4,294,967,295), so the size needs 64 bits all the way from
  // the XML.
  EXPECT_EQ(file.FileSize, 5'000'000'000);
  EXPECT_EQ(file.Image, (engine::Bytes{1, 2}));
  // The recommendation "90,0,0" is a quarter turn about x, which tips the forward direction
  // straight down. The distance gets a small tolerance because the rotation is calculated with
  // rounded floats.
  EXPECT_LT(glm::length(file.AxisRotation() * engine::kForward - engine::Vec3(0, -1, 0)), 1e-5f);
  ASSERT_EQ(file.Outputs.size(), 1u);
  // The XML gives this size as the attribute Size, but it lands in FileSize.
  EXPECT_EQ(file.Outputs[0]->FileSize, 9);
  EXPECT_TRUE(file.Outputs[0]->IsUserSelectable());
  EXPECT_EQ(AdditionalFileKinds::GetUserSelectableExperiences(file.Experiences).size(), 1u);

  const std::string written = engine::WriteXml(files);
  const auto again = engine::ReadXml<CADFiles>(written);
  EXPECT_EQ(again[0]->ModifiedDate, file.ModifiedDate);
  // An output's size is written under both names. The space before Size in the second search
  // matters: without it, the search would already succeed inside FileSize="9".
  EXPECT_NE(written.find("FileSize=\"9\""), written.npos);
  EXPECT_NE(written.find(" Size=\"9\""), written.npos);
}

TEST(Records, AClonedModelTellsAllThatThePlatformTold) {
  const auto files = engine::ReadXml<CADFiles>(R"(<ArrayOfCADFile><CADFile>
    <Id>00000000-0000-0000-0000-000000000001</Id>
    <Name>Pump</Name>
    <Image>AQI=</Image>
    <FileSize>5</FileSize>
    <GuideId>00000000-0000-0000-0000-000000000002</GuideId>
    <CintooId>scan</CintooId>
    <ModifiedDate>2024-05-31T08:15:30Z</ModifiedDate>
    <ArrayOfExperience><Experience Name="Hall" Type="FactoryLayout" /></ArrayOfExperience>
    <ArrayOfRendererRecommendation><RendererRecommendation Name="a" Value="b" /></ArrayOfRendererRecommendation>
    <ArrayOfOutput><Outputs Name="small" Size="9" /></ArrayOfOutput>
    <Folder>Machines</Folder>
    <FolderId>00000000-0000-0000-0000-000000000003</FolderId>
    <ArrBlobSasUrl>https://example.com/pump</ArrBlobSasUrl>
  </CADFile></ArrayOfCADFile>)");
  const std::string written = engine::WriteXml(files);
  // Each table ends with an entry that has no type, which stops the inner loop. The base class's
  // table has to be walked as well, since CADFile's fields are spread over both.
  for (const engine::Field* field : {BaseCADFile::kFields, CADFile::kFields})
    for (; field->type; ++field) EXPECT_NE(written.find(field->xmlName), written.npos) << field->name;
  // Comparing the whole text catches a field that Clone forgets, as long as the XML above gives it
  // a value.
  EXPECT_EQ(engine::WriteXml(CADFiles{files.at(0)->Clone()}), written);
}

TEST(Records, AlternativeModelsKnowEachOther) {
  const auto a = std::make_shared<CADFile>(), b = std::make_shared<CADFile>();
  a->Id = engine::Guid::New();
  b->Id = engine::Guid::New();
  a->AddAlternateCADFile(b, true);
  a->AddAlternateCADFile(b, true);
  // One link has an entry on each side, 1 + 1 = 2. The repeated call must add nothing, or the sum
  // would be larger.
  EXPECT_EQ(a->AlternativeCADFiles.size() + b->AlternativeCADFiles.size(), 2u);
  // Removing the link from b's side has to clear a's entry too.
  b->RemoveAlternateCADFile(a, true);
  EXPECT_EQ(a->AlternativeCADFiles.size() + b->AlternativeCADFiles.size(), 0u);
}

TEST(Records, LinkedModelsDoNotKeepEachOtherAlive) {
  CADFiles ring;
  for (const char* name : {"Desk", "Bench", "Table"}) {
    ring.push_back(std::make_shared<CADFile>());
    ring.back()->Id = engine::Guid::New();
    ring.back()->Name = name;
  }
  // The remainder closes the ring: Desk to Bench, Bench to Table and, as (2 + 1) % 3 = 0, Table
  // back to Desk. Records that simply owned each other in such a ring would never be freed.
  for (size_t i = 0; i < ring.size(); ++i) ring[i]->AddAlternateCADFile(ring[(i + 1) % ring.size()], true);
  // Weak pointers watch the records without owning them. Shared ones would keep them alive and
  // make the last check fail.
  const std::vector<std::weak_ptr<CADFile>> records(ring.begin(), ring.end());

  // Only Desk is still held by the test, and Bench must remain reachable through it.
  ring.resize(1);
  EXPECT_EQ(ring[0]->AlternativeCADFiles.at(0)->Name, "Bench");  // still on offer
  ring.clear();
  for (const std::weak_ptr<CADFile>& record : records) EXPECT_TRUE(record.expired());
}

TEST(Records, ExperiencesForUsers) {
  // Being selectable and having a title are separate answers: DesignReview has its own title, yet
  // isn't selectable under the name Waypoints. With an empty type the name leads to the title, as
  // with PanoramicImages. A type without a title of its own is shown as "Experience".
  const std::tuple<std::string, std::string, bool, std::string> cases[] = {
      {"DesignReview", "Waypoints", false, "Design Review"},
      {"snapshot", "", true, "Experience"},
      {"", "PanoramicImages", false, "360 Viewer"},
      {"PMI", "x", false, "Experience"},
  };
  for (const auto& [type, name, isSelectable, shown] : cases) {
    const Experience experience({}, name, type, {}, "");
    EXPECT_EQ(experience.IsUserSelectable(), isSelectable) << experience.ToString();
    EXPECT_EQ(AdditionalFileKinds::GetDisplayNameForExperience(experience), shown);
  }
}

TEST(Records, ANewerCopyIsKnownByThePlatformsDateWithAndWithoutAZone) {
  struct Case {
    const char *opened, *listed;
    bool isNewer;
  };
  // Two dates of the same form are compared as they stand, so 15 minutes more is newer. Where only
  // one has a zone, the distance between zones must not count, be it 5:30 or 3 hours, nor may
  // parts of a second: 30.999999 and 30.5 are the same second, while 31 is a newer one.
  for (const auto& [opened, listed, isNewer] : {
           Case{"2024-05-31T08:15:30Z", "2024-05-31T08:15:30Z", false},
           {"2024-05-31T08:15:30Z", "2024-05-31T08:30:30Z", true},
           {"2024-05-31T08:15:30", "2024-05-31T08:15:30", false},
           {"2024-05-31T08:15:30", "2024-05-31T08:30:30", true},
           // As a session has told it, read in another time zone.
           {"2024-05-31T02:45:30.999999Z", "2024-05-31T08:15:30.5", false},
           {"2024-05-31T11:15:30.999999Z", "2024-05-31T08:15:30.5", false},
           {"2024-05-31T11:15:30.999999Z", "2024-05-31T08:15:31", true},
       }) {
    Experience open("Hall");
    open.ModifiedDate = engine::DateTime::Parse(opened).value();
    // A copy of the opened record, so that the two differ in nothing but the date.
    const auto latest = std::make_shared<Experience>(open);
    latest->ModifiedDate = engine::DateTime::Parse(listed).value();
    const CopyToReplace stored = CompareWithLatest(open, Reply<std::shared_ptr<Experience>>{latest, ""});
    EXPECT_EQ(stored.NewerCopy.has_value(), isNewer) << opened << ", " << listed;
  }
}

TEST(Records, FoldersCountAndClearThemselves) {
  const auto folder = [](std::string name, int models) {
    auto made = std::make_shared<ProjectFolder>();
    made->Name = std::move(name);
    made->ContentCounts = std::make_shared<ProjectFolderContentCounts>();
    made->ContentCounts->Models = models;
    return made;
  };
  // The tree is Root with Full (3 models) and Hollow, and Full contains In. Each link is set from
  // both sides below, because paths lead up through the parents while counting and clearing go
  // down through the subfolders.
  const auto root = folder("Root", 0), full = folder("Full", 3), hollow = folder("Hollow", 0), inner = folder("In", 0);
  for (const auto& [parent, child] : {std::pair(root, full), {root, hollow}, {full, inner}}) {
    parent->AddSubFolder(child);
    child->SetParentFolder(parent);
  }
  std::string path;
  // The result is the depth, 3 for Root, Full and In. The text has a line for each level from the
  // outermost down, indented by one more space each time.
  EXPECT_EQ(inner->GetProjectFolderPath(path, true), 3);
  EXPECT_EQ(path, " > Root\n  > Full\n   > In\n");
  root->RefreshChildCounts();
  EXPECT_EQ(root->FoldersCount(), 3);
  // Folders without models go at both levels, Hollow from Root and In from Full. Full keeps its
  // place thanks to its own 3 models, which are also what Root counts as selectable afterwards.
  EXPECT_FALSE(root->SanitizeProjectFolder(Kind::CADFile, true));
  EXPECT_EQ(root->GetSubFolders().size(), 1u);
  EXPECT_TRUE(full->GetSubFolders().empty());
  EXPECT_EQ(root->SelectableCount(), 3);
}

TEST(Records, Avatars) {
  AvatarInfo avatar;
  EXPECT_EQ(avatar.AvatarColour(), (engine::Color{0, 0, 0, 0}));
  // Spaces around names and values don't matter, nor does the case of a value: "hmd" is HMD. A
  // value may also be a number, as 3 is for CapWithHair.
  avatar.Avatar = "Gender=Female, Head = TRUE,Body=yes,Eyewear=hmd,Headwear=3";
  avatar.Colour = "#FF0000";
  EXPECT_EQ(avatar.Gender(), AvatarGender::Female);
  EXPECT_EQ(avatar.Body(), AvatarBody::Head);
  EXPECT_EQ(avatar.Eyewear(), AvatarEyewear::HMD);
  EXPECT_EQ(avatar.Headwear(), AvatarHeadwear::CapWithHair);
  EXPECT_EQ(avatar.AvatarColour(), (engine::Color{1, 0, 0, 1}));

  SessionData session;
  // Named and numbered entities are decoded, &#246; to ö for example, but an unknown one such as
  // &x; stays as it is.
  session.name = "A &amp; B &#246;&lt;&x;";
  session.DecodeStringContent();
  EXPECT_EQ(session.name, "A & B ö<&x;");
}
