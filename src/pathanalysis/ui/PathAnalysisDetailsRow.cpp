/*
 * Holds the row's shown or hidden flag with its matching sprite, and keeps the current colour in
 * the button's image. The picker starts from that colour and reports back through the virtual
 * methods, where derived rows pass it on to their content.
 */
#include "pathanalysis/ui/PathAnalysisDetailsRow.h"

#include "engine/data/Fields.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/UiImage.h"
#include "pathanalysis/PathAnalysisManager.h"
#include "pathanalysis/ui/PathAnalysisColorPickerPanel.h"
#include "pathanalysis/ui/PathAnalysisPanel.h"

namespace brindlow {

COMPONENT(PathAnalysisDetailsRow, FIELD(pathColorButtonImage_).Required(), FIELD(pathVisualsButtonImage_).Required(),
          FIELD(visualsOffSprite_).Required(), FIELD(visualsOnSprite_).Required(),
          METHOD(OnShowHidePathDisplayButtonPressed), METHOD(OnPathColorButtonPressed))

void PathAnalysisDetailsRow::SetVisible(bool isVisible) {
  linkedContentCurrentlyVisible_ = isVisible;
  pathVisualsButtonImage_->SetSprite(isVisible ? visualsOnSprite_ : visualsOffSprite_);
}

void PathAnalysisDetailsRow::UpdatePathDisplayColor(const engine::Color& colour) {
  pathColorButtonImage_->SetColor(colour);
}

void PathAnalysisDetailsRow::OnPathColorButtonPressed() {
  PathAnalysisManager::Instance->Panel()->ColorPickerPanel()->ShowPanel(pathColorButtonImage_->Color(), this);
}

// Only a count of 1 is singular: 1 gives "1 Object", 0 gives "0 Objects".
std::string ObjectCountText(const PathAnalysisDefinition& definition) {
  const int count = definition.PathDisplayCount();
  return fmt::format("{} Object{}", count, count == 1 ? "" : "s");
}

}  // namespace brindlow
