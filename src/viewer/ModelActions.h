#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Guid.h"
#include "engine/data/Record.h"

namespace brindlow {

class ControllerTooltipMessage;
class HideShowManager;
class IGazeRay;
class MeshNodeViewModel;
class MetaDataManager;
class ModelStage;

// What pointers, the left controller and the menu do to the shown model, the same for working alone and for a
// session, where only the presenter hides and paints parts.
class ModelActions : public engine::Component {
  RECORD(ModelActions);

 public:
  // Offers the actions through the ApplicationManager, until this component is destroyed.
  void Install(std::function<void()> showModelSelection);

  // Whether the left controller hides the part that is pointed at (stick clicked up), shows the last one again
  // (down) and shows all (grip).
  void SetHideShow(bool isAvailable);
  void SetHideOverlayDisplay(bool isShown, bool forceSwap);  // the controller's overlay and hints for that
  void HideShowComponentBySceneObject(engine::SceneObject& part, bool hide);

  void ModelSelect(MeshNodeViewModel* part);  // hides it, paints it or shows its data, depending on the mode
  void ModelGazeEnter(MeshNodeViewModel* part, IGazeRay* ray);
  void ModelGazeExit(IGazeRay* ray);
  void ShowMetaData(bool isShowing, engine::Guid id, const std::string& instance);

 protected:
  void OnDestroy() override;

 private:
  void ForgetModel();
  void HidePartNames();
  void BindHideShow();
  void UnbindHideShow();
  void HideComponent();
  void Hide(engine::SceneObject& part);
  void ShowLast();
  void ShowAll();
  void ShowWhetherPartsAreHidden();

  engine::Ref<ModelStage> stage_;
  engine::Ref<HideShowManager> hideShowManager_;
  engine::Ref<MetaDataManager> dataPanelManager_;
  std::shared_ptr<ControllerTooltipMessage> hideShowTooltipMessage_, showAllTooltipMessage_;
  bool hasHideShowEvents_ = false;
};

}  // namespace brindlow
