#pragma once

#include <memory>
#include <string>

#include "browser/tiles/FileCacheStatusIndicatorButton.h"
#include "browser/tiles/FileSelectBlockingPanel.h"
#include "browser/tiles/ListingPicture.h"
#include "web/records/ProjectFolder.h"

namespace brindlow {

class SelectModelViewModel;

// One cell of a browser's grid, on an object with a Button. The object takes the name of the entry that it shows, so
// that scripts find it.
class ListingTile : public engine::Component, public engine::IPointerEnterHandler, public engine::IPointerExitHandler {
  RECORD(ListingTile);

 public:
  using Entry = std::shared_ptr<ModelListingSelectable>;

  void SetLinkedSelectModelViewModel(SelectModelViewModel* browser);
  void SetFile(Entry entry);  // none empties the tile
  void Deactivate() { SetFile(nullptr); }
  const Entry& File() const { return entry_; }
  bool IsCached() const { return cachedIndicatorButton_->IsCached(); }
  bool IsBlocked() const { return blockingPanel_->IsShown(); }
  void SetInteractable(bool isInteractable);

  void OnSelect();  // its button
  void OnPointerEnter(const engine::PointerEvent& event) override;
  void OnPointerExit(const engine::PointerEvent& event) override;

 protected:
  // What every tile shows of its entry, besides the texts of the subclass.
  struct Description {
    std::string name, tip;
    bool isCommon = false;
    bool isOnPlatform = true;  // else there is no file to keep
  };
  // Shows the entry, which may be none, in all the subclass's own widgets.
  virtual Description Draw(const Entry& entry) = 0;
  virtual void Choose(const Entry& entry) = 0;  // what is no folder

  void OnDisable() override { HideTooltip(); }
  SelectModelViewModel& Browser() const;
  ListingPicture& Picture() const { return *picture_; }
  FileSelectBlockingPanel& BlockingPanel() const { return *blockingPanel_; }
  static void ShowText(engine::UiText& label, const std::string& text);              // an empty one hides the label
  static std::string FolderTip(const ProjectFolder& folder, std::string_view noun);  // "2 Folders, 3 Items"

 private:
  void OnDeleted();
  void HideTooltip();

  engine::Ref<ListingPicture> picture_;
  engine::Ref<FileSelectBlockingPanel> blockingPanel_;
  engine::Ref<FileCacheStatusIndicatorButton> cachedIndicatorButton_;
  engine::Ref<engine::SceneObject> commonIcon_;
  bool canDownloadToCache_ = true;

  engine::Ref<SelectModelViewModel> linkedSelectModelVM_;
  Entry entry_;
  std::string tipText_;
  bool showsTooltip_ = false;
};

}  // namespace brindlow
