// From a package to the run-time records and back, without a scene.
#include <fstream>
#include <regex>

#include <gmock/gmock.h>

#include "../support/TempFolder.h"
#include "guides/model/GuideDataManager.h"
#include "guides/model/GuideReport.h"
#include "guides/model/package/GuideDataSaver.h"
#include "guides/model/package/LoadGuideFile.h"
#include "guides/model/package/SaveGuide.h"
#include "guides/model/package/UploadGuide.h"

namespace brindlow {
namespace {

using engine::Guid;
using engine::Vec3;
using testing::ElementsAre;
using testing::EndsWith;
using testing::HasSubstr;
using testing::StartsWith;

std::string Example(const std::string& name) {
  return engine::ReadFile(SOURCE_FOLDER "/tests/guides/data/" + name + ".xml");
}

GuideXML Parse(std::string_view document) {
  return engine::ReadXml<GuideXML>(document);
}

// Takes the guide through the run-time records and out again as XML records. The second argument
// becomes the version number of the result, so it is 26.1.0 whatever version the guide was read
// with.
GuideXML Saved(const GuideDataManager& guide) {
  return GuideDataSaver(guide, "26.1.0").GuideXML();
}

// {3, 2, 1} gives three tasks with three, two and one blank steps. No ids are set here, so tests
// take them from GuideDataManager::Steps(), which runs through the steps of all tasks in order.
GuideXML WithSteps(std::initializer_list<int> stepsOfEachTask) {
  GuideXML guide;
  for (const int steps : stepsOfEachTask) guide.Tasks.emplace_back().Steps.resize(steps);
  return guide;
}

// From the guide's name on, without the white space that carries no meaning.
std::string Content(const std::string& document) {
  // The version stands before the name and changes with a save, so it is cut off. Without a Name
  // element find returns npos and substr throws std::out_of_range. Every run of white space
  // shrinks to one space first, which the patterns of the next line rely on.
  std::string text = std::regex_replace(document.substr(document.find("<Name>")), std::regex(R"(\s+)"), " ");
  // The space between two tags or at the very end goes first, then the one before a closing slash,
  // so that both ways to write an empty element compare equal. Between the words of a text one
  // space stays.
  return std::regex_replace(std::regex_replace(text, std::regex("> (<|$)"), ">$1"), std::regex(" />"), "/>");
}

class GuidePackageTest : public testing::Test {
 protected:
  std::filesystem::path Package(const std::string& entry, const std::string& document) {
    engine::ZipWriter zip;
    zip.Add(entry, document);
    return File(zip.Finish());
  }
  std::filesystem::path File(const engine::Bytes& bytes) {
    // A new Guid as the name lets one test keep several files side by side.
    const std::filesystem::path file = folder / Guid::New().ToText();
    // Binary mode keeps the bytes unchanged on Windows too, where text mode would add a carriage
    // return to each line feed. The unnamed stream closes at the end of the statement, so the file
    // is complete before its path is returned.
    std::ofstream(file, std::ios::binary) << engine::AsText(bytes);
    return file;
  }

