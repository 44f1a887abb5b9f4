#pragma once

#include <map>

#include "engine/data/Guid.h"
#include "engine/data/Record.h"
#include "manipulation/materials/PartRegistry.h"
#include "manipulation/SwapMaterialActions.h"
#include "shell/RemoteEditQueue.h"

namespace brindlow {

class IGazeRay;
class MeshNodeViewModel;

// Repaints parts of the loaded models: with the panel's paintbrush, for stored configurations, and as the presenter
// does. Paint replaces a renderer's first own material, below any MaterialOverride.
class SwapMaterialManager : public engine::Component, public ISwapMaterialActionHandler {
  RECORD(SwapMaterialManager);

 public:
  using MaterialPtr = std::shared_ptr<engine::Material>;
  struct ChangedRenderer {
    engine::Renderable* renderer;  // MaterialOverride::OwnMaterials has its paint
    std::string partKey;
  };
  static inline engine::Ref<SwapMaterialManager> Instance;  // none outside scenes that show a model

  // Models -------------------------------------------------------------------------------------------
  void AddModelReferences(engine::SceneObject& modelRoot, engine::Guid modelId);
  void RemoveModelReferences(engine::SceneObject& modelRoot);
  void Reset(bool forceRefreshLateJoinStateProcessed);  // forgets all models, and empties the paintbrush

  // The paintbrush -------------------------------------------------------------------------------------
  // Paints the part of this node that the pointer is on, or else `focusOverride`, in the panel's selection mode.
  void SelectComponent(MeshNodeViewModel& model, engine::SceneObject* focusOverride);
  void UpdateSwapMode(bool isOn);  // whether a part shows under the pointer if it can be painted
  void GazeEnter(MeshNodeViewModel* node, IGazeRay* gazeRay);

  void SwapMaterial(MaterialPtr newMaterial);  // of the selected parts
  void ResetMaterial();                        // is no undo step
  void ResetAllMaterials();
  void RemoveMaterialChanges(int instanceId);  // forgets that a component was painted
  void Undo() { Step(swapMaterialStack_, redoMaterialStack_); }
  void Redo() { Step(redoMaterialStack_, swapMaterialStack_); }

  // By part key, for stored configurations ------------------------------------------------------------------
  void SelectComponent(const std::string& part, MaterialSelectionMode selectionMode);
  void ChangeMaterial(const std::string& partName, MaterialPtr newMaterial);
  void ChangeComponentMaterial(int componentInstanceID, const std::string& partName, MaterialPtr newMaterial);
  std::vector<engine::Renderable*> GetChangedRenderers() const;
  std::map<int, std::vector<ChangedRenderer>> GetChangedRenderersDictionary() const;  // by instance id, or -1
  static std::string GetRendererString(const engine::Renderable& renderer);

  // The text form, "Steel,1,1,1,1,0.5,0.7,": see MaterialValues. Reading gives none for an invalid text.
  static std::string CreateStringFromMaterial(const engine::Material& material);
  static MaterialPtr InterpretMaterial(std::string_view text);

  // ISwapMaterialActionHandler (SwapMaterialManagerRemote.cpp) -----------------------------------------------
  void SetActiveState(bool isActive) override;
  void ResetMaterials() override;
  void ResetMaterial(const std::string& pathName, MaterialSelectionMode mode) override;
  void ChangeMaterial(const std::string& pathName, MaterialSelectionMode mode,
                      const std::string& materialProperties) override;
  void ChangeConfiguration(int index) override;
  void WithdrawPaint(int instanceId) override;
  void ProcessedLateJoinState() override { lateJoinStateProcessed_ = true; }
  bool NetworkedLateJoinProcessed() const { return lateJoinStateProcessed_ && delayedCommands_.IsEmpty(); }
  bool IsPaintingNewParts() const { return hasNewParts_; }  // soon: components that have come back get their paint

  // No caller yet.
  void CloseSwapUI() {}
  engine::Guid GetModelID() const { return modelId_; }  // of the first one
  void GazeExit();
  void MaterialConfigurationSelected(int index);
  bool IsCurrentlySelecting() const { return !selection_.parts.empty(); }
  static MaterialPtr GetOpaqueMaterial();
  static MaterialPtr GetTransparentMaterial();

 protected:
  void OnWake() override;
  void OnUpdate() override;

 private:
  using Part = PartRegistry::Part;
  struct Selection {
    std::shared_ptr<Part> picked;
    MaterialSelectionMode mode = MaterialSelectionMode::Selected;
    PartRegistry::Parts parts;
  };
  // An undo or redo step: the paint that it puts on, one for each of the selection's parts.
  struct SwapMaterialAction {
    Selection selection;
    std::vector<MaterialPtr> paint;
  };
  using Stack = std::vector<SwapMaterialAction>;

  bool CanSelect(const Part& part, MaterialSelectionMode mode) const;
  Selection Select(std::shared_ptr<Part> part, MaterialSelectionMode mode) const;
  void Step(Stack& from, Stack& to);
  void PublishStep(const SwapMaterialAction& step) const;
  void FindRestoredParts(Selection& selection) const;
  MaterialPtr PaintOf(const Part& part) const;  // none where it shows its own material
  void SetPaint(Part& part, const MaterialPtr& paint);
  std::vector<MaterialPtr> PaintParts(const PartRegistry::Parts& parts, const MaterialPtr& paint);
  void PaintRestoredParts();
  void RemovePaint(int instanceId);
  // None for a follower, and while a new presenter applies waiting edits that the previous one has already published.
  ISwapMaterialActionListener* Listener() const;
  bool IsReadyForRemoteEdits() const;
  RemoteEditQueue::Edit WhenReady(std::function<void()> edit) const;
  void ApplyOrQueue(const std::string& partKey, std::function<void()> edit);

  PartRegistry registry_;
  engine::Guid modelId_;
  Selection selection_;
  // Repeating this pick with the same material adds no undo step.
  std::tuple<std::shared_ptr<Part>, MaterialSelectionMode, MaterialPtr> lastSwap_;
  Stack swapMaterialStack_, redoMaterialStack_;
  std::map<std::string, MaterialPtr> paintOfRemoved_;  // by part key: an undo may bring the component back
  bool hasNewParts_ = false;                           // which may be such ones

  engine::Ref<ISwapMaterialActionListener> actionListener_;
  bool isPresenter_ = false;
  bool lateJoinStateProcessed_ = false;
  RemoteEditQueue delayedCommands_{RemoteEditQueue::kNoLimit, RemoteEditQueue::Time::Game};
};

using SwapManagerBase = SwapMaterialManager;

}  // namespace brindlow
