/*
 * Finds or makes the file record behind a part of a layout, and makes the layout record for a
 * newly added file. Nothing is stored here: a record made for an output is kept on that output.
 */
#include "layout/editing/LayoutFiles.h"

#include "layoutmodel/library/LibraryManager.h"
#include "layoutmodel/package/PoseText.h"

namespace brindlow::LayoutFiles {

std::shared_ptr<CADFile> OutputOf(const std::shared_ptr<CADFile>& baseModel, engine::Guid outputId) {
  if (!baseModel) return nullptr;
  for (const std::shared_ptr<Output>& output : baseModel->Outputs) {
    if (output->Id != outputId) continue;
    // Repeated requests for one output get the same record, so what is stored on it is shared.
    if (std::shared_ptr<CADFile> known = output->AssociatedCADFile()) return known;
    const std::shared_ptr<CADFile> file = output->MakeCADFile(baseModel);
    output->SetAssociatedCADFile(file);
    return file;
  }
  return nullptr;
}

bool IsScenery(const std::shared_ptr<CADFile>& file) {
  return LibraryManager::Instance->IsSceneryFile(file->BaseModelCADFile ? file->BaseModelCADFile : file);
}

std::shared_ptr<LayoutComponent> NewRecord(const CADFile& file, int instanceId, engine::Vec3 position) {
  auto record = std::make_shared<LayoutComponent>();
  // Being posed counts first: a posed model gets no BaseModelGUID, even if it has a base model.
  if (file.IsPosedModel) {
    record = std::make_shared<LayoutComponentPoseable>();
  } else if (file.BaseModelCADFile) {
    const auto slice = std::make_shared<LayoutComponentSliceFile>();
    slice->BaseModelGUID = file.BaseModelCADFile->Id;
    record = slice;
  }
  record->Name = file.Name;
  record->InstanceID = instanceId;
  record->Type = LayoutComponent::ComponentType::Movable;
  record->Position = PoseText::FromPosition(position);
  // The file's axis rotation is what makes the model stand upright.
  record->Orientation = PoseText::FromRotation(file.AxisRotation());
  record->GUID = file.Id;
  return record;
}

}  // namespace brindlow::LayoutFiles
