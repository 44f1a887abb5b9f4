#pragma once

#include <memory>
#include <vector>

#include "engine/data/Record.h"
#include "engine/ui/PointerEvent.h"
#include "model/outline/ScopedOutline.h"
#include "model/tree/CADAssembly.h"

namespace engine {
class CanvasGroup;
class UiText;
class UiTexture;
}  // namespace engine

namespace brindlow {

class ButtonBehaviour;
class ModelListingOverlay;
class OutlineToggle;
class ThreeStateToggleHandler;

// An entry of the model listing. While a ray rests on it, its model is outlined.
class ProductStructurePanelModelButton : public engine::Component,
                                         public engine::IPointerEnterHandler,
                                         public engine::IPointerExitHandler {
  RECORD(ProductStructurePanelModelButton);

 public:
  using Models = std::vector<engine::Ref<CADAssembly>>;

  void UpdateButton(ModelListingOverlay& listing, const Models& models);  // one model, or the members of a group
  CADAssembly* Assembly() const { return models_.empty() ? nullptr : models_.front().Get(); }

  void OnButtonPressed();
  void OnOutlineToggled(bool isOn);
  void OnEditColorButtonPressed();
  void OnLockToggleValueChanged(bool);  // locks what is not locked yet; when all are, unlocks them
  void OnManipulationBoxButtonPressed();
  void OnPointerEnter(const engine::PointerEvent&) override;
  void OnPointerExit(const engine::PointerEvent&) override { hovered_.clear(); }

 protected:
  struct Locks {
    std::vector<int> locked, unlocked;  // instance ids; sceneries are in neither
  };

  void OnDisable() override { hovered_.clear(); }
  virtual void Open(ModelListingOverlay& listing, CADAssembly& first);
  virtual void ShowMembers(const Locks& locks, size_t memberCount);
  void ShowLock(int state, bool isUsable, const std::string& tooltip);

 private:
  std::vector<engine::Ref<CADNode>> TopNodes() const;
  Locks CountLocks() const;
  engine::Color GetHighlightColor() const;  // white for a group of several colours
  void UpdateHighlightState();

  engine::Ref<engine::UiTexture> image_;
  engine::Ref<engine::UiText> nameText_;
  engine::Ref<OutlineToggle> outlineToggle_;
  engine::Ref<ThreeStateToggleHandler> lockToggle_;
  engine::Ref<ButtonBehaviour> manipulationBoxButtonBehaviour_;
  engine::Ref<engine::CanvasGroup> hostControlsCanvasGroup_;

  engine::Ref<ModelListingOverlay> listing_;
  Models models_;
  std::vector<ScopedOutline> hovered_;
};

// The entry of all models that come from one model file. It acts on all of them, and opens the list of them.
class ProductStructurePanelModelGroupButton : public ProductStructurePanelModelButton {
  RECORD(ProductStructurePanelModelGroupButton);

 protected:
  void Open(ModelListingOverlay& listing, CADAssembly& first) override;
  void ShowMembers(const Locks& locks, size_t memberCount) override;

 private:
  engine::Ref<engine::UiText> groupCount_;
};

}  // namespace brindlow
