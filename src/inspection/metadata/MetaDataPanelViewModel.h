/*
 * Declares the panel that shows a part's metadata as category and item rows, together with the
 * controls for the "Info" mode and the filter. Showing a part takes two steps: ShowPanel receives
 * the part's name and the manager, and the outcome arrives separately through DisplayData,
 * ShowError or ShowNoPart.
 */
#pragma once

#include "inspection/metadata/CategoryRows.h"
#include "inspection/metadata/MetaDataRows.h"
#include "shell/IMetaDataPanel.h"
#include "ui/panels/BasePanelBehaviour.h"
#include "web/records/ItemData.h"

namespace engine {
// Forward declarations are enough here, because the header holds these types only through Ref.
class ScrollView;
class Toggle;
}  // namespace engine

namespace brindlow {

// Callers that use members of the object returned by FilteringPanel need the header of its class
// themselves.
class MetaDataFilteringPanel;
class MetaDataManager;

// The panel that lists what the platform knows of a part, and switches the "Info" mode in which parts are picked.
class MetaDataPanelViewModel : public BasePanelBehaviour, public IMetaDataPanel {
  RECORD(MetaDataPanelViewModel);
  static inline engine::Ref<MetaDataPanelViewModel> Instance;

  void Initialise();
  // Dereferences without a check, so metaDataFilteringPanel_ must be set before the first call.
  MetaDataFilteringPanel& FilteringPanel() const { return *metaDataFilteringPanel_; }
  bool WasClosed() const { return wasClosed_; }  // since it was opened for a part

  using BasePanelBehaviour::ShowPanel;
  // This overload would hide the ShowPanel of the base class, hence the using declaration before
  // it.
  void ShowPanel(const std::string& name, MetaDataManager& manager);  // waiting for that part's data
  void DisplayData(const ItemData& data);
  void ShowError(const std::string& error);
  void ShowNoPart();
  void ClearMetaData() override;  // and the filter
  void MinimisePanel() override;

  void SetMetaDataEnabled(bool isOn);
  void OnFilteringButtonPressed();
  void EstablishActionGroupLinking(const std::string& key);
  void DisbandActionGroupLinking(const std::string& key);

 protected:
  void OnUpdate() override;

 private:
  void FindPlace();
  void BringIntoView();
  void ShowStatus(const std::string& title, const std::string& message);
  void OnMenuModeChanged(InteractionMenuMode mode);
  void ToggleMetaDataOnPointer(bool isPointerOn);

  engine::Ref<engine::UiText> nameText_, noMetaDataMessage_;
  engine::Ref<engine::SceneObject> notInInfoModeMessagePanel_, metaDataFilteringButton_;
  engine::Ref<InteractionMenuToggle> interactionMenuToggle_;
  engine::Ref<engine::Toggle> metaDataSearchToggle_;
  engine::Ref<engine::ScrollView> list_;
  std::shared_ptr<engine::Template> categoryRowTemplate_, itemRowTemplate_;
  engine::Ref<MetaDataFilteringPanel> metaDataFilteringPanel_;

  CategoryRows<CategoryPanelViewModel, ItemPanelViewModel> rows_;
  engine::Ref<MetaDataManager> metaDataManager_;
  std::string name_;
  bool hasValidMetadataRequest_ = false;
  bool wasClosed_ = false;
};

}  // namespace brindlow
