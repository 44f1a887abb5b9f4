// The plain types of the arguments of a session's calls.
#pragma once

#include <string>
#include <vector>

#include "engine/net/Nullable.h"

namespace brindlow {

enum class ExperienceType : int;  // web/ExperienceLoading.h

using NetworkString = std::string;  // in a variable, a record or an array: never absent
using TextArgument = engine::Nullable<std::string>;
template <class T>
using ArrayArgument = engine::Nullable<std::vector<T>>;

}  // namespace brindlow
