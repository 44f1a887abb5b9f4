#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "engine/data/Guid.h"

namespace brindlow {

class CADFile;
class IProgressIndicator;
class ModelActions;
class ModelStage;
class MultiUserManager;
class NetworkClientMain;
struct AcquireCADFileResult;
enum class ExperienceType : int;

// Loads the model and the experience that the server has announced, on every user's device.
class SessionLoading : public engine::Component {
 public:
  void Initialise(MultiUserManager& session, NetworkClientMain& client, ModelStage& stage, ModelActions& actions);

  // Each takes the place of what is shown, and of what is still being loaded. The experience waits for the model.
  void LoadModel(engine::Guid id, std::vector<engine::Guid> additiveExperiences);
  void LoadExperience(ExperienceType expType, engine::Guid expId, bool useLayoutHeightOffset);
  void Stop();
  bool HasFailed() const;  // the last of either could not be loaded
  void FailLoad(const std::string& title, const std::string& message);  // a presenter then chooses another model

  // For a presenter's request: ExpectOwnLoad lets this user place the model that comes next.
  void ExpectExperience() { hasInitialisedExperience_ = false; }
  bool HasInitialisedExperience() const { return hasInitialisedExperience_; }  // the last one has been applied
  void ExpectOwnLoad() { isOriginatorOfLoad_ = true; }

  bool IsLayout() const { return isLayoutExperience_; }
  static bool IsLayoutType(ExperienceType type);

  engine::Routine RefreshListing();
  engine::Task<AcquireCADFileResult> FindRecord(engine::Guid modelId, bool forceAcquireFromServer);

 private:
  engine::Routine MonitorModelLoad(engine::Guid id, std::vector<engine::Guid> additiveExperiences);
  engine::Task<> MonitorCADFileLoad(std::shared_ptr<CADFile> file, std::vector<engine::Guid> additiveExperiences);
  engine::Task<> FinaliseModelLoad(std::shared_ptr<CADFile> file, std::vector<engine::Guid> additiveExperiences);
  engine::Routine LoadExperienceWhenReady(ExperienceType expType, engine::Guid expId, bool useLayoutHeightOffset);
  engine::Task<> AwaitModelAndUser();
  engine::Task<> InitialiseExperience(ExperienceType expType, engine::Guid expId, bool useLayoutHeightOffset);
  engine::Task<bool> SelectExperience(ExperienceType expType, engine::Guid expId, bool useLayoutHeightOffset);
  engine::Task<> OpenExperienceScene(ExperienceType expType);
  void UpdateSecondLaser();

  engine::Ref<MultiUserManager> session_;
  engine::Ref<NetworkClientMain> client_;
  engine::Ref<ModelStage> stage_;
  engine::Ref<ModelActions> actions_;
  engine::Ref<IProgressIndicator> progressPanelVM_;
  engine::RoutineHandle modelLoad_, experienceLoad_;
  bool hasListing_ = false;          // the platform's models, or its refusal
  bool isOriginatorOfLoad_ = false;  // this user chose the model, and so places it
  bool hasModel_ = false;            // the last load has succeeded
  bool hasFailed_ = false;           // the last model or experience
  bool hasInitialisedExperience_ = false;
  bool isLayoutExperience_ = false;
};

}  // namespace brindlow
