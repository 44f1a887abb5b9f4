#pragma once

namespace brindlow {

class CADNode;
class GuidesObject;

namespace ProductStructureHandler {

// Opens the product structure on the part behind a node or group, or on `node` of an assembly, and selects its row.
void ShowProductStructurePanel(GuidesObject& object, CADNode* node);

}  // namespace ProductStructureHandler
}  // namespace brindlow
