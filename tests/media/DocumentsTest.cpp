/*
 * Drives the whole program with the document selector in it and checks what it lists, fetches,
 * opens and announces. Listings and documents pass through a cache folder that the tests also
 * write to directly: with the platform stopped, a listing written there is what the next refresh
 * reads. Requests are served over several frames, so a check has to follow a "wait until idle",
 * except where a test looks at the state in between.
 */
#include "engine/ui/Button.h"
#include "engine/ui/Dropdown.h"
#include "media/documents/PDFPageRenderer.h"
#include "media/documents/PDFSelector.h"
#include "media/documents/PDFSelectorBehaviour.h"
#include "MediaTest.h"
#include "shell/Managers.h"
#include "shell/SessionState.h"
#include "web/cache/FileCacheManager.h"

using namespace brindlow;
using namespace engine;
namespace fs = std::filesystem;

namespace {

class DocumentsTest : public MediaTest {
 protected:
  void SetUp() override {
    MediaTest::SetUp();
    selector = &Make<PDFSelector>("Documents");
    Refresh();
  }
  void Refresh() {
    selector->Refresh();
    program.Play("wait until idle");
  }
  void Load() {
    selector->LoadDocument();
    program.Play("wait until idle");
  }
  // Keeps the order of the selector's list, so a test can compare with or without regard to order.
  std::vector<std::string> Names() const {
    std::vector<std::string> names;
    for (const auto& document : selector->DocumentFiles()) names.push_back(document.Name);
    return names;
  }
  // The panel is inactive until somebody opens it, so the search must include inactive objects.
  static SceneObject& Panel() { return World::Get().Find<PDFSelectorBehaviour>(Reach::InactiveToo)->Owner(); }
  static size_t OpenViewers() { return World::Get().FindAll<PDFPageRenderer>().size(); }
  static fs::path Cached(const std::string& name) { return Managers::Get<FileCacheManager>()->CachePath() / name; }
  // Cached documents go by their id, not by their name, so two documents of one name can't
  // overwrite each other.
  static fs::path Cached(const PDFSelector::Document& document) { return Cached(document.Id.ToText() + ".pdf"); }

