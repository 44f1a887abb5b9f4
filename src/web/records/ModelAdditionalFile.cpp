#include "web/records/ModelAdditionalFile.h"

#include <fmt/format.h>

#include "engine/data/Fields.h"
#include "web/records/AdditionalFileKinds.h"

namespace brindlow {

FIELDS(RendererRecommendation, FIELD(Name).Attr(), FIELD(Value).Attr())
FIELDS(ModelAdditionalFile, FIELD(Id).Attr(), FIELD(Name).Attr(), FIELD(FileSize).Attr(), FIELD(ModifiedDate).Attr())
FIELDS(Experience, BASE(ModelAdditionalFile), FIELD(Description).Attr(), FIELD(Type).Attr(), FIELD(File).Attr(),
       FIELD(FolderId).Attr(), FIELD(RendererRecommendations).Elem("ArrayOfRendererRecommendation"))
FIELDS(Output, BASE(ModelAdditionalFile), FIELD(Type).Attr(),
       FIELD(FileSize).Attr("Size"))  // the platform gives the size by both names

void ModelAdditionalFile::KeepModel(std::shared_ptr<CADFile> model) {
  AssociatedCADFile = model;
  keptModel_ = std::move(model);
}

Experience::Experience(engine::Guid id, std::string name, std::string type, engine::DateTime modifiedDate,
                       std::string file)
    : Type(std::move(type)), File(std::move(file)) {
  Id = id;
  Name = std::move(name);
  ModifiedDate = modifiedDate;
}

bool Experience::IsUserSelectable() const {
  using namespace AdditionalFileKinds;
  if (!ExperienceShouldBeShownToUser(Type)) return false;
  return !engine::EqualIgnoringCase(Name, ExpNameWaypoints) && !engine::EqualIgnoringCase(Name, ExpNameManikin);
}

std::string Experience::ToString() const {
  return fmt::format("EXP (Id={}, Name={}, Description={}, Type={}, File={})", Id.ToText(), Name, Description, Type,
                     File);
}

bool Output::IsUserSelectable() const {
  return !AdditionalFileKinds::OutputShouldBeHiddenFromUser(Type);
}

}  // namespace brindlow
