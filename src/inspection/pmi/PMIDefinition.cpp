/*
 * Maps the PMI file's parts, views and dimensions to records, cleans the tree and lists it as
 * rows. SanitizeElement has to run before the row methods, since these dereference parts and views
 * without a null check.
 */
#include "inspection/pmi/PMIDefinition.h"

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "shell/StringExtensions.h"

namespace brindlow {

// PMISymbolGroupings has no field, because the groups are built later and not read from the file.
FIELDS(PMIContainer, FIELD(Tag).Attr("tag"), FIELD(Parts).Flat("Part"), FIELD(Views).Flat("View3D"),
       FIELD(Dimensions).Flat("Dimension"))
FIELDS(PMIPart, BASE(PMIContainer), FIELD(ID).Attr("id"), FIELD(Transform).Attr("transform"),
       FIELD(MPartName).Attr("MPARTNAME"), FIELD(RefAssyName).Attr("REFASSYNAME"))
FIELDS(PMIDefinition, BASE(PMIContainer))

void PMIContainer::SetPMIElementRowRecursive(std::vector<PMIListEntry>& rows, int depth) {
  rows.push_back({this, depth});
  for (const auto& part : Parts) part->SetPMIElementRowRecursive(rows, depth + 1);
  for (const auto& group : PMISymbolGroupings) group->SetPMIElementRowRecursive(rows, depth + 1);
}

bool PMIContainer::SanitizeElement() {
  // An element cleans its own content before it is judged, so a part that holds only empty parts
  // goes too.
  const auto isEmpty = [](const auto& element) { return !element || element->SanitizeElement(); };
  std::erase_if(Parts, isEmpty);
  std::erase_if(Views, isEmpty);
  std::erase(Dimensions, nullptr);  // elements marked as nil
  return Parts.empty() && Views.empty() && Dimensions.empty();
}

float PMIPart::Scale() const {
  const glm::mat3 axes(StringExtensions::ToMatrix(Transform, false));
  const float length = glm::length(axes[0]);
  if (!std::isnormal(length)) return 1;
  // A negative determinant means a mirrored transform: axes of -2, 2 and 2 give -8, hence a scale
  // of -2. The size comes from the first axis alone.
  return glm::determinant(axes) < 0 ? -length : length;
}

void PMIDefinition::InitialiseRoot() {
  for (const auto& part : Parts) {
    // Looks only at the definition's direct parts; without a match RootScale keeps its value.
    if (!part || part->ID != 1 || part->Tag != "root_geom") continue;
    RootScale = part->Scale();
    engine::Log::Info("[PMI] Root Scale={}", RootScale);
    return;
  }
}

bool PMIDefinition::SanitizeElement() {
  PMIContainer::SanitizeElement();
  DefinitionSanitized = true;
  // The root never reports itself empty, whatever the base method found.
  return false;
}

void PMIDefinition::SetPMIViewElements(std::vector<PMIListEntry>& rows) {
  rows.push_back({this, 0});
  for (const auto& view : Views) view->SetPMIElementRowRecursive(rows, 1);
}

}  // namespace brindlow
