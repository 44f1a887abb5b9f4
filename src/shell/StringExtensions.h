#pragma once

#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/Types.h"

namespace brindlow::StringExtensions {

// Numbers, vectors, rotations and colours -------------------------------------------------------
// Readers of the texts that VectorExtensions and ColorExtensions write. They never fail: text of
// another shape gives the default, and a part that is no number counts as 0.

float ToFloat(std::string_view data);
float ToFloat01(std::string_view data);  // 0 when outside 0..1
int ToInt(std::string_view data);
std::vector<int> ToInts(std::string_view data);                     // parted by ","
std::vector<float> ToFloats(std::string_view data);                 // parted by every single "," and " "
engine::Vec3 ToVector3(std::string_view data);                      // "1,2,3" or "(1,2,3)"; else zero
engine::Vec3 ToLHVector3(std::string_view data);                    // written right-handed: z is negated
engine::Vec3 ToEuler(std::string_view matrix);                      // degrees, from VectorExtensions::ToMatrix
engine::Mat4 ToMatrix(std::string_view matrix, bool isTransposed);  // from twelve numbers; else identity
std::array<float, 16> To4x4Matrix(std::string_view data);
engine::Quat MatrixToQuaternion(std::string_view csvMatrix);  // from sixteen right-handed numbers
engine::Quat ToQuaternion(std::string_view qString);          // x, y, z, w
engine::Color ToColor(std::string_view colourString);         // else white

// Text ------------------------------------------------------------------------------------------

std::string EmailName(std::string_view email);      // "ann" of "ann@site"
std::string EmailLocation(std::string_view email);  // "site"
bool IsValidFileName(std::string_view fileName);
bool IsValidFilePathName(std::string_view filePathName);  // a folder and a file name, both valid
std::string RemoveWhitespace(std::string_view text);      // of every script, and zero-width spaces
std::string RemoveNewLine(std::string_view text);         // "\r\n" only
std::string FirstCharToUpper(std::string_view input);
std::string ToLowerCase(std::string_view text);  // of every script
std::string ReplaceFirst(std::string_view text, std::string_view search, std::string_view replace);
std::vector<std::string> ChunksUpto(std::string_view text, int maxChunkSize);  // in characters

}  // namespace brindlow::StringExtensions
