/*
 * Drives the model browser through the whole program and checks which file and experience it hands
 * over. A test first enters the main or the layout browser, which puts the fixture's own handler
 * in place of the existing ones. Scripts then click through the tiles, and the handler notes each
 * choice as text, which Choose returns and clears. Some tests call the browser directly where a
 * click can't do it, such as turning the page while the trigger is held. One fixture repeats the
 * conditions with paged listing.
 */
#include "../support/WholeProgramTest.h"
#include "browser/IsInCache.h"
#include "browser/SelectModelViewModel.h"
#include "engine/core/World.h"
#include "engine/scene/Template.h"
#include "layoutmodel/library/LibraryManager.h"
#include "shell/ApplicationManager.h"
#include "shell/Managers.h"
#include "shell/SessionState.h"
#include "web/cache/FileCacheManager.h"
#include "web/ShowProgressOf.h"

namespace brindlow {
namespace {

// The whole program with the test in the viewer's place: it hears what is chosen, and nothing is loaded.
class BrowserTest : public WholeProgramTest {
 protected:
  // Goes past the start menu and waits for the first tiles. Nothing can be heard before this, as
  // Listen needs the browser that the menu brings up.
  void Enter() {
    program.Play("click \"Work on your own\"\nwait for \"Tiles/Machines\" 30\nwait 2");
    Listen(dynamic_cast<SelectModelViewModel*>(ApplicationManager::Instance().ModelSelectionMenu().Get()));
  }

  // As the layout editor does: beside a library manager, in the main browser's place.
  void EnterLayoutBrowser() {
    // The main browser is entered first, because the new one is put under its parent. The library
    // manager is created before the layout browser, which is therefore made with one present.
    Enter();
    browser_->Owner().SetActive(false);
    engine::World::Get().Create("Libraries")->Add<LibraryManager>();
    Listen(engine::Template::Get("LayoutBrowser")->Make(browser_->Owner().Parent())->Get<SelectModelViewModel>());
  }

  // Clearing the event takes away the program's own handlers, so a choice loads nothing. From here
  // on, browser_ is the one the tests work with.
  void Listen(SelectModelViewModel* browser) {
    browser_ = browser;
    browser->ModelSelected.Clear();
    browser->ModelSelected.Add(nullptr, [this](auto file, auto experience, bool, auto) {
      file_ = file;
      chosen_ += file->Name + (experience ? " + " + experience->Type : "");
    });
  }

  // Gives what was chosen while the lines ran, or an empty text if nothing was. Texts are
  // appended, so a choice reported twice would come back doubled and fail the comparison. Emptying
  // chosen_ keeps one call's choice out of the next.
  std::string Choose(const std::string& lines) {
    program.Play(lines + "\nwait until idle");
    return std::exchange(chosen_, "");
  }

