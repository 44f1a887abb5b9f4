/*
 * Runs a save from the request to the final callbacks. The two public methods only pack an Order
 * and start MonitorBackgroundSaveAsync, which waits for its turn, shows the progress and calls
 * LayoutBackgroundSaveAsync. That one lets CollectLayout gather the package from the registry,
 * then gives SavePackage the functions that write and send it. The name, id and stored date pass
 * from one save to the next through LayoutState, which is why the saves must not overlap.
 */
#include "layoutmodel/package/SaveExperienceManager.h"

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/ILayoutContent.h"
#include "layoutmodel/LayoutState.h"
#include "layoutmodel/package/SaveLayout.h"
#include "layoutmodel/paths/PathGlobalPositions.h"
#include "shell/ApplicationManager.h"
#include "shell/RunningSave.h"
#include "web/Packages.h"
#include "web/WebClientManager.h"

namespace brindlow {

using engine::Log;

COMPONENT(SaveExperienceManager)

namespace {

constexpr double kSliceMilliseconds = 4;

// Shows the progress panel while it lives.
class SaveProgress {
 public:
  // With showUI off, or without an indicator, indicator_ stays empty and the destructor does
  // nothing either.
  SaveProgress(bool showUI, const std::string& text) {
    if (showUI) indicator_ = ApplicationManager::Instance().ProgressIndicator();
    if (!indicator_) return;
    indicator_->ShowProgress(text, nullptr, true);
    indicator_->SetProgress(0, true);
  }
  ~SaveProgress() {
    if (indicator_) indicator_->SetProgress(1, true);
  }
  SaveProgress(const SaveProgress&) = delete;

