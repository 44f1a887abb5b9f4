/*
 * Fills one tile of a listing according to the runtime type of its entry. Draw first resets the
 * content icons and both texts, then hands the entry to the method for its type, which sets the
 * picture and text, may block the tile, and returns the description. Choose tests the type again
 * and tells the browser which tile was picked, so it relies on nothing that Draw left behind.
 */
#include "browser/tiles/ModelButtonViewModel.h"

#include "browser/IsInCache.h"
#include "browser/KeptCopy.h"
#include "browser/listing/ListedName.h"
#include "browser/SelectModelViewModel.h"
#include "engine/data/Fields.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/UiText.h"
#include "layoutmodel/library/LayoutData.h"
#include "layoutmodel/library/LibraryManager.h"
#include "shell/DisplayText.h"
#include "web/PreferenceManager.h"
#include "web/records/AdditionalFileKinds.h"

namespace brindlow {

using namespace AdditionalFileKinds;

COMPONENT(ModelButtonViewModel, BASE(ListingTile), FIELD(nameText_).Required(), FIELD(sizeText_).Required(),
          FIELD(experienceCountTooltip_).Required(), FIELD(animationIcon_).Required(), FIELD(ungroupIcon_).Required(),
          FIELD(outputIcon_).Required(), FIELD(noThumbnailImage_), FIELD(folderSprite_), FIELD(guideSprite_),
          FIELD(manikinSprite_), FIELD(pointCloudImage_), FIELD(panoramicImageSprite_))

namespace {

constexpr int kMostExperiencesShown = 99;

template <class Record>
std::string NameAndSize(const Record& record) {
  // A record without an Id shows its bare FileSize number; the others get it formatted as a size.
  // An outdated kept copy adds a second line with the date.
  const std::string size =
      record.Id.IsEmpty() ? engine::NumberText(record.FileSize) : LongExtensions::ToSizeString(record.FileSize);
  const std::string text = fmt::format("{} ({})", DisplayName(record.Name), size);
  const bool isOutdated = KeptCopy::Of(record).State == KeptState::Outdated;
  return isOutdated ? text + "\n" + DateWithKeptCopy(record, record.ModifiedDate) : text;
}

}  // namespace

ListingTile::Description ModelButtonViewModel::Draw(const Entry& entry) {
  const auto file = std::dynamic_pointer_cast<CADFile>(entry);
  // The cast gives null for anything but a model, which switches the content icons off. Together
  // with the two blank texts this keeps an earlier entry's details from showing through, as the
  // methods below write only the texts they need. A null or unknown entry ends with this blank
  // state and an empty description.
  ShowContentIcons(file.get());
  ShowText(*nameText_, "");
  ShowText(*sizeText_, "");
  if (file) return SetCADFile(file);
  if (const auto* folder = dynamic_cast<const ProjectFolder*>(entry.get())) return SetProject(*folder);
  if (const auto* guide = dynamic_cast<const Guide*>(entry.get())) return SetGuide(*guide);
  if (const auto* panorama = dynamic_cast<const PanoramicFile*>(entry.get())) return SetPanoramic(*panorama);
  return {};
}

ListingTile::Description ModelButtonViewModel::SetProject(const ProjectFolder& folder) {
  // Only folders of the library type look for a picture of their own. The pointer stays null for
  // other folders, and the plain folder icon is then used, as it is when the lookup finds no
  // sprite. The tint is filled in by the lookup and matters only if that found one.
  const LayoutData* libraries = folder.Type == LibraryManager::FOLDER_LIBRARY_TYPE ? LayoutData::Instance : nullptr;
  engine::Color tint;
  if (const auto picture = libraries ? libraries->GetSpriteForLibaray(folder.Name, tint) : nullptr)
    Picture().ShowTinted(picture, tint);
  else
    Picture().ShowIcon(folderSprite_);
  ShowText(*nameText_, DisplayName(folder.Name));
  if (folder.SelectableCount() > 0) ShowText(*sizeText_, CountText(folder.SelectableCount(), "Item"));
  return {DisplayName(folder.Name), FolderTip(folder, "Item")};
}

ListingTile::Description ModelButtonViewModel::SetCADFile(const std::shared_ptr<CADFile>& file) {
  const std::string name = DisplayName(file->Name);
  const bool isMadeHere = file->Id.IsEmpty();  // as posed manikins are
  Picture().ShowThumbnail(file, IconOf(*file));
  if (!isMadeHere)
    BlockingPanel().BlockIfUnavailable(IsInCache(*file), "Model not available in Cache");
  else if (!file->HasImage())
    ShowText(file->ImageSprite() ? *sizeText_ : *nameText_, name);  // below the picture, or over the icon's foot
  // Runs after the cache check and only on a tile that isn't blocked yet, so the message about the
  // cache is not replaced. Files with Outputs are exempt.
  if (Browser().CurrentDataViewMode() == EDataViewMode::Scenery && file->Outputs.empty() && !IsBlocked())
    BlockingPanel().BlockIfLoadedAsScenery(file->Id);
  return {name, file->IsPosedModel ? name : NameAndSize(*file), file->Folder == "Common", !isMadeHere};
}

// The first match wins, so a posed model keeps the manikin icon whatever its experiences are. Only
// the first experience decides on the panorama icon, and the test for an empty list has to come
// before front().
std::shared_ptr<engine::Sprite> ModelButtonViewModel::IconOf(const CADFile& file) const {
  if (file.IsPosedModel) return manikinSprite_;
  if (IsScan(file)) return pointCloudImage_;
  const bool isPanorama = !file.Experiences.empty() && file.Experiences.front()->Type == ExpNamePanoramicImageGroup;
  return isPanorama ? panoramicImageSprite_ : noThumbnailImage_;
}

void ModelButtonViewModel::ShowContentIcons(const CADFile* file) {
  const auto isAnimation = [](const auto& e) { return engine::EqualIgnoringCase(e->Type, ExpNameAnimation); };
  animationIcon_->SetActive(file && std::ranges::any_of(file->Experiences, isAnimation));
  // An index of -1 means that the file has no ungroup structure; the user's preference can hide
  // the icon as well.
  ungroupIcon_->SetActive(file && file->GetUngroupIndexForCADFile() != -1 &&
                          PreferenceManager::Instance().EnableUngroupStructure());
  outputIcon_->SetActive(file && !GetUserSelectableOutputs(file->Outputs).empty());
  const int count = file ? static_cast<int>(GetUserSelectableExperiences(file->Experiences).size()) : 0;
  // The text is set only for a count above zero, because the badge is hidden otherwise. With 120
  // selectable experiences it reads "99+", with exactly 99 it reads "99".
  if (count > 0) experienceCountTooltip_->SetCountText(count, "Experience", kMostExperiencesShown);
  experienceCountTooltip_->Owner().SetActive(count > 0);
}

ListingTile::Description ModelButtonViewModel::SetGuide(const Guide& guide) {
  Picture().ShowIcon(guideSprite_);
  ShowText(*nameText_, DisplayName(guide.Name));
  // A guide without a ProductionLayoutModelId is never blocked, whatever the cache holds.
  if (!guide.ProductionLayoutModelId.IsEmpty())
    BlockingPanel().BlockIfUnavailable(IsInCache(guide), "Guide not available in Cache");
  return {DisplayName(guide.Name), NameAndSize(guide)};
}

ListingTile::Description ModelButtonViewModel::SetPanoramic(const PanoramicFile& panorama) {
  Picture().ShowIcon(panoramicImageSprite_);
  if (!panorama.Id.IsEmpty())
    BlockingPanel().BlockIfUnavailable(IsInCache(panorama), "Panoramic not available in Cache");
  return {DisplayName(panorama.Name), NameAndSize(panorama), panorama.Folder == "Common"};
}

void ModelButtonViewModel::Choose(const Entry& entry) {
  // Entries that are none of these three kinds, such as plain folders, pass through without any
  // call to the browser.
  if (const auto file = std::dynamic_pointer_cast<CADFile>(entry)) Browser().TileSelected(file, nullptr);
  if (const auto guide = std::dynamic_pointer_cast<Guide>(entry)) Browser().GuideTileSelected(guide);
  if (const auto panorama = std::dynamic_pointer_cast<PanoramicFile>(entry)) Browser().PanoramicTileSelected(*panorama);
}

}  // namespace brindlow
