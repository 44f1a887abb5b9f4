/*
 * Starts loading the package when the scene starts and hands the resulting definition to the view
 * model, which hides the inner parts. The menu's event is connected before loading begins; until a
 * definition has arrived, the view model ignores it. Cancelling leads straight back to the model
 * selection, a failure only by way of the error message.
 */
#include "inspection/shrinkwrap/ShrinkwrapExperienceManager.h"

#include "engine/data/Fields.h"
#include "inspection/shrinkwrap/LoadShrinkwrapFile.h"
#include "inspection/shrinkwrap/ShrinkwrapViewModel.h"
#include "shell/ApplicationManager.h"
#include "web/Packages.h"

namespace brindlow {

COMPONENT(ShrinkwrapExperienceManager, FIELD(shrinkwrapVM_).Required())

void ShrinkwrapExperienceManager::OnStart() {
  ApplicationManager::Instance().OnChangeShrinkwrapMode.Set(this, [this](bool isOn) { UpdateShrinkwrapMode(isOn); });
  StartRoutine(Load());
}

engine::Routine ShrinkwrapExperienceManager::Load() {
  // The reader is shared with the loading code and stays alive across the wait, so its definition
  // can be read afterwards.
  const auto reader = std::make_shared<LoadShrinkwrapFile>();
  const PackageRequest request{.ModelId = ExperienceData::ModelId,
                               .Experience = ExperienceData::Experience,
                               .Indicator = ApplicationManager::Instance().ProgressIndicator(),
                               .Message = "Processing Shrinkwrap Experience...",
                               .CanCancel = true};
  const PackageResult result = co_await LoadPackage(reader, request);
  if (result.WasCancelled)
    Exit();
  else if (!result)
    Fail(result.Error);
  else
    shrinkwrapVM_->ShowShrinkwrapView(reader->ShrinkwrapDefinition());
}

void ShrinkwrapExperienceManager::Fail(const std::string& error) {
  if (IErrorDisplay* errors = ApplicationManager::Instance().ErrorDisplay())
    errors->ShowError("Shrinkwrap Experience", error, [manager = engine::Ref(this)] {
      if (manager) manager->Exit();
    });
}

void ShrinkwrapExperienceManager::UpdateShrinkwrapMode(bool) {
  shrinkwrapVM_->ToggleShrinkwrapVisibility();
}

bool ShrinkwrapExperienceManager::Exit() {
  ApplicationManager::Instance().ShowModelSelection();
  return true;
}

}  // namespace brindlow
