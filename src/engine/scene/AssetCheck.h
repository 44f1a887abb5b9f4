#pragma once

#include "engine/scene/Issues.h"

namespace engine {

// Looks through every authored file below assets/ and tells what is wrong, with file and line: XML that
// can't be read, unknown classes, templates, fields and operations, values that don't fit, references
// and asset names that lead nowhere, required fields that nobody set. Needs a World, but no display.
class AssetCheck {
 public:
  static Issues Run();

 private:
  static void CheckTemplates(Issues& issues);
  static void CheckScenes(Issues& issues);
  static void CheckOtherFiles(Issues& issues);
};

}  // namespace engine
