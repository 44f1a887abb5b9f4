#pragma once

#include "engine/core/Component.h"
#include "engine/data/Record.h"
#include "engine/ui/UiText.h"
#include "scenes/graphics/GraphicsSettingsPresetHelper.h"

namespace brindlow {

// A row of the pending changes: the option, its old value and its new one.
class PendingChangeEntryUI : public engine::Component {
  RECORD(PendingChangeEntryUI);

 public:
  void SetUI(const PendingChangeEntry& entry);

 private:
  engine::Ref<engine::UiText> propertyNameText_, fromText_, toText_;
};

}  // namespace brindlow
