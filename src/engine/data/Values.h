// For this folder and engine/scene: single values as texts, and copies of any value.
#pragma once

#include <string>
#include <string_view>

#include "engine/data/FieldType.h"

namespace engine {

// Numbers, enumerations, texts, coded values, vectors ("1 2 3") and lists of them ("1 2 3"). False,
// with the value as it was, when the text doesn't fit or the type has no text.
bool ReadText(const FieldType& type, void* value, std::string_view text);
void WriteText(const FieldType& type, const void* value, std::string& text);

// A text, list or holder without content, a zero.
bool IsEmpty(const FieldType& type, const void* value);

// The type's name in messages: "whole number", "date".
std::string_view Describe(const FieldType& type);

}  // namespace engine
