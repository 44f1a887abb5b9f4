#pragma once

#include <string_view>

#include "engine/data/DateTime.h"

namespace brindlow {

// The packages that this run has sent in place of a copy and whose date is not known: the platform has not answered, or
// could not be asked right after. The next save recognises the listed copy by them, instead of taking it for somebody
// else's. Any thread.
class UndatedUploads {
 public:
  // `opened` is the date of the copy that was replaced, which the open one keeps.
  static void Add(const engine::DateTime& opened, std::string_view package);
  static void Forget(const engine::DateTime& opened);  // a later one's date is known, or that copy is opened again
  static bool HasAny(const engine::DateTime& opened);
  static bool Has(const engine::DateTime& opened, std::string_view package);
};

}  // namespace brindlow
