/*
 * Holds what the tiles of a browser's grid have in common. SetFile resets the shared widgets, lets
 * the subclass draw the entry and then applies the Description it returns. OnSelect sends a folder
 * to the browser and other entries to the subclass's Choose. A browser must be linked before
 * SetFile, even to empty the tile, because SetFile asks it for its menu type.
 */
#include "browser/tiles/ListingTile.h"

#include "browser/listing/ListedName.h"
#include "browser/SelectModelViewModel.h"
#include "engine/data/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/UiInput.h"
#include "engine/ui/UiText.h"
#include "ui/tooltips/TooltipManager.h"

namespace brindlow {

FIELDS(ListingTile, FIELD(picture_).Required(), FIELD(blockingPanel_).Required(),
       FIELD(cachedIndicatorButton_).Required(), FIELD(commonIcon_).Required(), FIELD(canDownloadToCache_),
       METHOD(OnSelect))

void ListingTile::SetLinkedSelectModelViewModel(SelectModelViewModel* browser) {
  // Subscribes only while no browser is linked yet, so linking again doesn't make OnDeleted run
  // twice for one deletion.
  if (!linkedSelectModelVM_) cachedIndicatorButton_->Deleted.Add(this, &ListingTile::OnDeleted);
  linkedSelectModelVM_ = browser;
}

SelectModelViewModel& ListingTile::Browser() const {
  return *linkedSelectModelVM_;
}

void ListingTile::SetFile(Entry entry) {
  // Drawing the same entry again leaves its tooltip and a click in progress alone.
  if (entry != entry_) {
    HideTooltip();
    engine::UiInput::Get().CancelClick(Owner());  // also on its cache button, which would delete another file
  }
  entry_ = std::move(entry);
  if (!entry_) picture_->ShowIcon(nullptr);
  // Lifted before Draw, which may block the tile for the new entry; afterwards this would undo
  // that.
  blockingPanel_->SetPanelActiveState(false, "");
  const Description description = Draw(entry_);
  Owner().SetName(entry_ ? description.name : "Empty tile");
  tipText_ = description.tip;
  commonIcon_->SetActive(description.isCommon);
  // Passing null hides the cache button. Only in the main browser does it also follow downloads
  // that were begun earlier.
  cachedIndicatorButton_->SetRecord(canDownloadToCache_ && description.isOnPlatform ? entry_ : nullptr,
                                    Browser().SelectModelMenuType() == BrowserMenuType::Main);
  SetInteractable(entry_ != nullptr);
  Owner().SetActive(entry_ != nullptr);
}

void ListingTile::SetInteractable(bool isInteractable) {
  Owner().Get<engine::Button>()->SetInteractable(isInteractable);
}

void ListingTile::OnSelect() {
  HideTooltip();
  const Entry entry = entry_;  // choosing may redraw this tile
  // The panel is tested here too, so a call that doesn't come through the pointer can't choose a
  // blocked entry.
  if (!entry || IsBlocked()) return;
  if (const auto folder = std::dynamic_pointer_cast<ProjectFolder>(entry))
    Browser().ProjectTileSelected(folder);
  else
    Choose(entry);
}

void ListingTile::OnDeleted() {
  // Only a listing limited to cached files loses an entry through the deletion; elsewhere the
  // button has already updated itself.
  if (Browser().ShowCachedFilesOnly()) Browser().RefreshModelData();
}

void ListingTile::OnPointerEnter(const engine::PointerEvent&) {
  showsTooltip_ = TooltipManager::Instance && Owner().Get<engine::Button>()->IsInteractable();
  if (showsTooltip_) TooltipManager::Instance->ShowTooltip(tipText_, "", Owner().Get<engine::RectTransform>());
}

void ListingTile::OnPointerExit(const engine::PointerEvent&) {
  HideTooltip();
}

void ListingTile::HideTooltip() {
  // Only the tile that opened the tooltip closes it. The flag is cleared in the same step, so
  // repeated calls do nothing, and one tile leaving can't hide another's tooltip.
  if (std::exchange(showsTooltip_, false) && TooltipManager::Instance) TooltipManager::Instance->HideTooltip();
}

void ListingTile::ShowText(engine::UiText& label, const std::string& text) {
  label.SetText(text);
  label.Owner().SetActive(!text.empty());
}

std::string ListingTile::FolderTip(const ProjectFolder& folder, std::string_view noun) {
  const std::string items = CountText(folder.SelectableCount(), noun);
  // Without subfolders the folder part is left out, so 0 folders and 3 items give just the item
  // count.
  return folder.FoldersCount() > 0 ? CountText(folder.FoldersCount(), "Folder") + ", " + items : items;
}

}  // namespace brindlow