 private:
  engine::Ref<IProgressIndicator> indicator_;
};

// Without the stored layout, a save would overwrite it with an empty one.
BaseComponentManager& OpenRegistry(const engine::Ref<BaseComponentManager>& registry) {
  if (!registry || !registry->StoredLayout()) throw std::runtime_error("The layout is not open.");
  return *registry;
}

// First does the work that takes several frames, then copies the whole layout within a single frame.
engine::Task<LayoutPackage> CollectLayout(bool saveAsNew) {
  const engine::Ref<BaseComponentManager> registry = BaseComponentManager::Instance;
  // Each reference is tested just before its use, since the waits for earlier contents may have
  // taken several frames.
  for (const auto contents = OpenRegistry(registry).Contents(); const engine::Ref<ILayoutContent>& content : contents)
    if (content) co_await content->PrepareSave();

  // The path positions and the pose texts share this slice. The registry is checked again through
  // OpenRegistry after each wait, so a layout closed meanwhile fails the save with a clear
  // message.
  engine::TimeSlice slice(kSliceMilliseconds);
  if (const auto definitions = OpenRegistry(registry).GetPathAnalysisDefinitions())
    co_await PathGlobalPositions::EnsureDefinitionsContainGlobalPositions(*definitions, &slice);
  // Started as a separate routine: if the registry is destroyed, that one is stopped, and this one can still report the
  // failure.
  const engine::RoutineHandle preparing = engine::StartRoutine(OpenRegistry(registry).PreparePoseTexts(slice));
  if (preparing) {
    co_await engine::Finished(preparing);
    co_await engine::NextFrame();  // copying a large layout's records takes a frame of its own
  }

  // The statuses must be set before GetUpdatedLayout copies the records. No wait may come between
  // the two, or the copy could mix the states of different frames.
  if (saveAsNew) OpenRegistry(registry).SetSaveAsNewComponentStatus();
  co_return OpenRegistry(registry).GetUpdatedLayout();
}

}  // namespace

void SaveExperienceManager::SetLoadedExperienceProperties(ExperienceType experienceType) {
  currentExperienceType_ = experienceType;
  if (!CanSave()) Log::Error("Unsupported Experience Type - no save functionality available");
}

bool SaveExperienceManager::CanSave() const {
  return currentExperienceType_ == ExperienceType::Layout || currentExperienceType_ == ExperienceType::FactoryLayout ||
         currentExperienceType_ == ExperienceType::DesignReview;
}

void SaveExperienceManager::SaveCurrentExperience(std::function<void()> onComplete,
                                                  SaveCompleteHandler saveCompleteHandler, bool showUI) {
  engine::StartRoutine(
      MonitorBackgroundSaveAsync({std::nullopt, showUI, std::move(saveCompleteHandler), std::move(onComplete)}));
}

void SaveExperienceManager::SaveAsNewExperience(std::function<void()> onComplete, std::string saveNameOverride,
                                                SaveCompleteHandler saveCompleteHandler, bool showUI) {
  // Even an empty name makes newName present, so this stays a save as new.
  engine::StartRoutine(MonitorBackgroundSaveAsync(
      {std::move(saveNameOverride), showUI, std::move(saveCompleteHandler), std::move(onComplete)}));
}

std::string SaveExperienceManager::ProgressText(const Order& order) const {
  if (!CanSave()) return "";
  const std::string kind = currentExperienceType_ == ExperienceType::DesignReview ? "Design Review" : "Layout";
  return order.newName ? "Saving As New " + kind + "..." : "Saving Current " + kind;
}

engine::Routine SaveExperienceManager::MonitorBackgroundSaveAsync(Order order) {
  const RunningSave running(currentExperienceType_ == ExperienceType::DesignReview ? "the design review"
                                                                                   : "the layout");
  // Counted before the wait for the turn, so IsSaving() includes queued saves: one running and one
  // waiting make 2.
  ++runningSaves_;
  // Held until the handler has stored the new name, because the next plain save uses it.
  const auto turn = co_await turn_.Take();
  std::optional<SaveExperienceResponse> response;
  {
    // The inner scope finishes the progress display before the callbacks run.
    const SaveProgress progress(order.showUI, ProgressText(order));
    // For an experience of another type the response stays none: saveCompleteHandler is not
    // called, but onComplete still is.
    if (CanSave()) response = co_await LayoutBackgroundSaveAsync(order.newName);
  }
  // Lowered before the callbacks, so that a handler asking IsSaving() does not count its own save.
  --runningSaves_;
  // Unlike onComplete, this handler is called without a test, so callers have to pass one.
  if (response) order.saveCompleteHandler(*response);
  if (response && !response->files.empty()) LayoutState::Instance().Saved();
  if (order.onComplete) order.onComplete();
}

engine::Task<SaveExperienceResponse> SaveExperienceManager::LayoutBackgroundSaveAsync(
    std::optional<std::string> newName) {
  const bool isDesignReview = currentExperienceType_ == ExperienceType::DesignReview;
  const bool overwrite = !newName;
  // Copied before the first wait, so a change of LastLayoutSaveInfo during the collecting does not
  // redirect this save. Without any info, the name of a plain save is empty.
  const LayoutSaveInfo saved = LayoutState::Instance().LastLayoutSaveInfo.value_or(LayoutSaveInfo());
  const std::string name = newName.value_or(saved.ExperienceName);
  // Chosen once and captured by value below, so Send uses the same id however often it is called.
  const engine::Guid id = overwrite ? saved.ExperienceID : engine::Guid::New();

  try {
    const std::shared_ptr<CADFile> model = ApplicationManager::Instance().CurrentBaseCADFile();
    if (!model) throw std::runtime_error("No model is open.");
    // The matching Saved() follows in MonitorBackgroundSaveAsync, and only if the response holds
    // files.
    LayoutState::Instance().Saving();
    // Kept here too, so that it is freed on the main thread.
    const auto package = std::make_shared<const LayoutPackage>(co_await CollectLayout(!overwrite));
    if (overwrite && name.empty())
      Log::Error(
          "Overwrite save requested, but no experience name has been acquired, so WebClientManager will incorrectly "
          "treat as Save As New");

    PackageUpload upload{.ModelId = model->Id};
    // Write and Send capture copies of locals and no member of this manager, because they run on a
    // worker while this routine waits. ProductionLayout is dereferenced without a test, so the
    // collected package must contain one.
    upload.Write = [=] {
      return SaveLayout::SaveToZipBytes(*package->ProductionLayout, isDesignReview, package->PathAnalysisDefinitions,
                                        package->ToolMeshLines.get());
    };
    upload.Send = [=, modelId = model->Id](WebClientManager& client, engine::Bytes bytes) {
      return isDesignReview ? client.ExportDesignReviewAsync(modelId, std::move(bytes), overwrite, name, id)
                            : client.ExportFactoryLayoutAsync(modelId, std::move(bytes), overwrite, name, id);
    };
    if (overwrite) {
      // Describes the stored copy as this program last knew it, with its date, so that a save made
      // by somebody else since then can be noticed. A save as new replaces nothing and leaves this
      // unset.
      const auto replaced = std::make_shared<Experience>(name);
      replaced->Id = id;
      replaced->ModifiedDate = LayoutState::Instance().StoredDate;
      upload.Replaces = replaced;
    }
    upload.Kind = isDesignReview                                            ? "DesignReview"
                  : currentExperienceType_ == ExperienceType::FactoryLayout ? "FactoryLayout"
                                                                            : "Layout";
    const SaveExperienceResponse response = co_await SavePackage(std::move(upload));
    // The next plain save sends this date as that of the copy it replaces. With the old date, the
    // user's own save could pass for a newer one by somebody else.
    if (!response.files.empty()) LayoutState::Instance().StoredDate = response.storedDate;
    co_return response;
  } catch (const std::exception& failure) {
    // Exceptions from the collecting, such as a closed layout, end here as a response with an
    // error and no files. The caller can then still run its callbacks and give up the turn.
    Log::Failure("Saving the layout");
    co_return SaveExperienceResponse{.error = std::string("Error: ") + failure.what()};
  }
}

}  // namespace brindlow
