#pragma once

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "engine/data/Record.h"
#include "shell/IUnsavedWorkDialog.h"

namespace engine {
class UiText;
}

namespace brindlow {

// Something that is unsaved, in the dialog before leaving.
class UnsavedWorkRow : public engine::Component {
  RECORD(UnsavedWorkRow);

 public:
  void SetItem(const UnsavedItem& item);

 private:
  engine::Ref<engine::UiText> nameText_, detailsText_;
};

}  // namespace brindlow
