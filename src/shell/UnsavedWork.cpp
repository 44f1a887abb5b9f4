#include "shell/UnsavedWork.h"

#include "engine/app/Application.h"
#include "engine/core/Log.h"
#include "shell/ApplicationManager.h"
#include "shell/RunningSave.h"

namespace brindlow {

using Answer = IUnsavedWorkDialog::Answer;

namespace {

// Shows what is being saved while it lives. A keeper may show a progress of its own instead.
class Progress {
 public:
  explicit Progress(const std::string& name) : indicator_(ApplicationManager::Instance().ProgressIndicator()) {
    if (indicator_) indicator_->ShowProgress("Saving " + name + "...", nullptr, true);
  }
  ~Progress() {
    if (indicator_) indicator_->SetProgress(1, true);
  }
  Progress(const Progress&) = delete;

 private:
  engine::Ref<IProgressIndicator> indicator_;
};

// Tells whoever is leaving what they wait for, with a way to stay.
class WaitDisplay {
 public:
  ~WaitDisplay() { Hide(); }

  bool WasCancelled() const { return *wasCancelled_; }
  // Another progress may have taken its place. It must not cover a save's question, but shows for a moment, as that
  // brings the dialogs into view.
  void Update() {
    if (RunningSave::IsAsking() && !text_.empty()) return Hide();
    const engine::Ref<IProgressIndicator> indicator = ApplicationManager::Instance().ProgressIndicator();
    if (!indicator || (indicator == indicator_ && indicator->Message() == text_)) return;
    indicator_ = indicator;
    text_ = "Saving " + RunningSave::Name() + " before you leave. Cancel to stay.";
    indicator->ShowProgress(
        text_, [wasCancelled = wasCancelled_] { *wasCancelled = true; }, true);
  }

 private:
  void Hide() {
    if (const auto indicator = std::exchange(indicator_, nullptr)) indicator->SetProgress(1, true);
  }

