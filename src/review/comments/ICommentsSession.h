#pragma once

#include <string>

#include "engine/core/Ref.h"
#include "engine/net/Transport.h"

namespace brindlow {

// What comments need of the collaborative session.
class ICommentsSession {
 public:
  static inline engine::Ref<ICommentsSession> Instance;
  virtual ~ICommentsSession() = default;

  // Of the local user.
  virtual bool CanWriteComments() const = 0;
  virtual bool CanEditComments() const = 0;  // those of other people too
  virtual bool IsLocalClient(engine::ClientId client) const = 0;

  virtual void NotifyCommentsChanged(bool hasListingChanged) = 0;     // reaches everybody, the sender too
  virtual void SelectComponent(const std::string& instanceName) = 0;  // shared only while this user presents
  virtual std::string SelectedComponent() const = 0;                  // the presenter's
};

}  // namespace brindlow
