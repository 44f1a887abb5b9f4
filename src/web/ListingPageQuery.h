#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/data/DateTime.h"
#include "engine/data/Guid.h"
#include "engine/data/Record.h"
#include "web/records/CADFile.h"
#include "web/records/Guide.h"
#include "web/records/PanoramicFile.h"
#include "web/records/ProjectFolder.h"

namespace brindlow {

// What the model browser shows.
enum class EDataViewMode {
  None,
  CADFiles,
  Guides,
  Panoramics,
  Experiences,
  Libraries,
  Loaded,
  Recent,
  Scenery,
  Points,
  Posed,
  Cintoo,
  Outputs,
};

using Selectables = std::vector<std::shared_ptr<ModelListingSelectable>>;

// An experience as the paged listing sends it: with child elements, and with its model.
struct ExperiencePagedVariant {
  RECORD(ExperiencePagedVariant, "Experience");
  engine::Guid Id;
  std::string Name;
  int64_t FileSize = 0;
  engine::DateTime ModifiedDate;
  std::string Description, Type, File;
  engine::Guid ModelId;
  std::string ModelName, ModelFolder;
  engine::Guid ModelFolderId;
  std::vector<RendererRecommendation> RendererRecommendations;

  std::shared_ptr<Experience> ConvertToNormalExperience() const;
};

// A page of one listing, as the platform answers.
struct BaseSelectablesPage {
  virtual ~BaseSelectablesPage() = default;
  virtual Selectables GetSelectables() const = 0;
  int Total = 0;  // matching items on the platform
};

// A request for one page. The open folder's sub-folders come first and the platform's items after them, on one
// sequence of pages: the query is shifted by them before it is sent.
class BaseListingPageQuery {
 public:
  BaseListingPageQuery(EDataViewMode mode, int pageOffset, int pageSize, SortType sort, bool hideCommon,
                       std::string searchTerm, std::optional<engine::Guid> folderGuid,
                       engine::Object* requester = nullptr);
  virtual ~BaseListingPageQuery() = default;

  EDataViewMode Mode;
  int PageOffset, PageSize;
  SortType Sort;
  bool HideCommon;
  std::string SearchTerm;  // escaped once the address has been made
  std::optional<engine::Guid> FolderGUID;
  engine::Ref<engine::Object> Requester;
  int ImmediateFolderCount = 0;
  ProjectFolders SelectablesAlreadyOnPage;
  int FolderCountOffset = 0;

  virtual std::string GetEndpointStartFromType() const = 0;  // empty, and logged, for a mode without pages
  // Reads a reply as the page class of this query; none, and logged, for a mode without pages.
  virtual std::unique_ptr<BaseSelectablesPage> ReadPage(std::string_view xml) const = 0;
  std::string GetPaginatedQueryURL();
  void EscapeSearchTerm();  // has no effect when called again

  void UpdateQueryWithFoldersAlreadyOnPage(const ProjectFolders& folders);
  int EstablishFolderCountOffset(int folderCount);            // gives the number of folders on this page
  bool Equals(const BaseListingPageQuery& otherQuery) const;  // mode and requester aside

  // No caller yet.
  bool MoreFoldersToDisplayAfterThisPage() const { return PageOffset + PageSize < ImmediateFolderCount; }

 private:
  bool IsFiltered() const;  // searched by a filter object in place of a plain text

  int requesterPageOffset_;
  bool isSearchTermEscaped_ = false;
};

class ListingPageQuery : public BaseListingPageQuery {
 public:
  using BaseListingPageQuery::BaseListingPageQuery;
  std::string GetEndpointStartFromType() const override;
  std::unique_ptr<BaseSelectablesPage> ReadPage(std::string_view xml) const override;
};

// The models of one category of library components.
class ListingPageQueryLibraryComponents : public BaseListingPageQuery {
 public:
  ListingPageQueryLibraryComponents(EDataViewMode mode, int pageOffset, int pageSize, SortType sort, bool hideCommon,
                                    std::string searchTerm, std::optional<engine::Guid> folderGuid,
                                    engine::Object* requester, std::string libraryName);
  std::string GetEndpointStartFromType() const override;
  std::unique_ptr<BaseSelectablesPage> ReadPage(std::string_view xml) const override;

 private:
  std::string libraryName_;
};

struct ListingPageResult {
  brindlow::Selectables Selectables;
  int TotalCount = 0;
  std::shared_ptr<BaseListingPageQuery> Query;  // none after a failure
  std::string Error;
};

namespace SortTypeHelper {
std::string_view GetSortTypeWebCallString(SortType sort);   // "Name"
std::string_view GetSortOrderWebCallString(SortType sort);  // "asc"
}  // namespace SortTypeHelper

}  // namespace brindlow
