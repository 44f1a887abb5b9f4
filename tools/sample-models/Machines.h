#pragma once

#include "ModelMaker.h"

namespace samples {

// What stands in a production hall. Each is added as a part of its name, standing on y = 0 with its front at
// -z, in metres.
void AddMachiningCentre(ModelMaker& model);  // "Machining centre", 3.4 m wide
void AddRobotCell(ModelMaker& model);        // "Robot cell", 4.4 m square with its fence
void AddConveyor(ModelMaker& model);         // "Conveyor", 5 m along x
void AddTankPlant(ModelMaker& model);        // "Tank plant", 5 m wide
void AddPump(ModelMaker& model);             // "Pump", 0.9 m long, on a foot that ends 0.25 m below y = 0
void AddPalletRack(ModelMaker& model);       // "Pallet rack", 2.8 m wide
void AddWorkbench(ModelMaker& model);        // "Workbench", 2 m wide
void AddDesk(ModelMaker& model);             // "Desk", 1.6 m wide
void AddCabinet(ModelMaker& model);          // "Switch cabinet", 0.8 m wide
void AddSafetyFence(ModelMaker& model);      // "Safety fence", 2 m along x
void AddLoadedPallet(ModelMaker& model);     // "Loaded pallet", 1.2 m wide
void AddToolTrolley(ModelMaker& model);      // "Tool trolley", 0.8 m wide

}  // namespace samples
