#pragma once

#include <string>

#include "engine/core/Ref.h"
#include "engine/core/Routine.h"

namespace brindlow {

// Operations of the running collaborative session that other features use. There is no Instance outside one.
class ISessionControl {
 public:
  static inline engine::Ref<ISessionControl> Instance;
  virtual ~ISessionControl() = default;
  virtual void ExitSession() = 0;
  virtual bool IsTakingOver() const = 0;         // this user has the presenter's role, but is still loading
  virtual bool IsLastPresenterHere() const = 0;  // who then has handed over, and was not lost
  virtual void ForceSaveSession() = 0;
  virtual engine::Task<> AutoSaveCurrentSession() = 0;
  // For who stores something in it on the way out. Gives an error text, empty on success.
  virtual engine::Task<std::string> SaveSession() = 0;
  virtual void TransmitClientPointer(bool isShown) = 0;  // whether the others see this user's pointer
  virtual void RequestState() = 0;                       // asks the server for the state of every channel, anew
  virtual void RepeatLoad() = 0;                         // of what everybody has open, for this user only
};

}  // namespace brindlow
