/*
 * Splits model listings into libraries and scenery and resolves GUIDs to models. Refresh and
 * RefreshCache sort a full listing into the server or cached view; in paged mode the server's
 * libraries come from a web request instead. FilterSceneryFiles then builds the folder tree from
 * the view's scenery files, so it has to follow the sorting. Lookups try the view in use first,
 * then the shared ModelRecords, and only the asynchronous one goes on to request a model.
 */
#include "layoutmodel/library/LibraryManager.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "web/IsPlatformEnabled.h"
#include "web/ModelRecords.h"
#include "web/PreferenceManager.h"
#include "web/records/ProjectFolderTree.h"
#include "web/WebClientManager.h"

namespace brindlow {

using engine::Guid;
using engine::Log;

COMPONENT(LibraryManager)

namespace {

std::string LibraryOf(const CADFile& file) {
  return file.GetProperty(LibraryManager::PROPERTY_LIB).value_or("");
}

void DropEmpty(ProjectFolders& folders, bool usePagedLogic) {
  // A folder goes when SanitizeProjectFolder returns true for it.
  std::erase_if(folders, [=](const std::shared_ptr<ProjectFolder>& folder) {
    return folder->SanitizeProjectFolder(EModelListingSelectableType::CADFile, usePagedLogic);
  });
}

}  // namespace

void LibraryManager::OnWake() {
  // A second manager removes itself before it can replace Instance or raise Ready.
  if (Instance) return engine::World::Get().Destroy(this);
  Instance = this;
  // Read once, so a later change of the preference doesn't alter this manager's mode.
  isPagedMode_ = PreferenceManager::Instance().UsePagedModelListing();
  Ready(this);
}

void LibraryManager::View::Sort(const CADFiles& files) {
  sceneryFiles.clear();
  libraryFolders.clear();
  std::unordered_map<std::string, std::shared_ptr<ProjectFolder>> byName;
  for (const std::shared_ptr<CADFile>& file : files) {
    // emplace keeps the first record for an id, so a later listing doesn't replace it, and models
    // missing from that listing can still be found.
    components.emplace(file->Id, file);
    const std::string library = LibraryOf(*file);
    if (library.empty()) {
      sceneryFiles.push_back(file);
      continue;
    }
    // A null entry means the library is new. Files of libraries A, B and A give two folders, A
    // with two files and B with one, in the order of first appearance.
    std::shared_ptr<ProjectFolder>& folder = byName[library];
    if (!folder) {
      folder = libraryFolders.emplace_back(std::make_shared<ProjectFolder>());
      folder->Name = library;
      folder->Type = FOLDER_LIBRARY_TYPE;
    }
    folder->AddProjectSelectable(file);
  }
  for (const std::shared_ptr<ProjectFolder>& folder : libraryFolders) folder->RefreshChildCounts();
  isSet = true;
}

void LibraryManager::Refresh(const CADFiles& modelFiles) {
  server_.Sort(modelFiles);
}

void LibraryManager::RefreshCache(const CADFiles& cachedModelFiles) {
  cached_.Sort(cachedModelFiles);
}

void LibraryManager::ObtainComponentLibrariesFromWeb() {
  // Further calls during a fetch start no second one.
  if (!fetching_) fetching_ = engine::StartRoutine(FetchLibraries());
}

engine::Routine LibraryManager::FetchLibraries() {
  ProjectFolders folders;
  if (const std::shared_ptr<WebClientManager> client = WebClientManager::Instance()) {
    const auto reply = co_await client->GetLibraryComponentCategoriesAsync();
    if (reply)
      for (const LibraryComponentCategory& category : *reply.Result) folders.push_back(category.ToProjectFolder());
  }
  // Reached without a client or after a failed reply as well, with an empty list, so that
  // listeners to LibrariesObtained aren't left waiting.
  DropEmpty(folders, PreferenceManager::Instance().UsePagedModelListing());
  pagedModeLibraryFolders_ = std::move(folders);
  server_.isSet = true;
  LibrariesObtained();
}

std::shared_ptr<ProjectFolder> LibraryManager::FilterSceneryFiles(const ProjectFolders& projectFolders,
                                                                  bool usingCachedOnly,
                                                                  const ProjectFolder* currentProject) {
  // Copied before the view's old tree is replaced below, as currentProject may point into that
  // tree.
  const std::optional<Guid> currentId = currentProject ? std::optional(currentProject->Id) : std::nullopt;
  View& view = usingCachedOnly ? cached_ : server_;
  view.filteredSceneryFiles = view.sceneryFiles;
  FoldersById byId;
  const ProjectFolders listed = LinkClones(projectFolders, byId);
  ProjectFolders roots;
  // The files go into the folders before DropEmpty runs, or folders that do have scenery would
  // still look empty to it.
  for (const std::shared_ptr<CADFile>& file : view.filteredSceneryFiles)
    FolderOfItem(file->FolderId, file->Folder, byId, roots).AddProjectSelectable(file);
  roots.insert(roots.end(), listed.begin(), listed.end());
  DropEmpty(roots, !usingCachedOnly && PreferenceManager::Instance().UsePagedModelListing());
  for (const std::shared_ptr<ProjectFolder>& root : roots) root->RefreshChildCounts();
  view.rootSceneryFolders = std::move(roots);

  // byId still knows folders that DropEmpty took out of the tree, hence the check of the count.
  const auto current = currentId ? byId.find(*currentId) : byId.end();
  return current != byId.end() && current->second->SelectableCount() > 0 ? current->second : nullptr;
}

const ProjectFolders& LibraryManager::GetLibraryProjectFolders(bool usingCachedOnlyView) const {
  // Only the platform's listing is paged; the cached view uses its sorted folders in either mode.
  return isPagedMode_ && !usingCachedOnlyView ? pagedModeLibraryFolders_ : ViewOf(usingCachedOnlyView).libraryFolders;
}

const CADFiles& LibraryManager::GetFilteredSceneryFiles(bool usingCachedOnlyView) const {
  return ViewOf(usingCachedOnlyView).filteredSceneryFiles;
}

const ProjectFolders& LibraryManager::GetRootSceneryFolders(bool usingCachedOnlyView) const {
  return ViewOf(usingCachedOnlyView).rootSceneryFolders;
}

bool LibraryManager::LibraryDataSet() const {
  return ViewOf(!IsPlatformEnabled()).isSet;
}

bool LibraryManager::IsSceneryFile(const std::shared_ptr<CADFile>& file) const {
  if (!file) return false;
  // The sorted list isn't relied on in paged mode: the file's own property decides. Capturing the
  // file hands it to ModelRecords, which GetCADFileFromGUID also searches.
  if (isPagedMode_ && IsPlatformEnabled()) {
    ModelRecords::Instance().Capture(file);
    return LibraryOf(*file).empty();
  }
  const CADFiles& scenery = ViewOf(!IsPlatformEnabled()).sceneryFiles;
  return std::any_of(scenery.begin(), scenery.end(), [&](const auto& listed) { return listed->Equals(file.get()); });
}

std::shared_ptr<CADFile> LibraryManager::GetCADFileFromGUID(Guid id) const {
  const View& view = ViewOf(!IsPlatformEnabled());
  // With the platform off, only the cached view is searched.
  if (const auto found = view.components.find(id); found != view.components.end()) return found->second;
  return IsPlatformEnabled() ? ModelRecords::Instance().Find(id) : nullptr;
}

engine::Task<std::shared_ptr<CADFile>> LibraryManager::GetCADFileFromGUIDAsync(Guid id) {
  if (std::shared_ptr<CADFile> known = GetCADFileFromGUID(id)) co_return known;
  // An empty id can't name a model, so no request is made.
  if (id.IsEmpty()) co_return nullptr;
  const AcquireCADFileResult result = co_await ModelRecords::Instance().Acquire(id, true, false);
  if (!result.CADFile) {
    // With the platform on, a missing model logs this error and the warning; with it off, just the
    // warning. The caller gets null both times.
    if (IsPlatformEnabled()) Log::Error("Failed to obtain CADFile with GUID = {} from Ostrel", id.ToText());
    Log::Warning("Missing component: {}", id.ToText());
  }
  co_return result.CADFile;
}

}  // namespace brindlow
