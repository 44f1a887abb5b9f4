/*
 * Turns a dialog with callbacks into a coroutine that returns one answer. The callbacks write into
 * a shared optional, which the coroutine looks at once a frame. If the dialog closes or
 * RunningSave::MayAsk() turns false before a button was pressed, the result is GoBack.
 */
#include "ui/messages/NewerCopyQuestion.h"

#include <memory>
#include <optional>

#include <fmt/format.h>

#include "shell/ApplicationManager.h"
#include "shell/DisplayText.h"
#include "shell/RunningSave.h"
#include "ui/menu/InteractionMenuManager.h"
#include "ui/messages/QuestionDialogViewModel.h"

namespace brindlow {

engine::Task<NewerCopyAnswer> AskAboutNewerCopy(std::string name, engine::DateTime saved, bool canSaveAsNew) {
  using enum NewerCopyAnswer;
  const InteractionMenuManager* menu = InteractionMenuManager::Instance;
  const engine::Ref<QuestionDialogViewModel> dialog = menu ? menu->NewerCopyDlg() : nullptr;
  // Without a dialog nobody can agree to overwrite, so the save is given up.
  if (!dialog) co_return GoBack;
  if (IProgressIndicator* progress = ApplicationManager::Instance().ProgressIndicator())
    progress->SetProgress(1, true);  // that of the save would cover the question

  // Shared with the callbacks, because the dialog may hold them longer than this coroutine runs; a
  // late call then still writes to living memory.
  const auto answer = std::make_shared<std::optional<NewerCopyAnswer>>();
  const auto choose = [answer](NewerCopyAnswer chosen) { return [=] { *answer = chosen; }; };
  dialog->Show(
      fmt::format("\"{}\" was saved on {}, and that version may have changes that are missing here. Overwrite it?",
                  name, DateTimeExtensions::ToDateTimeText(saved.ToLocal())),
      canSaveAsNew ? QuestionDialogViewModel::Buttons::All : QuestionDialogViewModel::Buttons::YesCancel,
      choose(Overwrite), choose(SaveAsNew), choose(GoBack));
  const RunningSave::Question question;
  while (!*answer && dialog && dialog->Owner().IsActive() && RunningSave::MayAsk()) co_await engine::NextFrame();
  co_return answer->value_or(GoBack);
}

}  // namespace brindlow
