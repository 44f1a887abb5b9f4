#pragma once

#include <optional>

#include "engine/core/Ref.h"
#include "engine/core/Routine.h"
#include "layoutmodel/package/LayoutSaveInfo.h"

namespace brindlow {

// What a session tells of the layout that its users have open. There is no Instance outside one.
class ISharedLayout {
 public:
  static inline engine::Ref<ISharedLayout> Instance;
  virtual ~ISharedLayout() = default;

  virtual bool HasAnswer() const = 0;  // to ISessionControl::RequestState, with or without a state
  // The stored version that the users' edits were made on, with the platform's date. None until the presenter has it.
  virtual const std::optional<LayoutSaveInfo>& Version() const = 0;

  // The same, as the session's server knows it now. None outside a session.
  static engine::Task<std::optional<LayoutSaveInfo>> AskForVersion();
};

}  // namespace brindlow
