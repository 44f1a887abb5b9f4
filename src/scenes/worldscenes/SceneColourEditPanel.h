#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "scenes/worldscenes/SceneColoursManager.h"

namespace engine {
class ColorPicker;
class UiImage;
}  // namespace engine

namespace brindlow {

class SceneSelectionPanel;

// The page on which a custom colour preset is made, changed or deleted. It works on a copy until that is applied.
class SceneColourEditPanel : public engine::Component {
  RECORD(SceneColourEditPanel);

 public:
  enum class EditingMode { EditPreExisting, CreatingNew, None };

  void EditPreExistingColoursDefinition(SceneColours colours);
  void CreateNewColoursDefinition();

  void OnGridColorChanged(engine::Color colour);
  void OnBaseColorChanged(engine::Color colour);
  void OnApplyChangesButtonPressed();
  void OnDiscardChangesButtonPressed() { Close(); }
  void OnDeleteColourDefinitionButtonPressed();  // a preset that is still being created is discarded

 private:
  void Open(EditingMode mode, SceneColours edited);
  void Close();
  void SetColourPickersFromColourDef();
  void UpdatePreviewImageElements();

  engine::Ref<SceneSelectionPanel> sceneSelectionPanel_;
  engine::Ref<engine::UiImage> gridColorPreviewImage_, baseColorPreviewImage_;
  engine::Ref<engine::ColorPicker> gridColorPicker_, baseColorPicker_;
  engine::Ref<engine::SceneObject> deleteButton_;
  EditingMode currentEditMode_ = EditingMode::None;
  SceneColours currentColoursDef_;
  SceneColoursDefinition modifiedColoursDef_;
};

}  // namespace brindlow
