#pragma once

#include <memory>
#include <string_view>
#include <unordered_map>

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/data/Record.h"
#include "web/records/CADFile.h"
#include "web/records/ProjectFolder.h"

namespace brindlow {

// Sorts the model listing into component libraries and scenery files, and finds the model that a layout names
// by its GUID. It keeps two views: the platform's listing, and the models in the local cache.
class LibraryManager : public engine::Component {
  RECORD(LibraryManager);
  static constexpr std::string_view PROPERTY_LIB = ":Lib_Component";  // its value names the model's library
  static constexpr std::string_view FOLDER_LIBRARY_TYPE = "Library";

  static inline engine::Ref<LibraryManager> Instance;
  static inline engine::Event<LibraryManager*> Ready;  // it has become the Instance
  engine::Event<> LibrariesObtained;                   // ObtainComponentLibrariesFromWeb has ended

  void Refresh(const CADFiles& modelFiles);
  void RefreshCache(const CADFiles& cachedModelFiles);
  // For the paged listing. Returns at once; a failed request leaves no libraries.
  void ObtainComponentLibrariesFromWeb();
  // Builds the view's tree of scenery folders from clones. Gives the current project's folder in the new tree, or
  // none when it holds no scenery.
  std::shared_ptr<ProjectFolder> FilterSceneryFiles(const ProjectFolders& projectFolders, bool usingCachedOnly,
                                                    const ProjectFolder* currentProject);

  const ProjectFolders& GetLibraryProjectFolders(bool usingCachedOnlyView) const;
  const CADFiles& GetFilteredSceneryFiles(bool usingCachedOnlyView) const;
  const ProjectFolders& GetRootSceneryFolders(bool usingCachedOnlyView) const;
  bool LibraryDataSet() const;  // the libraries of the view in use have been built
  bool IsPagedMode() const { return isPagedMode_; }
  bool IsSceneryFile(const std::shared_ptr<CADFile>& file) const;

  // Among the models seen so far: never asks the platform.
  std::shared_ptr<CADFile> GetCADFileFromGUID(engine::Guid id) const;
  // Looks up a model that is not known yet. None, and a line in the log, when there is no such model.
  engine::Task<std::shared_ptr<CADFile>> GetCADFileFromGUIDAsync(engine::Guid id);

 protected:
  void OnWake() override;

 private:
  struct View {
    void Sort(const CADFiles& files);

    std::unordered_map<engine::Guid, std::shared_ptr<CADFile>> components;  // only grows
    CADFiles sceneryFiles, filteredSceneryFiles;
    ProjectFolders libraryFolders, rootSceneryFolders;
    bool isSet = false;
  };

  const View& ViewOf(bool cachedOnly) const { return cachedOnly ? cached_ : server_; }
  engine::Routine FetchLibraries();

  View server_, cached_;
  bool isPagedMode_ = false;
  ProjectFolders pagedModeLibraryFolders_;
  engine::RoutineHandle fetching_;
};

}  // namespace brindlow
