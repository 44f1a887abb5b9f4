#pragma once

#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "engine/math/Types.h"
#include "layout/alignment/swap/ConfigurationSegments.h"
#include "layout/alignment/swap/SwapComponentConfiguration.h"
#include "layout/alignment/SwapComponentActions.h"

namespace brindlow {

class CADFile;
class ComponentInstance;
class OriginalComponentModel;
class OutlineExt;
class SwapComponentConfigurationManager;
class SwapComponentPanel;

// Shows alternative models in place of a layout's components: picks the component, loads the alternative under a
// negative instance id, and shares both in a session. Of several requests for a component the last one holds,
// whichever load ends first.
class SwapComponentManager : public engine::Component, public ISwapComponentActionHandler {
  RECORD(SwapComponentManager);

 public:
  static inline engine::Ref<SwapComponentManager> Instance;

  struct SwapOptions {
    bool isHost = true;  // this user asked for it, and is shown the progress
    int instanceId = 0;  // for an alternative that is not loaded yet; 0: the next one
    bool isVisible = true;
  };

  // Swapping (SwapComponentManager.cpp) -----------------------------------------------------------------
  // Gives the alternative's instance id. Until it is loaded, and if that fails, the component shows what it did.
  int SwapComponentForAlternative(ComponentInstance& component, const std::shared_ptr<CADFile>& alternativeModel,
                                  SwapOptions options);
  // The user's choice: with "swap all" for the matching components too.
  void AlternativeModelSwapSelected(ComponentInstance& component, const std::shared_ptr<CADFile>& alternativeModel);
  void ResetComponent(ComponentInstance& component);
  void ResetSelectedComponent();
  void ResetAllComponents();
  void ResetToOriginalConfiguration();  // materials too
  // The model that is shown in the component's place, or will be once it is loaded.
  std::optional<engine::Guid> ChosenAlternative(const ComponentInstance& component) const;
  std::vector<SwappedComponentInstance> GetCurrentModelConfiguration() const;
  void ProcessSwapConfigurations();

  // Picking (SwapComponentManagerSelection.cpp) ---------------------------------------------------------
  void SetSelectionMode(bool isOn);
  void OnSelectionMade();
  void ClearCurrentSelection();
  void ClearSelection() { ClearCurrentSelection(); }
  void SetSelectAll(bool active);

  // In a session (SwapComponentManagerRemote.cpp) -------------------------------------------------------
  void SetActiveState(bool isActive) override;
  void LoadAlternativeModel(int instanceID, int alternativeIndex, engine::Guid alternativeGUID,
                            bool alternativeModelActive) override;
  void ResetToOriginal(int instanceID) override;
  void ProcessedLateJoinState() override;
  void ReceiveConfigurationXMLStringSegment(int totalSegments, int segmentIndex,
                                            const std::string& configurationSegment) override;
  bool NetworkedLateJoinProcessed() const;
  void NetworkSwapComponentConfigurationSave(const std::string& configurationText);

  // No caller yet.
  void ChangeOutlineProperties(engine::Color colour, float width);

 protected:
  void OnWake() override;
  void OnUpdate() override;
  void OnDestroy() override;

 private:
  struct Alternative {
    int instanceId = 0;  // kept after a failed load: other users may have loaded it under this id
    bool isLoading = false;
  };
  struct Swaps {
    engine::Ref<OriginalComponentModel> original;
    std::map<engine::Guid, Alternative> alternatives;  // by model
    std::optional<engine::Guid> chosen;
  };
  struct RemoteRequest {
    int instanceId = 0;
    int alternativeId = 0;  // 0: back to the original
    engine::Guid model;
    bool isVisible = true;
  };

  engine::Routine OfferCachedModels();
  engine::Routine DownloadAndOfferModels();
  Swaps& SwapsOf(ComponentInstance& component);
  int TakeInstanceId(int wanted);
  void LoadAlternative(int componentId, const std::shared_ptr<CADFile>& model, int alternativeId, bool isHost);
  void AlternativeLoaded(Swaps& swaps, const std::shared_ptr<CADFile>& model, engine::SceneObject& root);
  void AlternativeFailed(int componentId, Swaps& swaps, engine::Guid model);
  void CountOwnLoads(int change);
  void ShownModelChanged(ComponentInstance& component);
  void OriginalComponentRemoved(int instanceId);
  bool MovesComponents() const { return isHost_.value_or(true); }

  void TrackPointer();
  void ComponentLoaded(int instanceId);
  void SwapComponentInteractionBlocked();
  void ReplaceOutline(engine::SceneObject* object);
  void SetOutlineProperties();
  void ChangeOutlineOnSelectedComponent();
  void HighlightMatchingComponents();
  void HighlightMatchingComponent(ComponentInstance& component);
  void HighlightWaitingComponents();
  void ClearMatchingComponents();

  ISwapComponentActionListener* Listener() const;  // none for a follower
  void PublishChoice(int componentId, const Swaps& swaps) const;
  void Receive(RemoteRequest request);
  engine::Routine ProcessRequests();
  engine::Task<> Apply(RemoteRequest request);
  void UpdateReplayState() const;

  engine::Ref<SwapComponentConfigurationManager> configurationManager_;
  engine::Ref<SwapComponentPanel> swapComponentPanel_;
  engine::Color outlineColour_, matchingComponentsOutlineColour_;
  float outlineWidth_ = 2;

  bool swapComponentEnabled_ = false;
  std::map<int, Swaps> originalComponents_;  // by instance id
  int nextSwappedComponentInstance_ = -1;
  int ownLoads_ = 0;
  bool isMinimapStale_ = false;
  engine::RoutineHandle listingDownload_;

  bool monitoringSelection_ = false, swapAllMatching_ = false, minimapCleared_ = false;
  engine::Ref<ComponentInstance> currentInstance_;  // under the pointer, or selected; never an alternative
  engine::Ref<OutlineExt> outline_;
  std::map<int, engine::Ref<OutlineExt>> matchingOutlines_;  // by instance id
  std::deque<engine::Ref<ComponentInstance>> waitingHighlights_;

  engine::Ref<ISwapComponentActionListener> actionListener_;
  std::optional<bool> isHost_;  // none outside a session
  bool lateJoinStateProcessed_ = false;
  std::deque<RemoteRequest> delayedSwapCommands_;
  engine::RoutineHandle processing_;
  ConfigurationSegments configurationSegments_;
};

}  // namespace brindlow