  engine::Ref<IProgressIndicator> indicator_;  // while it shows
  std::string text_;
  const std::shared_ptr<bool> wasCancelled_ = std::make_shared<bool>(false);
};

// Whoever hands over stays, and so do their saves.
bool MustWait(UnsavedWork::WayOut wayOut) {
  return wayOut == UnsavedWork::WayOut::Closing && (RunningSave::IsAny() || RunningSave::IsAsking());
}

// False if the user would rather stay. `failure` becomes that of a save that has ended meanwhile, if there is one.
engine::Task<bool> AwaitSaves(UnsavedWork::WayOut wayOut, std::string& failure) {
  const RunningSave::Wait wait(failure);
  WaitDisplay display;
  while (MustWait(wayOut) && !display.WasCancelled()) {
    display.Update();
    co_await engine::NextFrame();
  }
  co_return !display.WasCancelled();
}

engine::Routine QuitWhenSaved() {
  RunningSave::SetMayAsk(false);
  while (RunningSave::IsAny()) co_await engine::NextFrame();
  ApplicationManager::Instance().Exiting();
  engine::Application::Get().Quit();
}

}  // namespace

UnsavedWork& UnsavedWork::Instance() {
  static UnsavedWork instance;
  return instance;
}

void UnsavedWork::Register(engine::Object* owner, Keeper keeper) {
  std::erase_if(entries_, [](const auto& entry) { return !entry->owner; });
  entries_.push_back(std::make_shared<Entry>(Entry{owner, std::move(keeper)}));
}

UnsavedWork::Entries UnsavedWork::FindEntries(WayOut wayOut) const {
  Entries found;
  for (const auto& entry : entries_)
    if (entry->owner && !entry->isSettled && entry->keeper.find(wayOut)) found.push_back(entry);
  return found;
}

std::vector<UnsavedItem> UnsavedWork::Find(WayOut wayOut) const {
  std::vector<UnsavedItem> items;
  for (const auto& entry : FindEntries(wayOut)) items.push_back(*entry->keeper.find(wayOut));
  return items;
}

// Leaving ---------------------------------------------------------------------------------------------

void UnsavedWork::Leave(std::function<void()> leave, std::function<void()> stay, WayOut wayOut) {
  const Order replaced = std::exchange(order_, {std::move(leave), std::move(stay), wayOut});
  if (replaced.stay) replaced.stay();
  if (settling_.IsRunning() && answer_) return;  // it goes on with this order once the saves have ended
  if (settling_.IsRunning()) IUnsavedWorkDialog::Instance->Withdraw();
  settling_.Stop();
  answer_.reset();
  if (failure_.empty() && FindEntries(wayOut).empty() && !MustWait(wayOut)) return Finish(&Order::leave);
  settling_ = engine::StartRoutine(Settle());
}

void UnsavedWork::Resume() {
  for (const auto& entry : entries_) entry->isSettled = false;
}

engine::Routine UnsavedWork::Settle() {
  for (;;) {
    const bool isLeaving = co_await AwaitSaves(order_.wayOut, failure_);
    if (!isLeaving) co_return Finish(&Order::stay);
    const Entries unsaved = FindEntries(order_.wayOut);
    if (unsaved.empty()) break;
    answer_.reset();
    IUnsavedWorkDialog::Instance->Ask(Find(order_.wayOut), failure_, [this](Answer answer) { answer_ = answer; });
    while (!answer_) co_await engine::NextFrame();
    failure_.clear();
    if (answer_ == Answer::Cancel) co_return Finish(&Order::stay);
    if (answer_ != Answer::DoNotSave)
      failure_ = co_await SaveAll(answer_ == Answer::SaveAsNew ? SaveAs::New : SaveAs::Overwrite);
    else if (!MustWait(order_.wayOut))  // work goes on during a save that was begun behind the question: ask after it
      Drop(unsaved);                    // what was begun behind the question gets one of its own
  }
  Finish(failure_.empty() ? &Order::leave : &Order::stay);  // what has failed can't be saved again here
}

// What one round has saved counts again after a failure, because it can be changed behind the question.
engine::Task<std::string> UnsavedWork::SaveAll(SaveAs saveAs) {
  Entries saved;
  for (const Entries all = entries_; const auto& entry : all) {
    const bool isOpen = entry->owner && !entry->isSettled;
    const std::optional<UnsavedItem> item = isOpen ? entry->keeper.find(order_.wayOut) : std::nullopt;
    if (!item || !(item->canOverwrite || item->canSaveAsNew)) continue;
    const Progress progress(item->name);
    const SaveOutcome outcome = co_await entry->keeper.save(saveAs);
    if (!outcome.isSaved) {
      engine::Log::Info("[Leaving] {} was not saved: {}", item->name, outcome.reason);
      for (const auto& before : saved) before->isSettled = false;
      co_return outcome.reason;
    }
    entry->isSettled = true;
    saved.push_back(entry);
  }
  co_return "";
}

void UnsavedWork::Drop(const Entries& entries) {
  for (const auto& entry : entries) {
    entry->isSettled = true;
    if (entry->owner && entry->keeper.drop) entry->keeper.drop();
  }
}

void UnsavedWork::Finish(std::function<void()> Order::*action) {
  const Order order = std::exchange(order_, {});
  const std::string untold = std::exchange(failure_, {});
  IErrorDisplay* errors = ApplicationManager::Instance().ErrorDisplay();
  if (!untold.empty() && errors) errors->ShowError("Not saved", untold);
  if (action == &Order::stay || order.wayOut == WayOut::HandingOver) Resume();
  if (action == &Order::leave) Leaving();
  if (order.*action) (order.*action)();
}

void UnsavedWork::GuardProgram() {
  RunningSave::SetMayAsk(true);
  const auto end = [this](engine::Application::EndRequest request) {
    request.canAsk ? Leave(QuitAfterSaves, std::move(request.stay)) : QuitAfterSaves();
  };
  engine::Application::Get().OnEndRequested.Set(nullptr, end);
}

void UnsavedWork::QuitAfterSaves() {
  engine::StartRoutine(QuitWhenSaved());
}

}  // namespace brindlow
