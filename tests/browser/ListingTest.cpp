/*
 * Builds small trees of folders, models and layouts, hands them to a ListingManager and compares
 * what it would show with lists of names. The helpers at the top make the records and turn a
 * listing back into strings, and the fixture holds the shared sample data that the listing tests
 * start from. The last tests need no fixture: they check the ownership of output records, the
 * correction of old folder names, paging, and the date text in local time.
 */
#include <gmock/gmock.h>

#include "browser/KeptCopy.h"
#include "browser/listing/ListingManager.h"
#include "ui/lists/Pager.h"

namespace brindlow {
namespace {

using testing::ElementsAre;
using Names = std::vector<std::string>;
using Options = SelectableListingFilterOptions;

// Equal numbers give equal ids, so a test can link a model to its folder, or a folder to its
// parent, by repeating a number. The number 0 serves as the parent of top-level folders.
engine::Guid IdOf(uint8_t number) {
  return {{number}};
}

std::shared_ptr<ProjectFolder> Folder(uint8_t id, std::string name, uint8_t parent = 0) {
  auto folder = std::make_shared<ProjectFolder>();
  folder->Id = IdOf(id);
  folder->Name = std::move(name);
  folder->ParentId = IdOf(parent);
  return folder;
}

// The file size equals the id, so sorting by size is sorting by id. Layouts get fresh random ids,
// so two models made with the same layout names still hold different Experience records, and only
// names can be compared between them.
std::shared_ptr<CADFile> Model(uint8_t id, std::string name, uint8_t folder, const Names& layouts = {}) {
  auto model = std::make_shared<CADFile>();
  model->Id = IdOf(id);
  model->Name = std::move(name);
  model->FolderId = IdOf(folder);
  model->Folder = "Unlisted";
  model->FileSize = id;
  for (const std::string& layout : layouts)
    model->Experiences.push_back(std::make_shared<Experience>(engine::Guid::New(), layout, "FactoryLayout",
                                                              engine::DateTime(), layout + ".exp"));
  return model;
}

// Renders a folder as "name/count". The count covers what lies directly inside and would be shown:
// Plant gives "Plant/2" for Straße and Cell, while its subfolder Empty adds nothing and Arm, two
// levels further down, isn't counted.
Names NamesIn(SelectableListingManager& manager) {
  Names names;
  for (ModelListingSelectable* item : manager.GetCurrentListing(false)) {
    if (const auto* folder = dynamic_cast<ProjectFolder*>(item))
      names.push_back(fmt::format("{}/{}", folder->Name, folder->SelectableCount()));
    if (const auto* model = dynamic_cast<CADFile*>(item)) names.push_back(model->Name);
    if (const auto* experience = dynamic_cast<Experience*>(item)) names.push_back(experience->Name);
  }
  return names;
}

// Searches just the listing on show, so a nested folder can be opened only after its parent. It
// returns right after opening, before the loop could go on over a listing that has changed.
void Open(SelectableListingManager& manager, const std::string& name) {
  for (ModelListingSelectable* item : manager.GetCurrentListing(false))
    if (const auto folder = std::dynamic_pointer_cast<ProjectFolder>(item->shared_from_this());
        folder && folder->Name == name)
      return manager.OpenProjectFolder(folder);
  ADD_FAILURE() << "no folder " << name;
}

class ListingTest : public testing::Test {
 protected:
  // The tree is Common > Bolts, and Plant > Empty and Cell > Robots. Common is the folder that the
  // common-files options act on, together with what lies below it.
  ListingTest() {
    listings_.SetProjects({Folder(1, "Common"), Folder(2, "Bolts", 1), Folder(3, "Plant"), Folder(4, "Empty", 3),
                           Folder(5, "Cell", 3), Folder(6, "Robots", 5)});
    listings_.SetModelFiles(models_);
  }
  // Gives the same options to the mode change and to the filter, then returns the manager that is
  // current for that mode. Tests may keep the reference and go on working with it while the data
  // is refreshed.
  SelectableListingManager& Show(EDataViewMode mode, const Options& options) {
    listings_.ChangeDisplayMode(BrowserMenuType::Main, mode, options);
    listings_.FilterOptionsChanged(options);
    return listings_.Current();
  }

