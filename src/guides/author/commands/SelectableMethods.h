#pragma once

namespace brindlow {

class GuidesObject;

namespace SelectableMethods {

// Whether the operator must point the object out on this step. Logs an error for a kind that can't be selected.
void SetSelectionRequirement(GuidesObject& object, bool isRequired);

}  // namespace SelectableMethods

}  // namespace brindlow
