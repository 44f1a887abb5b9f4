#pragma once

#include <string>

#include "engine/data/DateTime.h"

namespace brindlow {

class ModelListingSelectable;

// How the copy on this computer compares with what the platform lists.
enum class KeptState {
  None,
  Incomplete,  // a layout or guide without all that its package names
  Outdated,    // the platform has a newer one
  Current
};

struct KeptCopy {
  KeptState State = KeptState::None;
  engine::DateTime Date;  // of an outdated copy

  static KeptCopy Of(const ModelListingSelectable& record);
};

// The date of a listed file, "May 22nd 2024, 08:15". With an older copy here, the dates of both.
std::string DateWithKeptCopy(const ModelListingSelectable& record, const engine::DateTime& listed);

}  // namespace brindlow
