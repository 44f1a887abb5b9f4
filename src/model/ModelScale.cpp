/*
 * Looks up metres per model unit: objects in the main assembly's tree take its file's scale; for
 * others the search climbs from the object itself, and the nearest instance that knows a scale
 * wins.
 */
#include "model/ModelScale.h"

#include "model/ILayoutModelInstance.h"
#include "model/tree/AssemblyManager.h"
#include "web/records/CADFile.h"

namespace brindlow {

float TransformExtensions::GetModelScale(const engine::SceneObject* modelChild) {
  const AssemblyManager& main = AssemblyManager::Instance();
  if (main.Root() && main.CadFile() && modelChild->IsSelfOrBelow(main.Root())) return main.CadFile()->UnitScale;
  for (const engine::SceneObject* object = modelChild; object; object = object->Parent())
    if (const auto* instance = object->Get<ILayoutModelInstance>())
      if (const std::optional<float> scale = instance->ModelUnitScale()) return *scale;
  return 0.001f;
}

}  // namespace brindlow
