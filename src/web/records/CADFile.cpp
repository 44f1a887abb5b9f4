/*
 * Maps a model record to its stored fields, looks things up in its experiences and
 * recommendations, and copies it at two depths. Copy shares the experience objects with the
 * source; Clone starts from Copy, replaces them with its own and links them to the new record. A
 * record that has just been read gets those links from SetExperienceReferences. The list of
 * alternatives holds clones, so it is searched by id and not by pointer.
 */
#include "web/records/CADFile.h"

#include "engine/core/Log.h"
#include "engine/core/Tasks.h"
#include "engine/data/Fields.h"
#include "engine/data/Text.h"
#include "engine/math/Math.h"
#include "engine/render/Texture.h"
#include "shell/StringExtensions.h"
#include "web/records/AdditionalFileKinds.h"

namespace brindlow {

// Members known at run time only, such as UnitScale and AlternativeCADFiles, are not listed and so
// are not stored.
FIELDS(CADFile, FIELD(Id), FIELD(Name), FIELD(Image), FIELD(FileSize), FIELD(GuideId), FIELD(CintooId),
       FIELD(ModifiedDate), FIELD(Experiences).Elem("ArrayOfExperience"),
       FIELD(RendererRecommendations).Elem("ArrayOfRendererRecommendation"),
       FIELD(Outputs).Elem("ArrayOfOutput").Items("Outputs"), FIELD(Folder), FIELD(FolderId), FIELD(ArrBlobSasUrl))

bool CADFile::Equals(const CADFile* other) const {
  if (!other) return false;
  // The whole && is the condition: a posed model and an ordinary one are still compared by id.
  return IsPosedModel && other->IsPosedModel ? Name == other->Name : Id == other->Id;
}

std::shared_ptr<engine::Texture> CADFile::ImageSprite() {
  // A picture that was set earlier wins over Image, and the result is kept, so decoding happens
  // once.
  if (!imageSprite_ && HasImage())
    SetImageSprite(std::make_shared<engine::Texture>(Name, engine::Image::Decode(Image),
                                                     engine::TextureOptions{.wrap = engine::TextureWrap::Clamp}));
  return imageSprite_;
}

// Records may be destroyed on any thread, textures only on the main thread.
void CADFile::SetImageSprite(std::shared_ptr<engine::Texture> picture) {
  // Read before the next statement moves `picture` into the deleter.
  engine::Texture* shown = picture.get();
  // The deleter destroys nothing itself; it holds the real reference. When the last user lets go
  // on another thread, that reference moves into a task, and the texture is released when the main
  // thread is done with it. On the main thread it goes together with the deleter.
  imageSprite_ = {shown, [picture = std::move(picture)](engine::Texture*) mutable {
                    if (!engine::IsMainThread()) engine::OnMainThread([picture = std::move(picture)] {});
                  }};
}

std::optional<std::string> CADFile::GetProperty(std::string_view rendererRecommendationKey) const {
  // The first of several equal names wins. An empty value is returned as such, while nullopt means
  // that the key is missing.
  for (const RendererRecommendation& recommendation : RendererRecommendations)
    if (recommendation.Name == rendererRecommendationKey) return recommendation.Value;
  return std::nullopt;
}

engine::Quat CADFile::AxisRotation() const {
  // A missing recommendation and an empty one both end as "", so ToVector3 is not given an empty
  // text.
  const std::string angles = GetProperty(PROPERTY_ROTATION).value_or("");
  return angles.empty() ? engine::kNoRotation : engine::FromAngles(StringExtensions::ToVector3(angles));
}

bool CADFile::HasAnimationExperience() const {
  return GetExperienceByName("Animation") != nullptr;
}

int CADFile::GetUngroupIndexForCADFile() const {
  for (size_t i = 0; i < Experiences.size(); ++i)
    if (engine::EqualIgnoringCase(Experiences[i]->Name, AdditionalFileKinds::ExpNameUngroup))
      return static_cast<int>(i);
  return -1;
}

std::shared_ptr<Experience> CADFile::GetExperienceByName(std::string_view name) const {
  for (const std::shared_ptr<Experience>& experience : Experiences)
    if (experience->Name == name) return experience;
  return nullptr;
}

std::shared_ptr<Experience> CADFile::GetExperienceByID(engine::Guid id) const {
  for (const std::shared_ptr<Experience>& experience : Experiences)
    if (experience->Id == id) return experience;
  return nullptr;
}

std::shared_ptr<CADFile> CADFile::Copy() const {
  auto copy = std::make_shared<CADFile>();
  copy->Id = Id;
  copy->Name = Name;
  copy->Image = Image;
  copy->FileSize = FileSize;
  copy->ModifiedDate = ModifiedDate;
  // Copies pointers, not experiences: a change made through the copy shows in the source, and the
  // experiences stay linked to the record they had.
  copy->Experiences = Experiences;
  copy->RendererRecommendations = RendererRecommendations;
  copy->Folder = Folder;
  return copy;
}

std::shared_ptr<CADFile> CADFile::Clone() const {
  std::shared_ptr<CADFile> clone = Copy();
  clone->GuideId = GuideId;
  clone->CintooId = CintooId;
  clone->Outputs = Outputs;
  clone->FolderId = FolderId;
  clone->ArrBlobSasUrl = ArrBlobSasUrl;
  // By reference, so that the assignment replaces the pointer in the clone's list and leaves the
  // source's list alone.
  for (std::shared_ptr<Experience>& experience : clone->Experiences)
    experience = std::make_shared<Experience>(*experience);
  for (std::shared_ptr<Output>& output : clone->Outputs) {
    output = std::make_shared<Output>(*output);
    // The copied output still refers to the source's record. After this AssociatedCADFile gives
    // none until a new record is set.
    output->SetAssociatedCADFile(nullptr);
  }
  // Has to follow the loop that replaces the experiences; before it, the source's own experiences
  // would be linked to the clone.
  clone->SetExperienceReferences();
  return clone;
}

void CADFile::SetExperienceReferences() {
  // Self() needs a record that is already owned by a shared_ptr, so this can't run in a
  // constructor.
  for (const std::shared_ptr<Experience>& experience : Experiences) experience->SetAssociatedCADFile(Self());
}

std::string CADFile::ARRUploadType() const {
  return GetProperty(ARR_UPLOAD_TYPE).value_or("");
}

std::shared_ptr<Experience> CADFile::GetFirstLayout() const {
  for (const std::shared_ptr<Experience>& experience : Experiences)
    if (experience->Type == AdditionalFileKinds::ExpNameProductionLayoutLEGACY) return experience;
  engine::Log::Error("No layout associated with model: {}", Name);
  return nullptr;
}

int CADFile::GetAlternativeCADFileIndex(const CADFile& cadFile) const {
  // By id, since the list holds clones whose addresses differ from the record that is asked for.
  for (size_t i = 0; i < AlternativeCADFiles.size(); ++i)
    if (AlternativeCADFiles[i]->Id == cadFile.Id) return static_cast<int>(i);
  return -1;
}

// The list takes a clone, which has no links of its own: records that held each other would never be freed.
void CADFile::AddAlternateCADFile(const std::shared_ptr<CADFile>& cadFile, bool asOriginalCADFile) {
  // Keeps a file from being listed twice, also when a different object with the same id is passed.
  if (AlternateCADFile(*cadFile)) return;
  AlternativeCADFiles.push_back(cadFile->Clone());
  // Passing false ends the exchange after one step: each of the two records then lists a clone of
  // the other.
  if (asOriginalCADFile) cadFile->AddAlternateCADFile(Self(), false);
}

void CADFile::RemoveAlternateCADFile(const std::shared_ptr<CADFile>& cadFile, bool asOriginalCADFile) {
  const int index = GetAlternativeCADFileIndex(*cadFile);
  // Ends the call for both directions: the other record's list is touched only if this one had the
  // entry.
  if (index == -1) return;
  AlternativeCADFiles.erase(AlternativeCADFiles.begin() + index);
  if (asOriginalCADFile) cadFile->RemoveAlternateCADFile(Self(), false);
}

}  // namespace brindlow