  PDFSelector* selector = nullptr;
};

TEST_F(DocumentsTest, OnlyPdfDocumentsAreListedAndADamagedListingChangesNothing) {
  EXPECT_THAT(Names(), testing::UnorderedElementsAre("Safety rules.pdf", "Gear drive GU 250.pdf"));
  program.Play("wait until idle");
  // With no platform to answer, the refresh takes the listing from the cache, where the test can
  // put whatever it likes.
  program.Platform().Stop();
  driver.GetLog().ExpectError("Network issue");
  std::string listing;
  // The first two entries each miss one condition: a.PDF has the right type but an ending in
  // capitals, b.pdf has the right ending but another type. That leaves c.pdf.
  for (const auto& [name, type] : {std::pair{"a.PDF", "Document"}, {"b.pdf", "GuideMedia"}, {"c.pdf", "Document"}})
    listing += fmt::format("<NonProcFile><Name>{}</Name><Type>{}</Type></NonProcFile>", name, type);
  WriteFile(Cached("documentFiles.dat"), "<ArrayOfNonProcFile>" + listing + "</ArrayOfNonProcFile>");
  Refresh();
  EXPECT_THAT(Names(), testing::ElementsAre("c.pdf"));

  // A listing that breaks off can't be parsed. The names of the previous refresh must remain,
  // unlike below, where a missing listing empties the list.
  WriteFile(Cached("documentFiles.dat"), "<ArrayOf");
  Refresh();
  program.Play("expect log \"Failed to locate documentFiles.dat\"");
  EXPECT_THAT(Names(), testing::ElementsAre("c.pdf"));

  fs::remove(Cached("documentFiles.dat"));
  Refresh();
  EXPECT_THAT(Names(), testing::IsEmpty());
}

TEST_F(DocumentsTest, WhoeverOpensThemOfflineIsToldThatTheListIsAKeptOne) {
  std::vector<std::string> told;
  FileCacheManager::KeptCopyUsed.Add(selector, [&](const StaleCopy& copy) { told.push_back(copy.Name); });
  program.Platform().Stop();
  driver.GetLog().ExpectError("Network issue");
  Refresh();
  EXPECT_THAT(told, testing::IsEmpty());  // nobody sees them
  // The earlier refresh already used the kept copy but stayed silent. Opening the panel must bring
  // the notice, and just once.
  Panel().Get<PDFSelectorBehaviour>()->ShowPanel();
  program.Play("wait until idle");
  EXPECT_THAT(told, testing::ElementsAre("The list of documents"));
}

TEST_F(DocumentsTest, OnlyWholeFilesAreOpenedAndTheCacheIsUsed) {
  const PDFSelector::Document first = selector->DocumentFiles().at(0);
  // The transfer breaks off partway. The user must get an error, no viewer may open and no partial
  // file may remain, or it could be taken for a cached document later.
  program.Platform().SetSwitch("cut-after", "300");
  driver.GetLog().ExpectError("transfer closed");
  Load();
  program.Play("expect \"Document Download Error\"");
  EXPECT_EQ(OpenViewers(), 0u);
  EXPECT_FALSE(fs::exists(Cached(first)));

  program.Platform().SetSwitch("cut-after", "0");
  // These 16 characters differ from the listed size, so the copy counts as outdated and is fetched
  // again.
  WriteFile(Cached(first), "an older version");
  // No frames run after this call, so the request is still open when the button is checked.
  selector->LoadDocument();
  const auto buttons = Panel().GetAllBelow<Button>(Reach::InactiveToo);
  // The search gives an iterator to a pointer, hence the two stars.
  const Button& load =
      **std::ranges::find(buttons, "Load", [](const Button* button) { return button->Owner().Name(); });
  EXPECT_FALSE(load.InteractableItself());
  Load();  // while the first press is being served
  EXPECT_TRUE(load.InteractableItself());
  EXPECT_EQ(OpenViewers(), 1u);
  EXPECT_EQ(fs::file_size(Cached(first)), static_cast<size_t>(first.FileSize));

  // Size is all that is compared: the viewer opens on this content, counts as the second one and
  // then reports that it can't show it.
  WriteFile(Cached(first), std::string(first.FileSize, 'x'));  // of the listed size, so it is not fetched
  Load();
  EXPECT_EQ(OpenViewers(), 2u);
  program.Play("expect \"This document can't be shown*\"");
}

TEST_F(DocumentsTest, DocumentsOfOneNameAreKeptApart) {
  const auto documents = selector->DocumentFiles();
  // The requests start with no frame between them and share one name, so both what is under way
  // and what is stored must be told apart by id.
  for (const PDFSelector::Document& document : documents)
    selector->LoadDocument(document.Id.ToText(), document.FileSize, "Manual.pdf");
  program.Play("wait until idle");
  for (const PDFSelector::Document& document : documents)
    EXPECT_EQ(fs::file_size(Cached(document)), static_cast<size_t>(document.FileSize)) << document.Name;

  program.Platform().Stop();
  driver.GetLog().ExpectError("Network issue");
  std::string listing;
  // A folder is put before a name that occurs twice, as with a.pdf. The single b.pdf is shown
  // without one, although its folder is given too.
  for (const auto& [name, folder] : {std::pair{"a.pdf", "Line 1"}, {"a.pdf", "Line 2"}, {"b.pdf", "Line 2"}})
    listing +=
        fmt::format("<NonProcFile><Name>{}</Name><Folder>{}</Folder><Type>Document</Type></NonProcFile>", name, folder);
  WriteFile(Cached("documentFiles.dat"), "<ArrayOfNonProcFile>" + listing + "</ArrayOfNonProcFile>");
  Refresh();
  EXPECT_THAT(Panel().GetBelow<Dropdown>(Reach::InactiveToo)->Options(),
              testing::ElementsAre("Line 1 / a.pdf", "Line 2 / a.pdf", "b.pdf"));
}

TEST_F(DocumentsTest, OnlyThePresenterAnnouncesAndNamesFromOthersStayInTheCache) {
  int announced = 0;
  PDFSelector::PresenterOpenedDocument.Add(selector, [&](const auto&) { ++announced; });
  SessionState::Instance().Enter("Review");
  Load();
  EXPECT_EQ(announced, 0);
  SessionState::Instance().SetPresenter(true);
  Load();
  EXPECT_EQ(announced, 1);

  const std::string id = selector->DocumentFiles().at(0).Id.ToText();
  // Two viewers are open from the loads above, so exactly one of these three requests may open
  // another. None of them is announced, although the user is still the presenter.
  selector->LoadDocument(id, 1, "../..\\other.pdf");
  selector->LoadDocument(id, 1, "modelsCheck.dat");
  selector->LoadDocument("no id", 1, "third.pdf");
  program.Play("wait until idle");
  EXPECT_TRUE(fs::exists(Cached(id + ".pdf")));
  EXPECT_EQ(OpenViewers(), 3u);
  EXPECT_EQ(announced, 1);
}

}  // namespace
