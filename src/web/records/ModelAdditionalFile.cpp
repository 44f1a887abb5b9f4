/*
 * Defines what experiences and outputs store, whether a user may pick them, and how they find
 * their model without a cycle of owners. An experience holds its model weakly if the model lists
 * it, and strongly otherwise. An output has a record of its own, which MakeCADFile builds;
 * SetAssociatedCADFile remembers it weakly beside a copy, from which AssociatedCADFile can rebuild
 * it.
 */
#include "web/records/ModelAdditionalFile.h"

#include <fmt/format.h>

#include "engine/data/Fields.h"
#include "web/records/AdditionalFileKinds.h"
#include "web/records/CADFile.h"

namespace brindlow {

FIELDS(RendererRecommendation, FIELD(Name).Attr(), FIELD(Value).Attr())
FIELDS(ModelAdditionalFile, FIELD(Id).Attr(), FIELD(Name).Attr(), FIELD(FileSize).Attr(), FIELD(ModifiedDate).Attr())
FIELDS(Experience, BASE(ModelAdditionalFile), FIELD(Description).Attr(), FIELD(Type).Attr(), FIELD(File).Attr(),
       FIELD(FolderId).Attr(), FIELD(RendererRecommendations).Elem("ArrayOfRendererRecommendation"))
FIELDS(Output, BASE(ModelAdditionalFile), FIELD(Type).Attr(),
       FIELD(FileSize).Attr("Size"))  // the platform gives the size by both names

Experience::Experience(engine::Guid id, std::string name, std::string type, engine::DateTime modifiedDate,
                       std::string file)
    : Type(std::move(type)), File(std::move(file)) {
  // Members of the base class can't be set in the initializer list above.
  Id = id;
  Name = std::move(name);
  ModifiedDate = modifiedDate;
}

bool Experience::IsUserSelectable() const {
  using namespace AdditionalFileKinds;
  if (!ExperienceShouldBeShownToUser(Type)) return false;
  // These two go by Name, so they are hidden even when their Type may be shown.
  return !engine::EqualIgnoringCase(Name, ExpNameWaypoints) && !engine::EqualIgnoringCase(Name, ExpNameManikin);
}

void Experience::SetAssociatedCADFile(const std::shared_ptr<CADFile>& file) {
  // Compares addresses, so an equal copy in the list doesn't count. Put the experience into the
  // model's list before calling this, or the strong link below closes a cycle.
  const bool isListed = file && std::ranges::any_of(file->Experiences, [this](auto& e) { return e.get() == this; });
  model_ = file;
  keptModel_ = isListed ? nullptr : file;
}

std::string Experience::ToString() const {
  return fmt::format("EXP (Id={}, Name={}, Description={}, Type={}, File={})", Id.ToText(), Name, Description, Type,
                     File);
}

bool Output::IsUserSelectable() const {
  return !AdditionalFileKinds::OutputShouldBeHiddenFromUser(Type);
}

std::shared_ptr<CADFile> Output::AssociatedCADFile() const {
  std::shared_ptr<CADFile> record = record_.lock();
  // Without the model there is nothing to rebuild for, so the result is then none.
  if (record || baseModel_.expired()) return record;
  record = recordWithoutModel_->Copy();
  // Copy leaves BaseModelCADFile out, so it is restored here.
  record->BaseModelCADFile = baseModel_.lock();
  // Kept weakly, so later callers share this record for as long as someone holds it.
  record_ = record;
  return record;
}

void Output::SetAssociatedCADFile(const std::shared_ptr<CADFile>& file) {
  record_ = file;
  baseModel_ = file ? file->BaseModelCADFile : nullptr;
  // The copy has no BaseModelCADFile, so owning it doesn't keep the model alive through that
  // member.
  recordWithoutModel_ = file ? file->Copy() : nullptr;
}

std::shared_ptr<CADFile> Output::MakeCADFile(const std::shared_ptr<CADFile>& baseModel) const {
  auto record = std::make_shared<CADFile>();
  record->Id = Id;
  record->Name = Name;
  record->ModifiedDate = ModifiedDate;
  record->FileSize = FileSize;
  // Taken from the model, so the output gets the same axis rotation, for example. `baseModel` must
  // not be null.
  record->RendererRecommendations = baseModel->RendererRecommendations;
  record->BaseModelCADFile = baseModel;
  return record;
}

}  // namespace brindlow
