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

void LayoutSelectOutput::LinkRow(engine::SceneObject& row, const std::shared_ptr<ModelAdditionalFile>& file) {
  row.Get<OutputDisplayButton>()->DisplayOutput(this, std::static_pointer_cast<Output>(file), CurrentCADFile());
}

}  // namespace brindlow
