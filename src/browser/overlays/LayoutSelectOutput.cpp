/*
 * Fills an overlay with a model's thumbnail and a row for each output that the user can select.
 * ShowModel draws the model and returns its outputs in the base class's general list type;
 * ShowRows binds each element of such a list to a row, together with the current model.
 */
#include "browser/overlays/LayoutSelectOutput.h"

#include "browser/overlays/OutputDisplayButton.h"
#include "browser/tiles/ListingPicture.h"
#include "engine/data/Fields.h"
#include "engine/ui/Sprite.h"
#include "web/records/AdditionalFileKinds.h"

namespace brindlow {

COMPONENT(LayoutSelectOutput, BASE(AdditionalFilesOverlay), FIELD(modelThumbnail_).Required(),
          FIELD(loadDefaultBlockingPanel_).Required())

AdditionalFilesOverlay::AdditionalFiles LayoutSelectOutput::ShowModel(const std::shared_ptr<CADFile>& file) {
  modelThumbnail_->ShowThumbnail(file, engine::Sprite::Icon("cube-outline"));
  if (!file) return {};
  loadDefaultBlockingPanel_->BlockIfLoadedAsScenery(file->Id);
  const auto outputs = AdditionalFileKinds::GetUserSelectableOutputs(file->Outputs);
  return {outputs.begin(), outputs.end()};
}

void LayoutSelectOutput::ShowRows(engine::Template& rowTemplate, engine::SceneObject& parent,
                                  const AdditionalFiles& files) {
  rows_.Show(rowTemplate, parent, files.size(), [&](OutputDisplayButton& row, size_t i) {
    // The cast is unchecked, so it needs a list that holds nothing but outputs, which is what
    // ShowModel returns.
    row.DisplayOutput(this, std::static_pointer_cast<Output>(files[i]), CurrentCADFile());
  });
}

}  // namespace brindlow