  TempFolder folder;
  LoadGuideFile reader;
  std::string error;
};

TEST_F(GuidePackageTest, WritesBackEveryFieldAsItWasRead) {
  // A failed load leaves the reader without a guide, so the test must stop here before the result
  // is dereferenced.
  ASSERT_TRUE(reader.LoadFromZip(Package("guide.xml", Example("current")), error)) << error;
  const GuideDataManager guide(*reader.GuideXML());
  EXPECT_EQ(guide.Version().VersionNumber(), "25.2.1");
  EXPECT_EQ(guide.GetStepAlignment(guide.Steps()[0]), StepAlignment::Right);
  EXPECT_EQ(guide.GetStepAlignment(guide.Steps()[1]), StepAlignment::Center);
  EXPECT_TRUE(guide.Media()[0]->IsVideo());
  EXPECT_FALSE(guide.Models()[0]->Assemblies()[0]->Nodes()[0]->ReadStepData(guide.Steps()[0]).Visible());

  // The entry is taken straight from the written package, not through the reader, because the
  // checks below need its raw text.
  const auto entry = ZipUtilities::GetZipFile(File(SaveGuide::SaveToZipBytes(Saved(guide))), "guide.xml");
  const std::string written(engine::AsText(entry.value()));
  // The UTF-8 byte order mark has to come directly before the XML declaration.
  EXPECT_THAT(written, StartsWith("\xEF\xBB\xBF<?xml"));
  EXPECT_THAT(written, HasSubstr("<Guide>\n  <Version>\n    <VersionNumber>26.1.0<"));
  EXPECT_EQ(Content(written), Content(Example("current")));
}

TEST_F(GuidePackageTest, TheContentIsKnownAgainOnceItWasStored) {
  for (const char* example : {"current", "older"}) {
    GuideXML guide = Saved(GuideDataManager(Parse(Example(example))));
    // XML does not hand this text back as it is: a parser turns a literal CR LF into LF, and XML
    // 1.0 has no way to write the character 1. ContentOf must still come out equal on both sides.
    guide.Description = " \r\n\tA & B\x01 ";
    guide.Tasks[0].Description = "";
    // A float written with too few digits would come back as another value; 0.1f / 3, for one, has
    // no short decimal form.
    guide.Tasks[0].Steps[0].TetherPosition.Value = {0.1f / 3, -1234.5678f, 0.00097656f};
    GuideXML stored = Parse(engine::WriteXml(guide));
    EXPECT_EQ(ContentOf(stored), ContentOf(guide)) << example;
    // Comments do not count as content, so a further one leaves the two equal, while the further
    // step below makes them differ.
    stored.Comments.emplace_back();
    EXPECT_EQ(ContentOf(stored), ContentOf(guide)) << example;
    stored.Tasks[0].Steps.emplace_back();
    EXPECT_NE(ContentOf(stored), ContentOf(guide)) << example;
  }
}

TEST_F(GuidePackageTest, UpgradesOlderForms) {
  const GuideDataManager guide(Parse(Example("older")));
  const std::vector<Guid>& steps = guide.Steps();
  const std::string document = engine::WriteXml(Saved(guide));
  // Parts of names are searched for, so StepRef also finds a leftover AssembleStepRef.
  for (const char* dropped : {"StepRef", "InstanceID", "EndPos"}) EXPECT_EQ(document.find(dropped), document.npos);

  const GuideXML saved = Parse(document);
  EXPECT_EQ(saved.PassRate, 80);
  EXPECT_EQ(saved.Tasks[1].Steps.at(0).Description, "Step 1");
  EXPECT_EQ(saved.Tasks[0].Steps[1].TaskID, saved.Tasks[0].TaskID);
  EXPECT_FALSE(saved.Tasks[0].TaskID.IsEmpty());

  const GuideXML::Position& component = saved.Models[0].Components[0].ComponentPositions.at(0);
  EXPECT_EQ(component.StartPos.Value, Vec3(1, 2, 3));
  std::vector<std::string> ghostTypes;
  for (const GuideXML::GhostPos& ghost : component.GhostPositions) ghostTypes.push_back(ghost.Type);
  EXPECT_THAT(ghostTypes, ElementsAre("PhillipsScrewdriverClockwise", "FlatScrewdriverClockwise", "Normal"));
  EXPECT_TRUE(component.GhostPositions[0].Required.Read());

  ASSERT_EQ(saved.Models[0].Assemblies.size(), 1u);
  const GuideXML::Assembly& assembly = saved.Models[0].Assemblies[0];
  std::vector<std::pair<Guid, bool>> assembled;
  for (const GuideXML::NodePosition& entry : assembly.Nodes[0].Positions)
    assembled.emplace_back(entry.StepId, entry.IsAssembled);
  // The entries are not in the order of the steps: the third comes first. The node is assembled
  // there, but not yet on the second and first.
  EXPECT_THAT(assembled,
              ElementsAre(std::pair(steps[2], true), std::pair(steps[1], false), std::pair(steps[0], false)));
  // Active and assembled are different things: the node is first active on the second step, where
  // its entry above still says not assembled.
  EXPECT_EQ(guide.Models()[0]->Assemblies()[0]->Nodes()[0]->GetFirstActiveStep(guide), steps[1]);
  EXPECT_TRUE(assembly.Nodes[1].Positions.at(0).IsAssembled);
  EXPECT_TRUE(assembly.Nodes[1].AssembleStepId.IsEmpty());
  EXPECT_EQ(assembly.NodeGroups[0].GroupName, "Toplid");

  ASSERT_EQ(saved.Media[0].Instances[0].Positions.size(), 1u);
  EXPECT_TRUE(saved.Media[0].Instances[0].Positions[0].Visible.Read());
  EXPECT_EQ(saved.Shapes[0].Type, "Arrow");
  EXPECT_EQ(saved.Shapes[0].Instances[0].AnimationType, "None");
  EXPECT_EQ(saved.Shapes[0].Instances[0].Color, "#FF0000FF");
  EXPECT_EQ(saved.Tools[0].Name, "PhillipsScrewdriverClockwise");
  EXPECT_FALSE(saved.Tools[0].ToolInstances[0].Id.IsEmpty());
  EXPECT_EQ(saved.Comments[0].Type, "None");
  EXPECT_FALSE(saved.Comments[0].CommentId.IsEmpty());
}

TEST_F(GuidePackageTest, SaysWhyAPackageCannotBeRead) {
  constexpr const char* kNoDefinition = "The experience definition data could not be found!";
  constexpr const char* kBadData = "Failed to process the Guide data:\n";
  // A file that is no zip, an entry whose name differs in case and an empty entry all give the
  // same message. A wrong root element or an id that is no Guid counts as bad data instead.
  const std::pair<std::filesystem::path, const char*> cases[] = {
      {folder / "absent", "The experience package file could not be found!"},
      {File({1, 2, 3}), kNoDefinition},
      {Package("Guide.xml", "<Guide/>"), kNoDefinition},
      {Package("guide.xml", ""), kNoDefinition},
      {Package("guide.xml", "<Layout/>"), kBadData},
      {Package("guide.xml", "<Guide><Tasks><Task><TaskID>7</TaskID></Task></Tasks></Guide>"), kBadData}};
  for (const auto& [file, message] : cases) {
    // A good package is loaded first, so that the last check shows a failed load dropping the
    // earlier guide, not leaving it to be mistaken for the new one.
    ASSERT_TRUE(reader.LoadFromZip(Package("guide.xml", "<Guide/>"), error));
    EXPECT_FALSE(reader.LoadFromZip(file, error));
    EXPECT_THAT(error, StartsWith(message));
    EXPECT_FALSE(reader.GuideXML());
  }
}

template <class List>
void Repeat(List& list) {
  // The copy keeps the id of the first element, which is what makes it a duplicate. The list must
  // not be empty, since front() would then be undefined.
  list.push_back(list.front());
}

TEST(GuideDataTest, RefusesTasksAndStepsThatShareAnId) {
  GuideXML tasks = Parse(Example("current")), steps = tasks;
  Repeat(tasks.Tasks);
  Repeat(steps.Tasks[0].Steps);
  // The braces matter: with parentheses the statement would declare a new variable called tasks
  // instead of building a manager from the guide.
  EXPECT_THAT([&] { GuideDataManager{tasks}; }, testing::ThrowsMessage<engine::DataError>(HasSubstr("Two tasks")));
  EXPECT_THAT([&] { GuideDataManager{steps}; }, testing::ThrowsMessage<engine::DataError>(HasSubstr("Two steps")));
}

TEST(GuideDataTest, ADamagedRecordHarmsNoOther) {
  // A second number that is negative or missing neither stops the load nor puts the record among
  // the unusable ones.
  for (const char* reference : {"1,0", "0,-1", "0", "0,9"}) {
    GuideXML guide = Parse(Example("current"));
    guide.Models[0].Assemblies[0].Nodes[0].AssembleStepRef = reference;
    EXPECT_TRUE(GuideDataManager(guide).UnusableRecords().empty()) << reference;
  }

  GuideXML damaged = Parse(Example("current"));
  GuideXML::AssemblyNode& node = damaged.Models[0].Assemblies[0].Nodes[0];
  node.Name = "Lid";
  // No step has this new id, so the node seems to refer to a deleted one. That gives the first
  // message below.
  node.AssembleStepId = Guid::New();
  // Duplicates are treated by kind: a repeated comment is kept under an id of its own, a repeated
  // viewpoint is dropped, and neither is reported.
  Repeat(damaged.Comments);
  Repeat(damaged.PlaybackPositions);
  Repeat(damaged.Models[0].Components[0].ComponentPositions);
  // Cloth comes twice, with one mark and with two, and both records end up in one tool with 1 + 2
  // = 3 instances. With the unknown Hammer that makes two tools.
  damaged.Tools = {{.Name = "Hammer", .ToolInstances = {{}}},
                   {.Name = "Cloth", .ToolInstances = {{}}},
                   {.Name = "Cloth", .ToolInstances = {{}, {}}}};
  const size_t comments = damaged.Comments.size(), viewpoints = damaged.PlaybackPositions.size();
  GuideDataManager guide(damaged);
  EXPECT_THAT(guide.UnusableRecords(), ElementsAre("The step after which 'Lid' is assembled has been deleted.",
                                                   "There is no tool 'Hammer'. Its marks are left out."));
  EXPECT_EQ(guide.Comments().size(), comments);
  EXPECT_NE(guide.Comments().front()->CommentId(), guide.Comments().back()->CommentId());
  EXPECT_EQ(guide.PlaybackPositions().size(), viewpoints - 1);
  EXPECT_EQ(guide.Tools().size(), 2u);  // the unknown one stays in the guide
  EXPECT_EQ(guide.GetToolDataFromType(ActivatorType::Cloth).Instances().size(), 3u);
}

TEST(GuideDataTest, ReadsVectorsLeniently) {
  // Brackets are skipped, and a part that is blank, no number or not finite becomes 0 while the
  // others keep their value. With two parts, or with blanks after the commas, the whole vector is
  // 0, even the readable 1.
  const std::pair<const char*, Vec3> cases[] = {{"((1,2,3))", {1, 2, 3}}, {"1,,3", {1, 0, 3}},
                                                {"1,x,3e1", {1, 0, 30}},  {"1, 2, 3", {0, 0, 0}},
                                                {"1,2", {0, 0, 0}},       {"NaN,INF,2", {0, 0, 2}}};
  for (const auto& [text, vector] : cases) EXPECT_EQ(GuidesHelpers::GetV3(text), vector) << text;
}

TEST(GuideDataTest, KnowsTheOrderOfStepsAcrossTasks) {
  // s[0] to s[2] belong to the first task, s[3] and s[4] to the second, s[5] to the third. Going
  // from s[2] to s[3] therefore crosses a border between tasks.
  const GuideDataManager guide(WithSteps({3, 2, 1}));
  const std::vector<Guid>& s = guide.Steps();
  EXPECT_EQ(guide.GetNextStep(s[2]), s[3]);
  EXPECT_EQ(guide.GetPreviousStep(s[3]), s[2]);
  EXPECT_TRUE(guide.GetNextStep(s[5]).IsEmpty());
  EXPECT_TRUE(guide.GetPreviousStep(s[0]).IsEmpty());
  EXPECT_THAT(guide.GetPreviousSteps(s[4]), ElementsAre(s[0], s[1], s[2], s[3]));
  // Not simply the reverse order: tasks run from last to first, a later task lists its steps
  // forwards, and the step's own task runs backwards. From s[0] that is s[5], then s[3], s[4],
  // then s[2], s[1].
  EXPECT_THAT(guide.GetFutureSteps(s[0]), ElementsAre(s[5], s[3], s[4], s[2], s[1]));
  EXPECT_TRUE(guide.StepIsAfter(s[3], s[2]));
  EXPECT_FALSE(guide.StepIsAfter(s[2], s[2]));
  EXPECT_EQ(guide.TaskAndStepText(s[4]), "Task 2, Step 2");
  EXPECT_THROW(guide.GetTaskId(Guid()), std::out_of_range);
}

TEST(GuideDataTest, ASaveDoesNotFollowLaterEdits) {
  const GuideDataManager guide(Parse(Example("current")));
  Data::Component& component = *guide.Models()[0]->Components()[0];
  // The saver takes its copy of the guide when it is built, so the edit that follows reaches the
  // guide but not this copy.
  GuideDataSaver saver(guide, "");
  // GetStepData adds an entry for a step that has none: the saver above still holds 2, a new save
  // finds 3.
  component.GetStepData(guide.Steps()[1]).UpdatePosition({9, 9, 9}, {});
  EXPECT_FALSE(component.ReadStepData(Guid::New()).Visible());

  const auto& entries = saver.GuideXML().Models[0].Components[0].ComponentPositions;
  ASSERT_EQ(entries.size(), 2u);
  EXPECT_EQ(entries[0].StartPos.Value.z, 1);
  EXPECT_EQ(Saved(guide).Models[0].Components[0].ComponentPositions.size(), 3u);
}

TEST(GuideDataTest, FollowsEditsOfSelectionRequirements) {
  const GuideDataManager guide(Parse(Example("current")));
  Data::Component& component = *guide.Models()[0]->Components()[0];
  EXPECT_THAT(component.StepsRequiringSelection(), ElementsAre(guide.Steps()[0]));
  component.GetStepData(guide.Steps()[0]).SetSelectionRequirement(false);
  component.GetStepData(guide.Steps()[1]).SetSelectionRequirement(true);
  EXPECT_THAT(component.StepsRequiringSelection(), ElementsAre(guide.Steps()[1]));
}

TEST(GuideDataTest, ANewCommentTakesThePlaceOfTheLastDeleted) {
  GuideDataManager guide(WithSteps({1}));
  const auto add = [&](const char* text) {
    return guide.AddComment(guide.Steps()[0], GuideCommentType::Text, text, {}).CommentId();
  };
  const Guid a = add("a"), b = add("b"), c = add("c");
  guide.DeleteComment(a);
  guide.DeleteComment(b);
  // Deleting b again must not free its place a second time. The place freed last is filled first,
  // so d takes that of b and e that of a, which gives e, d, c.
  guide.DeleteComment(b);
  const Guid d = add("d"), e = add("e");
  std::vector<Guid> order;
  for (const Data::Comment* comment : guide.Comments()) order.push_back(comment->CommentId());
  EXPECT_THAT(order, ElementsAre(e, d, c));
  EXPECT_EQ(guide.GetCommentAuthor(d), "Unknown");
}

TEST(GuideReportTest, GradesARun) {
  constexpr const char* kPassed = "You successfully completed this guide.\n";
  constexpr const char* kNoVerdict = "attempt it again.\n";
  constexpr const char* kSameLevel = "Try again at this level.\n";
  constexpr const char* kLevel1 = "Try again at training level 1.\n";
  // One of ten steps has the failures given. At a pass rate of 80 one minor failure passes, two do
  // not, and one critical failure is enough to fail. With 4 minor ones the advice is the same
  // level, with 6 a lower one, with 7 level 1; at a rate of 90 level 1 already comes at 6. On
  // level 1 itself there is nothing lower to suggest.
  const struct {
    int passRate, minor, critical;
    const char* lastLine;
    GuideDifficulty level = GuideDifficulty::Level2;
  } cases[] = {{100, 0, 0, kPassed},
               {80, 1, 0, kPassed},
               {80, 2, 0, kNoVerdict},
               {80, 0, 1, kNoVerdict},
               {80, 4, 0, kSameLevel},
               {80, 6, 0, "Try again at a lower training level.\n"},
               {90, 6, 0, kLevel1},
               {80, 7, 0, kLevel1},
               {80, 7, 0, kSameLevel, GuideDifficulty::Level1}};
  GuideDataManager guide(WithSteps({10}));
  for (const auto& grade : cases) {
    guide.SetPassRate(grade.passRate);
    // The count is 0 or 1, so a run without failures gets an empty list and any other a single
    // entry for the third step.
    GuideRun run{.Failures{size_t(grade.minor + grade.critical > 0), StepAnalytics(guide.Steps()[2])},
                 .Level = grade.level};
    for (StepAnalytics& failure : run.Failures)
      failure.MinorFailCount = grade.minor, failure.CriticalFailCount = grade.critical;
    const GuideReport report(run, guide);
    EXPECT_THAT(report.Summary(), EndsWith(grade.lastLine));
    // This compares pointers, not texts. It works because the rows that pass use kPassed itself;
    // an equal literal in a row could have another address.
    EXPECT_EQ(report.Failed(), grade.lastLine != kPassed) << report.Summary();
    EXPECT_THAT(report.Report(), StartsWith(run.IsFaultless() ? "You passed every step" : "You failed Task 1, Step 3:"));
  }
}

TEST(GuideReportTest, WhatWasLeftOutCountsAsFailed) {
  GuideXML steps = WithSteps({10});
  steps.Tasks[0].Steps[1].IsCritical = true;
  GuideDataManager guide(steps);
  guide.SetPassRate(80);
  const std::vector<Guid>& s = guide.Steps();
  // At a pass rate of 80 one of ten steps may be left out and two may not, the same limit as for
  // minor failures.
  EXPECT_FALSE(GuideReport({.StepsNotDone = {s[0]}}, guide).Failed());
  EXPECT_TRUE(GuideReport({.StepsNotDone = {s[0], s[2]}}, guide).Failed());
  // s[1] is the step marked as critical, so leaving out this one alone fails the run.
  const GuideReport critical({.StepsNotDone = {s[1]}}, guide);
  EXPECT_TRUE(critical.Failed());
  EXPECT_EQ(critical.TotalCriticalFailures(), 1);
  EXPECT_THAT(critical.Summary(), HasSubstr("1 step was not done."));
  EXPECT_THAT(critical.Report(), StartsWith("You have not done Task 1, Step 2:"));
}

}  // namespace
}  // namespace brindlow
