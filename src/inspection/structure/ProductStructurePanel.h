#pragma once

#include <vector>

#include "ui/panels/BasePanelBehaviour.h"

namespace engine {
class Toggle;
class UiImage;
}  // namespace engine

namespace brindlow {

class CADAssembly;
class CADNode;
class ModelListingOverlay;
class ProductStructureColorPicker;
class ProductStructureOverlay;

// The panel that shows what is loaded: the list of a layout's models, or the tree of one model. It follows the
// AssemblyDictionary by itself.
class ProductStructurePanel : public BasePanelBehaviour {
  RECORD(ProductStructurePanel);

 public:
  static inline engine::Ref<ProductStructurePanel> Instance;
  static inline engine::Event<CADNode&> NodeSelected;  // by a click on its row

  void Initialise();  // once; hides the panel
  void ShowModelListing();
  void ShowInfoForAssembly(CADAssembly& assembly);
  void EnsureNodeIsVisible(CADNode& node);
  void ResetPanel();  // outside a layout to the model's tree, else to the listing
  void ClearPanel(bool forceClearModels);
  ProductStructureOverlay& Tree() const { return *productStructureOverlay_; }
  ModelListingOverlay& Listing() const { return *modelListingOverlay_; }

  // Whether this user may hide, outline and lock: alone, or as a session's presenter.
  bool HostState() const { return isHost_; }

  // The picker previews its colour on the nodes, and shares it when it closes. With `switchesOn` a change of colour
  // also outlines them.
  struct OutlineEdit {
    std::vector<engine::Ref<CADNode>> nodes;
    engine::Color initial;
    bool switchesOn = false;
  };
  void EditOutlineColour(OutlineEdit edit, const engine::SceneObject& row);
  static void SetOutlined(CADNode& node, bool isOn);  // by hand, and shared
  void CloseColourPicker();
  void DefaultColorPickerPressed();
  void OnSeeThroughToggled(bool isOn);

 protected:
  void OnStart() override { Initialise(); }
  void OnDisable() override;

 private:
  void AddModelButton(CADAssembly& assembly);
  void RemoveModelButton(CADAssembly& assembly);
  void OnMenuModeChanged(InteractionMenuMode mode);
  void UpdateHostState();
  void OnPreferenceManagerChanged();
  void HideDefaultColorPicker(bool panelCloseButtonPressed);
  void ShowDefaultColour();
  void ShowHideMode();

  engine::Ref<ModelListingOverlay> modelListingOverlay_;
  engine::Ref<ProductStructureOverlay> productStructureOverlay_;
  engine::Ref<ProductStructureColorPicker> colorPicker_;
  engine::Ref<engine::SceneObject> defaultColorPickerButton_;
  engine::Ref<engine::UiImage> defaultColorPickerImage_;
  engine::Ref<engine::Toggle> seeThroughToggle_;
  bool isInCollaboration_ = false;
  bool isHost_ = true;
};

}  // namespace brindlow
