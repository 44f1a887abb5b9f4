#include "layoutmodel/components/LayoutModelInstance.h"

#include "layoutmodel/components/Hierarchy.h"
#include "web/records/CADFile.h"

namespace brindlow {

using engine::SceneObject;

std::optional<float> LayoutModelInstance::ModelUnitScale() const {
  const std::shared_ptr<CADFile> file = GetCADFile();
  return file ? std::optional(file->UnitScale) : std::nullopt;
}

SceneObject* LayoutModelInstance::GetMeshByName(std::span<const std::string_view> meshPath) const {
  if (meshPath.empty()) return nullptr;
  // Two instances of one model contain the same names. While the path matches this instance's own ancestors, follow
  // those, so that the search stays in this instance.
  std::vector<SceneObject*> line{&Owner()};
  while (line.back()->Name() != meshPath.front()) {
    if (!line.back()->Parent()) return nullptr;
    line.push_back(line.back()->Parent());
  }
  size_t followed = 1;
  while (followed < meshPath.size() && line.size() > 1 && line[line.size() - 2]->Name() == meshPath[followed]) {
    line.pop_back();
    ++followed;
  }
  return Hierarchy::Descend(line.back(), meshPath.subspan(followed));
}

SceneObject* LayoutModelInstance::GetMeshByName(std::string_view fullPath) const {
  return GetMeshByName(Hierarchy::SplitPath(fullPath));
}

}  // namespace brindlow
