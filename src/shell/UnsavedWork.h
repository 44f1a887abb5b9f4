#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/Ref.h"
#include "engine/core/Routine.h"
#include "shell/IUnsavedWorkDialog.h"

namespace brindlow {

struct SaveOutcome {
  bool isSaved = false;
  std::string reason;  // of a failure, for the user; empty when they have cancelled the save
};

// Knows all that would be lost by leaving. Whoever can hold unsaved work registers it here, and every way out goes
// through Leave: out of a layout, guide or session, to another model, out of the presenter's role and the program. Main
// thread.
class UnsavedWork {
 public:
  enum class WayOut {
    Closing,      // what is open is closed
    HandingOver,  // it stays open, and another user presents it
  };
  enum class SaveAs { Overwrite, New };

  struct Keeper {
    std::function<std::optional<UnsavedItem>(WayOut)> find;  // none: this way out loses nothing
    std::function<engine::Task<SaveOutcome>(SaveAs)> save;   // leaves it to the dialog to tell of a failure
    std::function<void()> drop;                              // what giving it up takes; may be empty
  };

  static UnsavedWork& Instance();

  engine::Event<> Leaving;  // the user leaves now; edits still reach the others of a session

  // Until the owner's end. Keepers save in the order of their registration, each if it still has unsaved work by then.
  void Register(engine::Object* owner, Keeper keeper);
  std::vector<UnsavedItem> Find(WayOut wayOut = WayOut::Closing) const;

  // Runs `leave` at once if nothing is unsaved or being saved. Else waits for what is being saved, asks about the rest,
  // and runs it when all is saved or given up, or `stay` when the user cancels. After a failed save the question comes
  // with the reason. Takes the place of an earlier call that still waits, asks or saves.
  void Leave(std::function<void()> leave, std::function<void()> stay = nullptr, WayOut wayOut = WayOut::Closing);
  // The user works on. Until then, what they have saved or given up to leave isn't asked about again: in a session it
  // is still open behind the model browser.
  void Resume();

  // Has the program end through Leave. Where nobody can be asked, as after a signal, nothing more is saved, but what is
  // being saved still gets to its end.
  void GuardProgram();
  // Ends the program as soon as no save is running.
  static void QuitAfterSaves();

 private:
  struct Entry {
    engine::Ref<engine::Object> owner;
    Keeper keeper;
    bool isSettled = false;  // saved or given up, see Resume
  };
  struct Order {
    std::function<void()> leave, stay;
    WayOut wayOut = WayOut::Closing;
  };
  using Entries = std::vector<std::shared_ptr<Entry>>;

  Entries FindEntries(WayOut wayOut) const;
  engine::Routine Settle();
  engine::Task<std::string> SaveAll(SaveAs saveAs);  // gives the reason of a failure
  void Drop(const Entries& entries);
  void Finish(std::function<void()> Order::*action);

  Entries entries_;
  Order order_;
  std::optional<IUnsavedWorkDialog::Answer> answer_;  // none while the question is open
  std::string failure_;                               // of a save, which the user doesn't know of yet
  engine::RoutineHandle settling_;
};

}  // namespace brindlow
