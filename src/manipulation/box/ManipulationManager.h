#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/data/Record.h"
#include "manipulation/box/ManipulationHandler.h"
#include "manipulation/ManipulationActions.h"
#include "shell/RemoteEditQueue.h"

namespace brindlow {

class ControllerTooltipMessage;
class HoverSelection;

// Decides what the scene's manipulation box encloses: a component or group that the user picks or another feature
// names, the root model of a design review, the whole model, or what the presenter has boxed.
class ManipulationManager : public engine::Component, public IManipulationActionHandler {
  RECORD(ManipulationManager);

 public:
  enum class ManipulationBoxMode { ComponentManipulation, RootManipulation };
  struct Failure {
    std::string title, message;
  };
  static constexpr const char* CONTROLLER_OVERLAY_KEY = "ComponentManipulationBoxGrab";
  static inline engine::Ref<ManipulationManager> Instance;

  engine::Event<bool> OnManipulationStateChange;  // raised by every SetManipulationOn

  ManipulationManager();
  ~ManipulationManager() override;

  brindlow::ManipulationHandler* ManipulationHandler() const { return manipulationHandler_; }
  brindlow::SectionBoxUpdater* SectionBoxUpdater() const { return manipulationHandler_->SectionBoxUpdater(); }
  bool ManipulationOn() const { return manipulationOn_; }
  void SetManipulationOn(bool isOn);

  // Whether the user picks components for the box. Switching it off also drops the box.
  void ToggleManipulation(bool isActive);
  // The box around the whole model. As a `clientRepresentation` it shows the presenter's and can't be grabbed.
  void ToggleManipulationVisibility(bool isActive, bool clientRepresentation);
  // Boxes the component, or its group. Gives the reason when a lock forbids that.
  std::optional<Failure> ManipulateSpecifiedModel(IManipulatable& manipulatable, const IConstrainable* constrainable,
                                                  bool dropToFloorAvailable);
  void ChangeManipulationBoxMode(ManipulationBoxMode manipulationMode, bool activateManipulationLogic);
  void EncapsulateDesignReview();  // boxes the layout's root model
  void ForceManipulationReset() { ManipulationManagerReset(); }
  void IfManipulatingDisableManipulation(const IManipulatable* manipulatable);

  // For the box, during a free move.
  void SetOverlayState(bool rotateAvailable);
  void EnableNavigation();

  // IManipulationActionHandler (ManipulationManagerRemote.cpp) ---------------------------------------------
  void SetActiveState(bool isActive) override;
  void NetworkedClearManipulationBox() override;
  void NetworkedEncapsulateModels(int index, bool grouped) override;
  void NetworkedPositionSectioningPlane(int planeIndex, engine::Vec3 position) override;
  void NetworkedManipulationBoxTransform(const std::vector<engine::Vec3>& transformVectors) override;

 protected:
  void OnWake() override;
  void OnUpdate() override;
  void OnDestroy() override;

 private:
  std::optional<Failure> TryEncapsulateModel(ComponentInstance& component, const IConstrainable* constrainable,
                                             std::optional<bool> dropToFloorAvailable);
  void BeginEncapsulateModel(BoxRequest request);
  void EndEncapsulateModel();
  void DropBox();
  void ManipulationManagerReset();
  void ManipulationManagerEnd();
  void UndoManagerReset();
  void PresenterStateChanged(bool isPresenter);
  void OnComponentRemoved(int instanceId);
  void AttachActionSubscriptions();
  void RemoveActionSubscriptions();
  void SetMonitoring(bool isMonitoring);
  IManipulationActionListener* Listener() const;

  bool TryRemoteBox(int index, bool grouped);

  engine::Ref<brindlow::ManipulationHandler> manipulationHandler_;
  std::shared_ptr<engine::Material> boxHierarchyMaterial_, boxLockedMaterial_, boxMoveMaterial_;
  std::shared_ptr<ControllerTooltipMessage> manipulationBoxTriggerTooltipLayouts_,
      manipulationBoxTriggerTooltipSingleModel_, manipulationBoxDirectionalInputTooltip_;

  std::unique_ptr<HoverSelection> hover_;
  std::vector<engine::Ref<ComponentInstance>> selectedManipulatables_;
  ManipulationBoxMode currentManipulationBoxMode_ = ManipulationBoxMode::ComponentManipulation;
  bool manipulationOn_ = false;
  bool isWholeModelBoxed_ = false;
  bool isMonitoring_ = false;
  bool hasActionSubscriptions_ = false;

  bool isChannelActive_ = false;
  RemoteEditQueue remoteRequests_{RemoteEditQueue::kNoLimit};
  std::vector<engine::Vec3> networkedManipulationBoxVectors_;  // the latest pose of the box that waits
};

}  // namespace brindlow
