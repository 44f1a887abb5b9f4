/*
 * Lists the documents a user can open and opens them in viewers. Refresh downloads the listing
 * into the cache, reads it on a job and fills the dropdown. Documents chosen here or requested by
 * id go into one queue, which a single routine works off: it downloads what the cache lacks and
 * makes a viewer for each file. The two routine handles serve as busy flags, and the load button
 * follows the second. The panel can be destroyed while a routine waits, so it is checked before
 * use.
 */
#include "media/documents/PDFSelector.h"

#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/UiText.h"
#include "media/documents/PDFViewerManager.h"
#include "shell/ApplicationManager.h"
#include "shell/HasFileSize.h"
#include "shell/Managers.h"
#include "shell/SessionState.h"
#include "ui/panels/BasePanelBehaviour.h"
#include "ui/panels/PanelsManager.h"
#include "web/cache/FileCacheManager.h"
#include "web/records/FileListings.h"
#include "web/WebClientManager.h"

using namespace engine;
namespace fs = std::filesystem;

namespace brindlow {

COMPONENT(PDFSelector, FIELD(viewerTemplate_).Required(), FIELD(panel_).Required(), FIELD(pdfContainer_).Required(),
          FIELD(noDocumentsLabel_).Required(), FIELD(documentDropdown_).Required(),
          FIELD(loadDocumentButton_).Required(), FIELD(loadDocumentText_).Required(), METHOD(Refresh),
          METHOD(OnLoadButtonPressed))

namespace {

using Document = PDFSelector::Document;

fs::path CacheFile(const std::string& name) {  // empty without a cache
  const auto cache = Managers::Get<FileCacheManager>();
  return cache ? cache->FileInCache(name).value_or(fs::path()) : fs::path();
}

// Several documents may have one name.
fs::path CacheFile(const Document& document) {
  // The id keeps their cached files apart.
  return CacheFile(document.Id.ToText() + ".pdf");
}

bool IsPdfName(std::string_view name) {
  // The ending must be in lower case, so "Plan.PDF" is refused. A null character is refused
  // because it would cut the name short wherever it is read as a C string.
  return name.ends_with(".pdf") && name.find('\0') == name.npos;
}

// A missing file gives an empty list. Entries of another type or without a PDF name are left out.
std::vector<Document> GetXmlList(const fs::path& file) {
  std::vector<Document> documents;
  if (!fs::exists(file)) return documents;
  for (const ScanDataXMLElement& entry : ReadXmlFile<ScanDataXMLHandler>(file).NonProcFile)
    if (entry.Type == "Document" && IsPdfName(entry.Name))
      documents.push_back({entry.Id, entry.FileSize, entry.Name, entry.Folder});
  return documents;
}

// With its folder, if another one has the same name.
std::string ListedName(const Document& document, const std::vector<Document>& documents) {
  // The count includes the document itself, and is 0 for a requested one that isn't listed. Two
  // files named "Plan.pdf" in the folders "A" and "B" become "A / Plan.pdf" and "B / Plan.pdf".
  const bool isAlone = std::ranges::count(documents, document.Name, &Document::Name) <= 1;
  return isAlone || document.Folder.empty() ? document.Name : document.Folder + " / " + document.Name;
}

}  // namespace

void PDFSelector::OnWake() {
  Instance = this;
  // Begins in the empty state, with the label shown and the load button off, until a listing has
  // been read.
  ProcessResult({});
  PanelsManager::DisplayChanged.Add(this, [this](bool isOpen) {
    if (isOpen) Refresh();
  });
}

void PDFSelector::OnDestroy() {
  Owner().World().Destroy(panel_);
}

void PDFSelector::Refresh() {
  // While a listing is being read, further calls add nothing.
  if (!listing_) listing_ = StartRoutine(ReadListing());
}

// When the download fails, the listing of the last time is still there.
Routine PDFSelector::ReadListing() {
  const fs::path file = CacheFile("documentFiles.dat");
  try {
    Arrival arrival;
    if (const auto web = WebClientManager::Instance(); web && !file.empty())
      arrival = co_await web->DownloadDocumentDataAsync(file, nullptr);
    // The panel may have been destroyed during the download.
    if (!panel_) co_return;
    // It is also read whenever the menu comes with the list of panels, for people who see no documents.
    if (!arrival && panel_->IsActiveInHierarchy())
      FileCacheManager::TellOfKeptCopy(file, "The list of documents", arrival);
    // An older copy of the listing is enough to say that there are no documents; without one, the
    // label explains why the list is missing.
    const bool isKnown = arrival || fs::exists(file);
    noDocumentsLabel_->Get<UiText>()->SetText(isKnown ? "There are no documents."
                                                      : "The documents can't be listed.\n" + arrival.Advice());
    const auto read = [file] { return GetXmlList(file); };
    // An exception from reading the file comes out of this co_await, and the documents listed
    // before stay as they are.
    ProcessResult(co_await StartJob(read));
  } catch (const std::exception&) {
    Log::Warning("Failed to locate documentFiles.dat");
  }
}

void PDFSelector::ProcessResult(std::vector<Document> documents) {
  if (!panel_) return;
  documentFiles_ = std::move(documents);
  std::vector<std::string> names;
  for (const Document& document : documentFiles_) names.push_back(ListedName(document, documentFiles_));
  if (names != documentDropdown_->Options()) documentDropdown_->SetOptions(std::move(names));  // it closes the choice
  pdfContainer_->SetActive(!documentFiles_.empty());
  noDocumentsLabel_->SetActive(documentFiles_.empty());
  UpdateLoadButton();
}

void PDFSelector::UpdateLoadButton() {
  if (!panel_) return;
  loadDocumentButton_->SetInteractable(!documentFiles_.empty() && !loadMonitor_);
  loadDocumentText_->SetText(loadMonitor_ ? "Loading…" : "Load document");
}

void PDFSelector::LoadDocument() {
  // The cast turns a negative value into a very large one, so the single comparison below refuses
  // both no choice and one past the end.
  const auto chosen = static_cast<size_t>(documentDropdown_->Value());
  if (loadMonitor_ || chosen >= documentFiles_.size()) return;
  const Document document = documentFiles_[chosen];
  // Only a choice made here raises the event. The overload that takes an id doesn't, so opening a
  // document on request doesn't announce it again.
  if (SessionState::Instance().IsPresenter()) PresenterOpenedDocument(document);
  Queue(document);
}

void PDFSelector::LoadDocument(std::string_view documentId, int64_t fileSize, std::string documentName) {
  Refresh();
  // The cached file is named after the parsed id, not the text that came in, so text that is no id
  // never becomes part of a path.
  const std::optional<Guid> id = Guid::Parse(documentId);
  if (id && IsPdfName(documentName))
    Queue({*id, fileSize, std::move(documentName)});
  else
    Log::Warning("[Documents] A request for something that is no PDF document is ignored");
}

void PDFSelector::Queue(Document document) {
  documentsToLoad_.push_back(std::move(document));
  // The running routine checks the queue again after each document and will reach this one too.
  if (loadMonitor_) return;
  loadMonitor_ = StartRoutine(MonitorDocumentLoads());
  UpdateLoadButton();
}

// A download replaces the cached file whole or not at all.
Routine PDFSelector::MonitorDocumentLoads() {
  while (!documentsToLoad_.empty()) {
    // Taken off the queue before anything is awaited; requests that arrive during the download
    // line up behind it.
    const Document document = std::move(documentsToLoad_.front());
    documentsToLoad_.pop_front();
    const fs::path file = CacheFile(document);
    const std::string name = ListedName(document, documentFiles_);
    Arrival arrival;
    // A cached file of the listed size is opened without a download, and arrival then keeps its
    // default value.
    if (const auto web = WebClientManager::Instance(); web && !file.empty() && !HasFileSize(file, document.FileSize)) {
      arrival = co_await web->DownloadDocumentFileAsync(document.Id, file, nullptr);
      // A failed download isn't the end: the user is told about the kept copy, and the call below
      // still tries to open it.
      if (!arrival) FileCacheManager::TellOfKeptCopy(file, name, arrival);
    }
    PDFLoadFunction(file, name, arrival);
  }
  // Cleared by hand, because the routine is still running at this point and UpdateLoadButton would
  // otherwise go on showing "Loading…".
  loadMonitor_ = {};
  UpdateLoadButton();
}

void PDFSelector::PDFLoadFunction(const fs::path& file, const std::string& name, const Arrival& arrival) {
  // The file decides, not the arrival, so an older copy opens even after a failed download.
  // Without a cache the path is empty and ends here as well. The error code keeps the check from
  // throwing.
  if (std::error_code ignored; !fs::is_regular_file(file, ignored)) {
    if (IErrorDisplay* errors = ApplicationManager::Instance().ErrorDisplay())
      errors->ShowError("Document Download Error",
                        fmt::format("\"{}\" could not be downloaded.\n{}", name, arrival.Advice()));
    return;
  }
  // Each document gets a viewer of its own, which is given the file before its panel is shown.
  SceneObject* viewer = viewerTemplate_->Make();
  viewer->Get<PDFViewerManager>()->LoadPDFDocument(file, name);
  viewer->Get<BasePanelBehaviour>()->SetPanelIsShowing(true);
}

}  // namespace brindlow
