#pragma once

#include <functional>
#include <memory>
#include <unordered_set>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "layout/alignment/AlignableSurfaceSide.h"

namespace engine {
class Material;
class Template;
class Toggle;
}  // namespace engine

namespace brindlow {

class AlignableObject;
class AlignableSurface;
class ComponentInstance;
struct LoadManagerResult;

// Face alignment: the user nominates a target face and a face of each model that is to move; confirming turns and
// pushes those models until their faces lie in the target's plane. Groups move as one block.
// While it exists, every model that comes into the layout is made alignable.
class AlignmentManager : public engine::Component {
  RECORD(AlignmentManager);

 public:
  // What a click on a surface means: it is the target, it is to move, or nothing.
  enum class AlignmentMode { AlignmentSurface, AlignableSurface, None };

  static constexpr int kOrder = -50;  // before those that follow its state
  static inline engine::Ref<AlignmentManager> Instance;

  engine::Event<bool> AlignmentActiveStateChanged;  // raised by every SetAlignmentActive

  bool AlignmentActive() const { return alignmentActive_; }
  void SetAlignmentActive(bool isActive);

  void BeginAlignment();  // undo is suspended until it ends
  void EndAlignment();    // also switches the menu row's exclusive toggle off
  void LeaveFaceMode();   // the same but leaves the toggle on, for a change to another tool of the row

  // In a large layout this takes several frames, nearest models first.
  void ShowAlignmentSurfaces();
  void HideAlignmentSurfaces();
  void DisplayLockedAlignmentSurfaces(bool showLocked);

  void ToggleNominateAlignmentSurface();
  void ToggleNominateAlignableSurface();
  void ToggleOffAlignmentSurfacesMode() { alignmentMode_ = AlignmentMode::None; }
  void AlignableSurfaceSelected(AlignableSurface& surface, AlignableObject& owner);
  void ClearAlignment();

  // Aligns what is nominated, as one undo record.
  engine::Routine ConfirmAlignment(std::function<void()> onCompleteAction);
  // Moves the model's component or group. Does nothing without a target.
  void AlignModelToSurface(AlignableObject& modelToAlign, const engine::SceneObject& surfaceToAlign,
                           AlignableSurfaceSide side);

  engine::Template& AlignableSurfaceTemplate() const { return *alignableSurfaceTemplate_; }
  void AlignableObjectCreated(AlignableObject& object);
  void AlignableObjectDestroyed(const AlignableObject& object);

 protected:
  void OnWake() override;

 private:
  struct AlignableSurfaceStruct {
    engine::Ref<AlignableSurface> surface;
    engine::Ref<AlignableObject> owner;
  };
  // Stands in for the members of a group while alignment is active.
  struct GroupObject {
    engine::Ref<AlignableObject> alignable;
    std::vector<engine::Ref<ComponentInstance>> members;
  };

  void CreateAlignmentHandling(const LoadManagerResult& result, bool isComponent);
  void OnComponentAdded(int instanceId);

  void MakeGroupObject(int groupIndex);
  std::vector<AlignableObject*> Candidates() const;  // whose surfaces are shown
  std::vector<ComponentInstance*> ComponentsOf(const AlignableObject& object) const;
  bool IsLocked(const AlignableObject& object) const;
  void SwitchSurfaces(std::vector<AlignableObject*> objects, bool areShown);

  void NominateTarget(const AlignableSurfaceStruct& clicked);
  void NominateToMove(const AlignableSurfaceStruct& clicked);
  bool RemoveFromAligning(const AlignableSurface& surface);
  void Unmark(const AlignableSurfaceStruct& nominated) const;
  bool CanConfirm();
  void SetChosenCollidersState(bool isEnabled) const;
  void AlignChosenModels();

  std::shared_ptr<engine::Template> alignableSurfaceTemplate_;
  std::shared_ptr<engine::Material> alignmentSelectedMaterial_, alignableSelectedMaterial_, defaultMaterial_,
      alignmentLockedMaterial_;
  engine::Ref<engine::Toggle> exclusiveAlignmentToggle_;

  std::vector<engine::Ref<AlignableObject>> alignableObjects_;
  AlignableSurfaceStruct alignmentSurface_;  // the target
  std::vector<AlignableSurfaceStruct> aligningObjects_;
  AlignmentMode alignmentMode_ = AlignmentMode::None;
  std::unordered_set<uint64_t> objectsExcluded_;  // keys of the members of groups
  std::vector<GroupObject> temporaryObjects_;
  engine::RoutineHandle switchingSurfaces_;
  bool alignmentActive_ = false;
};

}  // namespace brindlow