  SelectModelViewModel* browser_ = nullptr;
  // The record last handed over. Choose doesn't clear it, so tests can look at it afterwards.
  std::shared_ptr<CADFile> file_;
  std::string chosen_;
};

class PagedBrowserTest : public BrowserTest {
 protected:
  // Set in the constructor, so the preference is there before a test enters the browser.
  PagedBrowserTest() { program.Platform().SetPreference("UsePagedModelListing", "true"); }
};

// Goes through a plain model, an experience, a version for older viewers, a guide and a panorama,
// then shows the browser again within a session.
TEST_F(BrowserTest, HandsOverEachKindOfChoice) {
  Enter();
  // Picking a tile only opens the model's overlay; the choice is made there.
  EXPECT_EQ(Choose("include choose-model \"Gear drive GU 250\""), "");
  EXPECT_EQ(Choose("click \"ModelOverlay > Opening the gear unit\""), "Gear drive GU 250 + Snapshots");
  EXPECT_EQ(Choose("click \"Tiles/Gear drive GU 250\"\nclick \"ModelOverlay > *older viewers\""),
            "Gear drive GU 250, for older viewers");
  // The version for older viewers is a record of its own, which leads back to its base model and
  // carries the same date.
  ASSERT_TRUE(file_->BaseModelCADFile);
  EXPECT_EQ(file_->ModifiedDate, file_->BaseModelCADFile->ModifiedDate);
  program.Play("click \"Clear search\"");
  const auto inView = [](std::string view, std::string tile) {
    return fmt::format("click Lead/View\nclick Views/{}\nwait until idle\nclick \"{}\"", view, tile);
  };
  EXPECT_EQ(Choose(inView("Guides", "Tiles > Daily check*")), "Daily check of the second line + Guide");
  EXPECT_EQ(Choose(inView("Panoramic", "Tiles/Production hall")), "Production hall.exp + PanoramicImages");

  // The browser was left in the panoramic view. Shown again in a session, it must fall back to the
  // models, and neither guides nor panoramas may be on offer.
  SessionState::Instance().Enter("Review");
  browser_->Owner().SetActive(false);
  browser_->Show();
  EXPECT_EQ(browser_->CurrentDataViewMode(), EDataViewMode::CADFiles);
  program.Play("click Lead/View\nexpect no Views/Guides\nexpect no Views/Panoramic");
  EXPECT_EQ(Choose("click Views/Experiences\nclick \"Experience tiles/Safety review\""),
            "Production hall + DesignReview");
}

// Progress belongs to the record and not to the tile, since tiles show other records once the page
// turns.
TEST_F(BrowserTest, ADownloadStaysWithItsRecordWhenThePageTurns) {
  Enter();
  program.Play("switch off \"By project\"\nwait until idle");
  const auto first = std::dynamic_pointer_cast<CADFile>(browser_->PageItems().front());
  // The progress is set by hand, so it stays at one half without a real download.
  first->SetDownloadToCacheProgress(0.5f);
  browser_->UpdateModelButtons();
  // The bar must go with its record to the next page and come back on exactly one tile.
  program.Play(R"(expect "Tiles/Bearing bracket/Cache/Progress"
                  click "Next page"
                  expect no "Cache/Progress"
                  click "Previous page"
                  expect count "Cache/Progress" 1)");
  first->OverrideDownloadToCacheProgress(false);
  program.Play("expect no \"Cache/Progress\"");
}

TEST_F(BrowserTest, AnOlderCopyIsToldAndTheNewerOneOffered) {
  const auto cache = Managers::Get<FileCacheManager>();
  const engine::Guid bracket = *engine::Guid::Parse("b21d1002-0000-4000-8000-000000000002");
  const engine::DateTime older = *engine::DateTime::Parse("2025-12-24T08:00:00Z");
  // Puts a copy with an earlier date into the cache.
  const auto keepOlder = [=] { return cache->RequestCADModel(bracket, older, nullptr).has_value(); };
  // Waits for the copy before entering, so the browser finds it already there when it lists the
  // models.
  ASSERT_TRUE(engine::StartJob(keepOlder).Result());
  Enter();
  // With an older copy, the cache button fetches the newer version. Once that has come, the same
  // overlay offers to delete it and no longer mentions the older one.
  program.Play(R"(include choose-model "Bearing bracket"
                  expect text "ModelOverlay > Date" "Kept here: December 24th 2025*Newer: *2026*"
                  point at "ModelOverlay > Cache"
                  expect "ModelOverlay > Get the newer version"
                  picture older-copy
                  click "ModelOverlay > Cache"
                  wait for "ModelOverlay > Delete from this computer" 60
                  expect no "Kept here*")");
}

// A press counts only if it begins and ends on the same entry. The page turns while the trigger is
// held, so it is released over another record in the same place.
TEST_F(BrowserTest, APressThatBeganOnAnotherEntryNeitherOpensNorKeepsOne) {
  Enter();
  program.Play("switch off \"By project\"\nwait until idle");
  // The tile would open a model and its cache button would keep one, so both are tried.
  for (const char* pressed : {"Tiles/Bearing bracket", "Tiles/Bearing bracket/Cache"}) {
    program.Play(fmt::format("point at \"{}\"\nhold trigger", pressed));
    // Called directly, as the pointer has to stay where it is with the trigger held.
    browser_->PageNext();
    program.Play("release trigger\nwait until idle\nexpect no \"ModelOverlay > Visualisation\"");
    // A release that counted on the cache button would leave one of the new page's items in the
    // cache.
    for (const auto& item : browser_->PageItems()) EXPECT_FALSE(IsInCache(*item)) << pressed;
    // Back to the first page, where the next round finds the bearing bracket again.
    browser_->PageBack();
  }
}

// Enter can't be used here, because it waits for tiles that a failed listing doesn't bring.
TEST_F(BrowserTest, AFirstListingThatFailsCanBeTriedAgain) {
  program.Platform().SetSwitch("fail-every", "1");
  program.Play("click \"Work on your own\"\nwait for \"Model Selection\" 30\nwait 2");
  program.Platform().SetSwitch("fail-every", "0");
  program.Play(R"(click "Error > Close"
                  expect "Nothing to show here."
                  click "ModelBrowser > Refresh"
                  wait for "Tiles/Machines" 30)");
}

// If the full record can't be fetched, nothing may be chosen, and the progress must give way to an
// error. The same click works once requests succeed again.
TEST_F(PagedBrowserTest, AnExperienceOpensOnlyWithItsWholeModelRecord) {
  Enter();
  program.Play("switch off \"By project\"\nclick Lead/View\nclick Views/Experiences\nwait until idle");
  // Announced before the failure is brought about, as the error is logged during the click.
  driver.GetLog().ExpectError("GetCADFileAsync");
  program.Platform().SetSwitch("fail-every", "1");
  EXPECT_EQ(Choose("click \"Experience tiles/Safety review\""), "");
  program.Play("expect \"Error obtaining File\"\nexpect no \"Acquiring Linked Model...\"\nclick \"Error > Close\"");
  program.Platform().SetSwitch("fail-every", "0");
  EXPECT_EQ(Choose("click \"Experience tiles/Safety review\""), "Production hall + DesignReview");
  // More than one experience shows that the file handed over is the whole record, and not one made
  // up for the chosen experience alone.
  EXPECT_GT(file_->Experiences.size(), 1u);
}

// The second change follows without a frame in between, so it comes while the panoramas may still
// be on their way. The guides must be shown in the end.
TEST_F(PagedBrowserTest, APageUnderWayDoesNotStandInForThatOfAnotherView) {
  Enter();
  program.Play("switch off \"By project\"\nwait until idle");
  browser_->ChangeModelDisplayState(ModelsViewType::Panoramic);
  browser_->ChangeModelDisplayState(ModelsViewType::Guides);
  program.Play("expect \"Tiles > Daily check*\"");
}

// Used with both kinds of listing. That the conveyor is missing shows that opening the library has
// narrowed the list to its own components.
constexpr const char* kBrowseComponents = R"(click "Tiles/Workplaces"
                                             expect no "Tiles/Conveyor"
                                             click "Tiles/Desk")";

// The listing gets shorter while its third and last page is open. The browser must move to the new
// last page instead of showing an empty one.
TEST_F(PagedBrowserTest, AListingThatShrinksShowsItsLastPage) {
  Enter();
  program.Play(R"(switch off "By project"
                  click "Next page"
                  wait until idle
                  click "Next page"
                  expect text "Page number" "3 of 3")");
  // Signing out is what shortens the list here.
  WebClientManager::Instance()->SignOut();  // only common models are left
  // The next page is disabled because this is the last, and a previous one still exists to go back
  // to.
  program.Play(R"(wait until idle
                  expect disabled "Next page"
                  expect no "Page number > 3 of *"
                  expect no "Nothing to show here."
                  click "Previous page")");
}

// Libraries and other models are on separate tabs: a component is chosen directly, while a model
// from the other tab first shows its outputs.
TEST_F(BrowserTest, TheLayoutBrowserListsLibrariesAndScenery) {
  EnterLayoutBrowser();
  EXPECT_TRUE(LibraryManager::Instance->LibraryDataSet());
  program.Play("expect no \"LayoutBrowser > By date\"\nwait 1\npicture libraries");
  EXPECT_EQ(Choose(kBrowseComponents), "Desk");
  EXPECT_EQ(Choose(R"(click Tabs/Other
                      expect no "Tiles/Desk"
                      wait until idle
                      picture scenery
                      click "Tiles/Gear drive GU 250"
                      wait 1
                      picture outputs
                      click "OutputOverlay > *older viewers")"),
            "Gear drive GU 250, for older viewers");
  program.Play("switch on \"LayoutBrowser > By project\"\nclick Tiles/Buildings\nexpect \"Tiles/Production hall\"");
  // No test step has put anything into the cache, so showing only cached items leaves the list
  // empty.
  program.Play("click Tabs/Libraries\nexpect Tiles/Workplaces\nswitch on \"LayoutBrowser > Cached only\"");
  program.Play("expect \"Nothing to show here.\"");
}

TEST_F(PagedBrowserTest, TheLayoutBrowserFetchesItsLibraries) {
  EnterLayoutBrowser();
  EXPECT_EQ(Choose(kBrowseComponents), "Desk");
  // Without this, the test would also pass if the browser had fallen back to the listing that
  // isn't paged.
  EXPECT_TRUE(browser_->UsingPagedMode());
}

// The limit itself is still allowed without a question, and a single byte more brings it up. Only
// "Yes" hands the model over.
TEST_F(BrowserTest, TheLayoutBrowserAsksBeforeALargeModel) {
  EnterLayoutBrowser();
  const auto model = std::make_shared<CADFile>();
  model->Name = "Plant";
  model->FileSize = SelectModelViewModel::kLargeFileSize;
  // The record is made here and has no tile, so the selection is reported directly.
  browser_->TileSelected(model, nullptr);
  EXPECT_EQ(Choose("expect no \"Large Model Selected*\""), "Plant");
  ++model->FileSize;
  browser_->TileSelected(model, nullptr);
  EXPECT_EQ(Choose("click \"Question > Cancel\""), "");
  browser_->TileSelected(model, nullptr);
  EXPECT_EQ(Choose("click \"Question > Yes\""), "Plant");
}

// The work is taken by value, so the coroutine keeps its own copy while it is suspended. The
// outcome is written through a pointer and must outlive the routine.
engine::Routine Follow(WorkInProgress work, std::optional<bool>* outcome) {
  *outcome = co_await ShowProgressOf(work, ApplicationManager::Instance().ProgressIndicator(), "Fetching");
}

// The work reports full progress from the start, yet the dialog stays until isComplete is true or
// someone cancels. The outcome is false after cancelling and true after completion.
TEST_F(BrowserTest, ProgressShowsUntilTheWorkEndsOrIsCancelled) {
  Enter();
  bool isComplete = false, wasStopped = false;
  // The functions hold references to the two flags, so the test can end the work later by setting
  // isComplete.
  const WorkInProgress work{[&] { return isComplete; }, [] { return 1.0f; }, [&] { wasStopped = true; }};
  std::optional<bool> outcome;
  engine::StartRoutine(Follow(work, &outcome));
  program.Play("wait 1\nclick \"Dialogs/Progress > Cancel\"\nexpect no Dialogs/Progress");
  EXPECT_TRUE(wasStopped);
  EXPECT_EQ(outcome, false);
  engine::StartRoutine(Follow(work, &outcome));
  isComplete = true;
  program.Play("expect no Dialogs/Progress");
  EXPECT_EQ(outcome, true);
}

// The mode is set before the start menu is left. When the panorama can't be reached, the person is
// told and the mode must be off again.
TEST_F(BrowserTest, AKioskWithoutItsPanoramaSaysSoAndEnds) {
  ApplicationManager::Instance().SetIsInPanoramicKioskMode(true);
  program.Play("click \"Work on your own\"\nwait for \"Could not access Panorama\" 30");
  EXPECT_FALSE(ApplicationManager::Instance().IsInPanoramicKioskMode());
}

}  // namespace
}  // namespace brindlow
