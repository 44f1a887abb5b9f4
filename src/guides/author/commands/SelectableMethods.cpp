/*
 * Casts the object at run time to the selectable interface and passes the requirement on; an
 * object of another kind is left unchanged and its name is logged.
 */
#include "guides/author/commands/SelectableMethods.h"

#include "engine/core/Log.h"
#include "guides/objects/GuidesObject.h"
#include "guides/objects/IGuideSelectable.h"

using namespace engine;

namespace brindlow {

void SelectableMethods::SetSelectionRequirement(GuidesObject& object, bool isRequired) {
  if (auto* selectable = dynamic_cast<IGuideSelectable*>(&object))
    selectable->SetSelectionRequirement(isRequired, true);
  else
    Log::Error("You can't set a selection requirement on {} as it is not a selectable object.", object.Name());
}

}  // namespace brindlow
