#pragma once

#include "ModelMaker.h"

namespace samples {

// A two-stage gear unit with its motor on a frame, 1 m wide. Its origin is on the floor below the input
// shaft; the output shaft points to -z. Gives the name of the part that holds it all.
std::string AddGearDrive(ModelMaker& model);

ModelDescription Gearbox();

}  // namespace samples
