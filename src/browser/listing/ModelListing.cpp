/*
 * Indexes the platform's models and the experiences found in them, and finds models and their
 * outputs by id. Construction fills everything from files_; afterwards Replace is the one way to
 * change it, and swaps a record in the file list, the indexes and modelsById_ together. Outputs
 * get records of their own that are reachable by id but appear in neither index.
 */
#include "browser/listing/ModelListing.h"

#include "engine/core/Log.h"
#include "web/records/AdditionalFileKinds.h"

namespace brindlow {

namespace {

std::vector<std::shared_ptr<Experience>> ReadExperiencesFromModelFiles(const CADFiles& modelFiles) {
  std::vector<std::shared_ptr<Experience>> experiences;
  for (const std::shared_ptr<CADFile>& model : modelFiles)
    for (const auto& experience : AdditionalFileKinds::GetUserSelectableExperiences(model->Experiences)) {
      // Set before the experience is indexed, as ListingIndex may ask it for its model's folder.
      experience->SetAssociatedCADFile(model);
      experience->FolderId = model->FolderId;
      experiences.push_back(experience);
    }
  return experiences;
}

}  // namespace

// Members are initialized in the order of their declaration: files_ has to stay ahead of the
// indexes, which read it and not the moved-from `files`.
ModelListing::ModelListing(CADFiles files)
    : files_(std::move(files)), models_(files_), experiences_(ReadExperiencesFromModelFiles(files_)) {
  for (const std::shared_ptr<CADFile>& file : files_) {
    modelsById_.emplace(file->Id, file);
    CreateOutputFileReferences(file);
  }
}

void ModelListing::CreateOutputFileReferences(const std::shared_ptr<CADFile>& file) {
  for (const std::shared_ptr<Output>& output : file->Outputs) {
    const std::shared_ptr<CADFile> record = output->MakeCADFile(file);
    record->ModifiedDate = file->ModifiedDate;
    record->FileSize = file->FileSize;
    // The first record under an id stays and a later one is only logged, A being the one kept.
    const auto [known, isNew] = outputsById_.emplace(record->Id, record);
    if (!isNew)
      engine::Log::Warning("Duplicate output file ID found (ID={}, A={}, B={}).", record->Id.ToText(),
                           known->second->Name, record->Name);
  }
}

std::shared_ptr<CADFile> ModelListing::GetModelByID(engine::Guid id) const {
  for (const auto* records : {&modelsById_, &outputsById_})
    if (const auto found = records->find(id); found != records->end()) return found->second;
  return nullptr;
}

bool ModelListing::Replace(const std::shared_ptr<CADFile>& updatedModel) {
  bool isListed = false;
  for (std::shared_ptr<CADFile>& file : files_) {
    if (!file->Equals(updatedModel.get())) continue;
    isListed = true;
    // Holding `old` keeps the replaced record alive while the indexes are searched for it and its
    // experiences by pointer.
    const std::shared_ptr<CADFile> old = std::exchange(file, updatedModel);
    updatedModel->Image = old->Image;
    models_.RemoveIf([&](const ListingIndex::Entry& entry) { return entry.Record == old; });
    experiences_.RemoveIf([&](const ListingIndex::Entry& entry) {
      return std::ranges::any_of(old->Experiences, [&](const auto& experience) { return experience == entry.Record; });
    });
  }
  if (!isListed) return false;
  engine::Log::Warning("Found matching CADFile to overwrite with new information");
  modelsById_[updatedModel->Id] = updatedModel;
  // Added once, after the loop: if two files equal the update, both places in files_ take it but
  // models_ gets a single entry.
  models_.Add(updatedModel);
  for (const auto& experience : ReadExperiencesFromModelFiles({updatedModel})) experiences_.Add(experience);
  return true;
}

}  // namespace brindlow
