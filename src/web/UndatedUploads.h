#pragma once

#include <cstdint>

#include "engine/data/DateTime.h"
#include "engine/data/Guid.h"

namespace brindlow {

// The uploads of this run whose date is not known, because the platform could not be asked right after. The next save
// recognises the listed copy by them, instead of taking it for somebody else's. Any thread.
class UndatedUploads {
 public:
  // `opened` is the date of the copy that was replaced, which the open one keeps.
  static void Add(engine::Guid id, const engine::DateTime& opened, size_t bytes);
  static void Forget(engine::Guid id);  // a later one's date is known
  static bool Has(engine::Guid id, const engine::DateTime& opened, int64_t bytes);
};

}  // namespace brindlow