  // The list is shared with listings_, so a test can change a record here and see it in the
  // listing. Model 14 names folder 99, which no project has, and therefore turns up under
  // "Unlisted", the folder name that Model() writes into its records.
  const std::shared_ptr<ModelListing> models_ = std::make_shared<ModelListing>(
      CADFiles{Model(10, "washer", 1), Model(11, "Nut &amp; bolt", 2), Model(12, "Straße", 3, {"Line 1", "Line 2"}),
               Model(13, "Arm", 6), Model(14, "Éclair", 99)});
  ListingManager listings_;
};

TEST_F(ListingTest, ShowsWhatTheOptionsAskFor) {
  const auto search = [](std::string text, bool isEnabled = true) {
    return Options{.ShowCommonFiles = true, .FilterString = std::move(text), .FilterStringEnabled = isEnabled};
  };
  // Without the common-files option, washer and Nut & bolt disappear, which leaves sizes 14, 13
  // and 12 in descending order: Éclair, Arm, Straße. Searching ignores case and treats ß as ss,
  // and it works on the decoded name, so "t & b" matches but "amp" doesn't. A search in the folder
  // view gives a flat list of models without folders.
  const std::pair<Options, Names> cases[] = {
      {{.ShowCommonFiles = true}, {"Arm", "Éclair", "Nut &amp; bolt", "Straße", "washer"}},
      {{.SortType = SortType::SizeDes}, {"Éclair", "Arm", "Straße"}},
      {{.SortType = SortType::NameDes, .ShowOnlyCommonFiles = true}, {"washer", "Nut &amp; bolt"}},
      {{.ProjectsListing = true, .ShowCommonFiles = true}, {"Common/2", "Plant/2", "Unlisted/1"}},
      {{.SortType = SortType::SizeAsc, .ProjectsListing = true}, {"Unlisted/1", "Plant/2"}},
      {{.ProjectsListing = true, .ShowOnlyCommonFiles = true}, {"Common/2"}},
      {search("STRASS"), {"Straße"}},
      {{.ProjectsListing = true, .ShowCommonFiles = true, .FilterString = "a", .FilterStringEnabled = true},
       {"Arm", "Éclair", "Straße", "washer"}},
      {search("t & b"), {"Nut &amp; bolt"}},
      {search("amp"), {}},
      {search("amp", false), {"Arm", "Éclair", "Nut &amp; bolt", "Straße", "washer"}},
      {{.CachedOnly = true, .ShowCommonFiles = true}, {}},
  };
  // One fixture runs through all the cases, so a filter left over from one case would show up as a
  // failure in the next.
  for (const auto& [options, names] : cases) EXPECT_EQ(NamesIn(Show(EDataViewMode::CADFiles, options)), names);
}

TEST_F(ListingTest, KeepsTheOpenFolderAcrossARefreshWhileItHasItems) {
  SelectableListingManager& models = Show(EDataViewMode::CADFiles, {.ProjectsListing = true});
  Open(models, "Plant");
  EXPECT_THAT(NamesIn(models), ElementsAre("Cell/1", "Straße"));
  Open(models, "Cell");
  // Straße is gone and Fence has come into Cell. Cell stays open because it still has items, and
  // after paging back Plant shows only "Cell/2", for Robots and Fence.
  listings_.SetModelFiles(std::make_shared<ModelListing>(CADFiles{Model(13, "Arm", 6), Model(15, "Fence", 5)}));
  EXPECT_THAT(NamesIn(models), ElementsAre("Robots/1", "Fence"));
  models.PageBack();
  EXPECT_THAT(NamesIn(models), ElementsAre("Cell/2"));
  models.ChangeFilterState({.ProjectsListing = true, .FilterString = "e", .FilterStringEnabled = true});
  EXPECT_THAT(NamesIn(models), ElementsAre("Fence")) << "a search reaches the folders below, and no others";
  models.ChangeFilterState({.ProjectsListing = true});
  // The only model left belongs to no known folder, so Plant has become empty. The listing falls
  // back to the top level, where there is nothing to page back to.
  listings_.SetModelFiles(std::make_shared<ModelListing>(CADFiles{Model(14, "Éclair", 99)}));
  EXPECT_THAT(NamesIn(models), ElementsAre("Unlisted/1"));
  EXPECT_FALSE(models.PageBackAvailable());
}

TEST_F(ListingTest, LeavesACommonFolderWhenCommonFilesAreHidden) {
  // Common is open when the second Show hides common files. The open folder is then no longer part
  // of the listing, so the top level has to appear in its place.
  Open(Show(EDataViewMode::CADFiles, {.ProjectsListing = true, .ShowCommonFiles = true}), "Common");
  EXPECT_THAT(NamesIn(Show(EDataViewMode::CADFiles, {.ProjectsListing = true})), ElementsAre("Plant/2", "Unlisted/1"));
}

TEST_F(ListingTest, ReachesItemsInFoldersWithBrokenParents) {
  // A and B are each other's parent, 77 doesn't exist, id 3 occurs twice and folder 6 is its own
  // parent. The loop is cut at B, which shows A and Nut & bolt as "B/2". Of the two folders with
  // id 3 the first one counts.
  listings_.SetProjects(
      {Folder(1, "A", 2), Folder(2, "B", 1), Folder(3, "Orphan", 77), Folder(3, "Twin"), Folder(6, "Own parent", 6)});
  EXPECT_THAT(NamesIn(Show(EDataViewMode::CADFiles, {.ProjectsListing = true})),
              ElementsAre("B/2", "Orphan/1", "Own parent/1", "Unlisted/1"));
}

TEST_F(ListingTest, PutsANewerRecordInPlaceOfTheOldOne) {
  models_->GetModelByID(IdOf(12))->Image = {1, 2, 3};
  const auto newer = Model(12, "Boulevard", 3, {"Line 1", "Line 3"});
  ASSERT_TRUE(models_->Replace(newer));
  EXPECT_FALSE(models_->Replace(Model(50, "Unknown", 3)));
  EXPECT_EQ(newer->Image, engine::Bytes({1, 2, 3}));
  EXPECT_EQ(models_->GetModelByID(IdOf(12)), newer);
  EXPECT_THAT(NamesIn(Show(EDataViewMode::CADFiles, {})), ElementsAre("Arm", "Boulevard", "Éclair"));
  EXPECT_THAT(NamesIn(Show(EDataViewMode::Experiences, {})), ElementsAre("Line 1", "Line 3"));
}

TEST(OutputRecordTest, OutlivesItsHolderWithoutKeepingItsModelAlive) {
  auto model = Model(1, "Pump", 1);
  const auto output = model->Outputs.emplace_back(std::make_shared<Output>());
  output->Id = IdOf(2);
  output->SetAssociatedCADFile(output->MakeCADFile(model));
  ASSERT_TRUE(output->AssociatedCADFile());
  EXPECT_EQ(output->AssociatedCADFile()->Id, IdOf(2));
  EXPECT_EQ(output->AssociatedCADFile()->BaseModelCADFile, model);
  // The exchanged pointer is a temporary that dies at the end of this statement, and with it the
  // last strong reference. The local output is still alive here, so the model would survive if its
  // output's CADFile owned it.
  const std::weak_ptr<CADFile> gone = std::exchange(model, nullptr);
  EXPECT_TRUE(gone.expired());
}

// A single folder with a type is enough to leave the whole list alone. Otherwise one leading
// prefix is cut and no more, so "(Project) (User) 4" becomes "(User) 4".
TEST(LegacyFolderNamesTest, AreCorrectedOnlyWhenFoldersHaveNoType) {
  const ProjectFolders folders{Folder(1, "(User) Designs"), Folder(2, "(Project) (User) 4")};
  folders[0]->Type = "User";
  CorrectLegacyFolderNames(folders);
  EXPECT_EQ(folders[0]->Name, "(User) Designs");
  folders[0]->Type = "";
  CorrectLegacyFolderNames(folders);
  EXPECT_EQ(folders[0]->Name, "Designs");
  EXPECT_EQ(folders[1]->Name, "(User) 4");
}

TEST(PagerTest, ShowsTheLastPageOfAListThatHasShrunk) {
  // Thirty items at 12 a page make 3 pages, and the surplus calls of Next stop at the last. Page 3
  // starts at index 24, beyond a list of 13, so it is empty until SetCount moves the pager back to
  // page 2, which holds the one item left.
  Pager pager(12);
  pager.SetCount(30);
  for (int i = 0; i < 5; ++i) pager.Next();
  EXPECT_EQ(pager.Text(), "3 of 3");
  const std::vector<int> shorter(13);
  EXPECT_TRUE(pager.PageOf(shorter).empty());
  pager.SetCount(13);
  EXPECT_EQ(pager.Text(), "2 of 2");
  EXPECT_EQ(pager.PageOf(shorter).size(), 1u);
}

TEST(DateWithKeptCopy, IsInLocalTime) {
  const char* zone = std::getenv("TZ");
  // Copied, because the text that getenv returned may not outlive the setenv below.
  const std::string before = zone ? zone : "";
  // POSIX counts zones westwards, so EET-2 is two hours ahead of UTC and 23:15 on the 22nd becomes
  // 01:15 on the 23rd.
  setenv("TZ", "EET-2", 1);
  tzset();
  EXPECT_THAT(DateWithKeptCopy(*Model(1, "Pump", 0), *engine::DateTime::Parse("2024-05-22T23:15:00Z")),
              testing::StartsWith("May 23rd 2024"));
  // A variable that wasn't set is removed again, since an empty TZ is not the same as none.
  zone ? setenv("TZ", before.c_str(), 1) : unsetenv("TZ");
  tzset();
}

}  // namespace
}  // namespace brindlow
