/*
 * Turns a page request into a web address and the XML reply into selectable items. The folders of
 * the open folder are counted in first, which shifts the offset and size; the address is then
 * built from the shifted values, and ReadPage parses the answer with the page type that fits the
 * mode. Each page type hands out its items through GetSelectables, where paged experiences are
 * first rebuilt as ordinary ones. The query changes itself on the way, so the folder shift may be
 * applied only once per query.
 */
#include "web/ListingPageQuery.h"

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "engine/data/Json.h"
#include "engine/data/Text.h"
#include "engine/data/Xml.h"
#include "shell/TrueOrFalse.h"
#include "web/Escaping.h"

namespace brindlow {

FIELDS(ExperiencePagedVariant, FIELD(Id), FIELD(Name), FIELD(FileSize), FIELD(ModifiedDate), FIELD(Description),
       FIELD(Type), FIELD(File), FIELD(ModelId), FIELD(ModelName), FIELD(ModelFolder), FIELD(ModelFolderId),
       FIELD(RendererRecommendations).Elem("ArrayOfRendererRecommendation"))

namespace {

// The four pages: a list without a wrapper and the total beside it.
#define LISTING_PAGE(Class, Root, ItemType)                                     \
  struct Class : BaseSelectablesPage {                                          \
    RECORD(Class, Root);                                                        \
    std::vector<ItemType> Items;                                                \
    Selectables GetSelectables() const override {                               \
      Selectables selectables;                                                  \
      for (const auto& item : Items) selectables.push_back(AsSelectable(item)); \
      return selectables;                                                       \
    }                                                                           \
  };

template <class Item>
std::shared_ptr<ModelListingSelectable> AsSelectable(const std::shared_ptr<Item>& item) {
  return item;
}
// Paged experiences are held by value and converted here, so each call to GetSelectables makes new
// Experience objects, whereas the other pages hand out the pointers they hold.
std::shared_ptr<ModelListingSelectable> AsSelectable(const ExperiencePagedVariant& item) {
  return item.ConvertToNormalExperience();
}

LISTING_PAGE(ListingPageCADFiles, "ArrayOfCADFile", std::shared_ptr<CADFile>)
LISTING_PAGE(ListingPageGuides, "ArrayOfGuide", std::shared_ptr<Guide>)
LISTING_PAGE(ListingPagePanoramics, "ArrayOf360ViewerFiles", std::shared_ptr<PanoramicFile>)
LISTING_PAGE(ListingPageExperiences, "ArrayOfExperience", ExperiencePagedVariant)

FIELDS(ListingPageCADFiles, FIELD(Total).Attr("total"), FIELD(Items).Flat("CADFile"))
FIELDS(ListingPageGuides, FIELD(Total).Attr("total"), FIELD(Items).Flat("Guide"))
FIELDS(ListingPagePanoramics, FIELD(Total).Attr("total"), FIELD(Items).Flat("_360ViewerFiles"))
FIELDS(ListingPageExperiences, FIELD(Total).Attr("total"), FIELD(Items).Flat("Experience"))

template <class Page>
std::unique_ptr<BaseSelectablesPage> ReadAs(std::string_view xml) {
  return std::make_unique<Page>(engine::ReadXml<Page>(xml));
}

// Models need a second step after parsing, SetExperienceReferences on each file, which the plain
// ReadAs does not do. Both kinds of query read their models through here.
std::unique_ptr<BaseSelectablesPage> ReadModels(std::string_view xml) {
  auto page = std::make_unique<ListingPageCADFiles>(engine::ReadXml<ListingPageCADFiles>(xml));
  for (const std::shared_ptr<CADFile>& file : page->Items) file->SetExperienceReferences();
  return page;
}

}  // namespace

// The row has only one date, one size and one list of recommendations, so the model built here
// gets the same ones as the experience. Only its id and name are the model's own.
std::shared_ptr<Experience> ExperiencePagedVariant::ConvertToNormalExperience() const {
  auto model = std::make_shared<CADFile>();
  model->Id = ModelId;
  model->Name = ModelName;
  model->ModifiedDate = ModifiedDate;
  model->FileSize = FileSize;
  model->RendererRecommendations = RendererRecommendations;

  auto experience = std::make_shared<Experience>(Id, Name, Type, ModifiedDate, File);
  experience->FileSize = FileSize;
  experience->Description = Description;
  experience->FolderId = ModelFolderId;
  experience->RendererRecommendations = RendererRecommendations;
  experience->SetAssociatedCADFile(model);
  return experience;
}

// The offset is stored twice: PageOffset is shifted by the folders later, while
// requesterPageOffset_ keeps the position that was asked for.
BaseListingPageQuery::BaseListingPageQuery(EDataViewMode mode, int pageOffset, int pageSize, SortType sort,
                                           bool hideCommon, std::string searchTerm,
                                           std::optional<engine::Guid> folderGuid, engine::Object* requester)
    : Mode(mode),
      PageOffset(pageOffset),
      PageSize(pageSize),
      Sort(sort),
      HideCommon(hideCommon),
      SearchTerm(std::move(searchTerm)),
      FolderGUID(folderGuid),
      Requester(requester),
      requesterPageOffset_(pageOffset) {}

bool BaseListingPageQuery::IsFiltered() const {
  return Mode == EDataViewMode::CADFiles || Mode == EDataViewMode::Guides || Mode == EDataViewMode::Panoramics ||
         Mode == EDataViewMode::Scenery;
}

// The flag keeps a second call from escaping the escapes. An empty term returns before the flag is
// set, so a term filled in later is still escaped.
void BaseListingPageQuery::EscapeSearchTerm() {
  if (isSearchTermEscaped_ || SearchTerm.empty()) return;
  isSearchTermEscaped_ = true;
  if (IsFiltered()) {
    // JSON escaping comes first, since the term ends up inside a JSON string: a"b is written as
    // "a\"b", and cutting off the outer quotes leaves a\"b. The address adds its own quotes around
    // it.
    const std::string quoted = engine::WriteJson(SearchTerm);
    SearchTerm = quoted.substr(1, quoted.size() - 2);
  }
  // Last, so that the backslashes added for JSON are escaped for the address as well.
  SearchTerm = Escaping::Data(SearchTerm);
}

std::string BaseListingPageQuery::GetPaginatedQueryURL() {
  EscapeSearchTerm();
  std::string url =
      fmt::format("{}?&sort={}&order={}&offset={}&limit={}&hideCommon={}", GetEndpointStartFromType(),
                  SortTypeHelper::GetSortTypeWebCallString(Sort), SortTypeHelper::GetSortOrderWebCallString(Sort),
                  PageOffset, PageSize, TrueOrFalse(HideCommon));
  // The term is already escaped here, and the filter's braces and quotes are put around it as they
  // are. An empty term adds neither parameter.
  if (!SearchTerm.empty()) url += IsFiltered() ? "&filter={\"Name\":\"" + SearchTerm + "\"}" : "&search=" + SearchTerm;
  if (Mode == EDataViewMode::Scenery) url += "&excludeIfProp=:Lib_Component";
  if (FolderGUID) url += "&folderID=" + FolderGUID->ToText();
  return url;
}

// Folders take the first places of the sequence. With 5 folders and pages of 20, offset 0 shows 5
// folders and asks for items 0 to 14 (offset 0, size 15); offset 20 shows none and asks from item
// 15 on, so no item is skipped or repeated. `shown` must be worked out before the offset and size
// change, and a second call would shift them again. A page full of folders leaves a size of 0.
int BaseListingPageQuery::EstablishFolderCountOffset(int folderCount) {
  const int shown = std::min(std::max(0, folderCount - PageOffset), PageSize);
  FolderCountOffset = folderCount;
  PageOffset = std::max(0, PageOffset - folderCount);
  PageSize = std::max(0, PageSize - shown);
  return shown;
}

void BaseListingPageQuery::UpdateQueryWithFoldersAlreadyOnPage(const ProjectFolders& folders) {
  const int count = static_cast<int>(folders.size());
  ImmediateFolderCount = count;
  const int shown = EstablishFolderCountOffset(count);
  // Uses the offset as first asked for, since PageOffset has just been shifted. With 25 folders,
  // offset 20 and size 20, `first` is 20 and `shown` 5, giving folders 20 to 24. The clamp keeps
  // the start within the list when the page lies beyond the folders; the range is then empty.
  const int first = std::clamp(requesterPageOffset_, 0, count);
  SelectablesAlreadyOnPage.assign(folders.begin() + first, folders.begin() + std::min(first + shown, count));
}

// Compares the fields as they stand, so both queries must be at the same stage of escaping and
// shifting. FolderCountOffset is needed too: with pages of 20, 5 folders at offset 0 and 25
// folders at offset 20 both end as offset 0, size 15.
bool BaseListingPageQuery::Equals(const BaseListingPageQuery& otherQuery) const {
  return PageOffset == otherQuery.PageOffset && PageSize == otherQuery.PageSize && Sort == otherQuery.Sort &&
         HideCommon == otherQuery.HideCommon && engine::EqualIgnoringCase(SearchTerm, otherQuery.SearchTerm) &&
         FolderGUID == otherQuery.FolderGUID && FolderCountOffset == otherQuery.FolderCountOffset;
}

std::string ListingPageQuery::GetEndpointStartFromType() const {
  switch (Mode) {
    case EDataViewMode::CADFiles:
    case EDataViewMode::Libraries:
    case EDataViewMode::Scenery:
      return "models";
    case EDataViewMode::Guides:
      return "guides";
    case EDataViewMode::Panoramics:
      return "360viewer";
    case EDataViewMode::Experiences:
      return "experiences";
    default:
      engine::Log::Error("Unhandled Type for GetEndpointStartFromType, returning null");
      return "";
  }
}

// Must handle the same modes as GetEndpointStartFromType: a mode added to only one of them would
// have an address without a reader, or the reverse.
std::unique_ptr<BaseSelectablesPage> ListingPageQuery::ReadPage(std::string_view xml) const {
  switch (Mode) {
    case EDataViewMode::CADFiles:
    case EDataViewMode::Libraries:
    case EDataViewMode::Scenery:
      return ReadModels(xml);
    case EDataViewMode::Guides:
      return ReadAs<ListingPageGuides>(xml);
    case EDataViewMode::Panoramics:
      return ReadAs<ListingPagePanoramics>(xml);
    case EDataViewMode::Experiences:
      return ReadAs<ListingPageExperiences>(xml);
    default:
      engine::Log::Error("Unhandled Type for GetPageType, returning null");
      return nullptr;
  }
}

ListingPageQueryLibraryComponents::ListingPageQueryLibraryComponents(EDataViewMode mode, int pageOffset, int pageSize,
                                                                     SortType sort, bool hideCommon,
                                                                     std::string searchTerm,
                                                                     std::optional<engine::Guid> folderGuid,
                                                                     engine::Object* requester, std::string libraryName)
    : BaseListingPageQuery(mode, pageOffset, pageSize, sort, hideCommon, std::move(searchTerm), folderGuid, requester),
      libraryName_(std::move(libraryName)) {}

// The category name is a segment of the path, so it is escaped. Mode plays no part here, but still
// decides in the base class how the search term is sent.
std::string ListingPageQueryLibraryComponents::GetEndpointStartFromType() const {
  return "LibraryComponents/Categories/" + Escaping::Data(libraryName_) + "/Models";
}

std::unique_ptr<BaseSelectablesPage> ListingPageQueryLibraryComponents::ReadPage(std::string_view xml) const {
  return ReadModels(xml);
}

std::string_view SortTypeHelper::GetSortTypeWebCallString(SortType sort) {
  switch (sort) {
    case SortType::NameAsc:
    case SortType::NameDes:
      return "Name";
    case SortType::DateAsc:
    case SortType::DateDes:
      return "ModifiedDate";
    case SortType::SizeAsc:
    case SortType::SizeDes:
      return "FileSize";
  }
  // Reached only by a value outside the enumerators. Without a default case, the compiler can warn
  // when a new sort type is not handled.
  return "";
}

// Goes with GetSortTypeWebCallString: one SortType gives both parameters, so SizeDes becomes
// sort=FileSize and order=desc.
std::string_view SortTypeHelper::GetSortOrderWebCallString(SortType sort) {
  switch (sort) {
    case SortType::NameAsc:
    case SortType::DateAsc:
    case SortType::SizeAsc:
      return "asc";
    case SortType::NameDes:
    case SortType::DateDes:
    case SortType::SizeDes:
      return "desc";
  }
  return "";
}

}  // namespace brindlow
