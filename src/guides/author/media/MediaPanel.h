#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/Ref.h"
#include "engine/core/Routine.h"
#include "guides/author/media/Thumbnail.h"
#include "guides/author/menu/IHandheldMenuPanel.h"
#include "guides/ui/GuidesBasePanel.h"

namespace engine {
class Button;
class SceneObject;
class Template;
class Toggle;
}  // namespace engine

namespace brindlow {

class AuthorMenu;
class HandheldMenuPanelButton;
class ProgressPanelViewModel;

// The author's library: thumbnails of all that can be put into a step, in six categories.
class MediaPanel : public GuidesBasePanel, public IHandheldMenuPanel {
  RECORD(MediaPanel);

 public:
  enum class ActivePanel { Models, Animated, Media, Shapes, Tools, PointClouds };  // in the order of Thumbnail::Type
  static inline engine::Ref<MediaPanel> Instance;

  void Initialise() override;  // as a guide starts; the first start in Author mode builds the thumbnails
  void PopulateThumbnails();   // once, over several frames
  using GuidesBasePanel::ShowPanel;
  void ShowPanel(ActivePanel panelToShow);
  std::vector<Thumbnail*> GetThumbnailsOfType(Thumbnail::Type thumbType) const;
  void PointCloudCheck();

  engine::Toggle* AssemblyToggle() const { return assemblyToggle_; }
  engine::Toggle* DeleteModeToggle() const { return deleteModeToggle_; }

  void ShowProgressPanel(const std::string& objectName);
  void HideProgressPanel();

  bool IsActive() const override { return Owner().IsActive(); }
  brindlow::AuthorMenu* AuthorMenu() const override { return authorMenu_; }
  brindlow::HandheldMenuPanelButton* HandheldMenuPanelButton() const override { return menuButton_; }
  void SetPanelActiveState(bool active) override;  // either way it ends delete mode

  // No caller yet.
  engine::Toggle* CADPositionToggle() const { return cadPositionToggle_; }
  void SetCADToggleEnabled(bool enabled);

 protected:
  void OnWake() override;
  void OnStart() override;

 private:
  engine::Routine BuildThumbnails();
  engine::Routine AddMediaThumbnail(int mediaIndex);
  Thumbnail& AddThumbnail();
  bool HasThumbnails(Thumbnail::Type type) const { return !GetThumbnailsOfType(type).empty(); }

  engine::Ref<ProgressPanelViewModel> progressPanel_;
  std::vector<engine::Ref<engine::Button>> categoryButtons_;  // by ActivePanel
  engine::Ref<engine::Toggle> assemblyToggle_, cadPositionToggle_, deleteModeToggle_;
  engine::Ref<engine::SceneObject> thumbnailContainer_;
  std::shared_ptr<engine::Template> thumbnailPrefab_;
  engine::Ref<brindlow::AuthorMenu> authorMenu_;
  engine::Ref<brindlow::HandheldMenuPanelButton> menuButton_;
  std::vector<engine::Ref<Thumbnail>> allThumbnails_;
  ActivePanel activePanel_ = ActivePanel::Models;
  bool hasBegunThumbnails_ = false;
};

}  // namespace brindlow
