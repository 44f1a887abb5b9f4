#pragma once

#include <string>

#include "engine/math/Types.h"

// The text forms of vectors and rotations in package files, web forms and session messages: numbers
// joined by ",", the same in every culture. StringExtensions reads them back.
namespace brindlow::VectorExtensions {

std::string ToFullString(engine::Vec3 vector);  // "1,0.5,-2": 7 significant digits, at most 6 decimals

// The rotation matrix of angles in degrees, row by row.
std::string ToMatrix(engine::Vec3 angles);

// For people: "X: 1.23, Y: 2.00, Z: -3.00".
std::string ToDisplayString(engine::Vec3 vector, int decimalPlaces);

engine::Vec3 Abs(engine::Vec3 vector);
bool IsCloseTo(engine::Vec3 a, engine::Vec3 b);

}  // namespace brindlow::VectorExtensions
