/*
 * Draws a grid tile for an experience or a project folder, and handles the choice of an
 * experience. Draw clears the labels, remembers the experience's model and branches on the entry's
 * runtime type; the Description that comes back gives the base tile its name, tip and common mark.
 * Choose passes model and experience to the browser at once, or starts a routine that fetches the
 * model first.
 */
#include "browser/tiles/ExperienceButtonViewModel.h"

#include "browser/IsInCache.h"
#include "browser/KeptCopy.h"
#include "browser/listing/ListedName.h"
#include "browser/SelectModelViewModel.h"
#include "engine/data/Fields.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/UiText.h"
#include "ui/messages/ProgressDisplays.h"
#include "web/ModelRecords.h"
#include "web/PreferenceManager.h"

namespace brindlow {

COMPONENT(ExperienceButtonViewModel, BASE(ListingTile), FIELD(experienceNameText_).Required(),
          FIELD(dateText_).Required(), FIELD(modelNameText_).Required(), FIELD(projectFolderNameText_).Required(),
          FIELD(projectFolderCountText_).Required(), FIELD(noThumbnailImage_), FIELD(folderSprite_))

namespace {

struct IndicatorHider {
  engine::Ref<CircularProgressDisplay> indicator;
  // Runs on every way out of the scope, also when the coroutine is destroyed while it waits.
  ~IndicatorHider() {
    if (indicator) indicator->Hide();
  }
};

}  // namespace

ListingTile::Description ExperienceButtonViewModel::Draw(const Entry& entry) {
  // The tile is reused for both kinds of entry, so a label that the new entry doesn't fill must
  // not keep the old text.
  for (engine::UiText* label :
       {experienceNameText_, dateText_, modelNameText_, projectFolderNameText_, projectFolderCountText_})
    ShowText(*label, "");
  const auto* experience = dynamic_cast<const Experience*>(entry.get());
  // An empty entry or a folder also drops the model of the experience shown before.
  associatedCADFile_ = experience ? experience->AssociatedCADFile() : nullptr;
  if (experience) return SetExperience(*experience);
  if (const auto* folder = dynamic_cast<const ProjectFolder*>(entry.get())) return SetProject(*folder);
  return {};
}

ListingTile::Description ExperienceButtonViewModel::SetProject(const ProjectFolder& folder) {
  Picture().ShowIcon(folderSprite_);
  ShowText(*projectFolderNameText_, DisplayName(folder.Name));
  if (folder.SelectableCount() > 0)
    ShowText(*projectFolderCountText_, CountText(folder.SelectableCount(), "Experience"));
  return {DisplayName(folder.Name), FolderTip(folder, "Experience")};
}

ListingTile::Description ExperienceButtonViewModel::SetExperience(const Experience& experience) {
  const CADFile* model = associatedCADFile_.get();
  const std::string name = DisplayName(experience.Name), modelName = model ? DisplayName(model->Name) : "";
  ShowText(*experienceNameText_, name);
  ShowText(*dateText_, DateWithKeptCopy(experience, experience.ModifiedDate));
  ShowText(*modelNameText_, modelName);
  Picture().ShowThumbnail(associatedCADFile_, noThumbnailImage_);

  // Both the model and the experience must be in the cache to be opened offline, and an unknown
  // model counts as not cached. An experience with an empty id skips the check.
  if (!experience.Id.IsEmpty())
    BlockingPanel().BlockIfUnavailable(model && IsInCache(*model) && IsInCache(experience),
                                       "Experience not available in Cache");
  // Comes after the cache check, which sets the panel either way and would wipe out this message.
  // IsBlocked lets the cache message stand if there is one.
  if (Browser().UsingPagedMode() && !IsBlocked() && !experience.IsUserSelectable())
    BlockingPanel().SetPanelActiveState(true, "Experience not Selectable");
  return {name, fmt::format("{} ({})", name, modelName), model && model->Folder == "Common"};
}

void ExperienceButtonViewModel::Choose(const Entry& entry) {
  const auto experience = std::dynamic_pointer_cast<Experience>(entry);
  // Further clicks are ignored while the linked model is still being fetched.
  if (!experience || choosing_.IsRunning()) return;
  // The routine takes the experience by value, so it stays alive during the wait even if the tile
  // is redrawn.
  if (PreferenceManager::Instance().UsePagedModelListing() || !associatedCADFile_)
    choosing_ = StartRoutine(ChooseWithLinkedModel(experience));
  else
    Browser().TileSelected(associatedCADFile_, experience);
}

// A page of experiences holds little more of their models than the name, so the full record is fetched first.
engine::Routine ExperienceButtonViewModel::ChooseWithLinkedModel(std::shared_ptr<Experience> experience) {
  AcquireCADFileResult model;
  {
    // The enclosing block ends before the result is used, so the indicator is hidden by the time
    // the browser gets the model or shows the error.
    const IndicatorHider shown{&Browser().PagedModeProgressIndicator()};
    shown.indicator->ShowProgressIndeterminate("Acquiring Linked Model...");
    model = co_await ModelRecords::Instance().Acquire(experience->GetLinkedModelGUID(), false, true);
  }
  if (model.CADFile)
    Browser().TileSelected(model.CADFile, experience);
  else
    Browser().ShowError("Error obtaining File", model.Error);
}

}  // namespace brindlow
