#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "layout/editing/ILayoutTool.h"
#include "layoutmodel/groups/ShownGroup.h"

namespace brindlow {

class CADFile;

// The tool of InteractionMode::CopyPaste. The trigger copies the component under the pointer, or its group; a box of
// that size then follows the pointer, and the grip pastes there. The copy is kept when the mode ends.
class CopyPasteManager : public engine::Component, public ILayoutTool {
  RECORD(CopyPasteManager);

 public:
  static inline engine::Ref<CopyPasteManager> Instance;

  void SetCopyPasteState(bool isActive);
  void Copy(ComponentInstance& componentToCopy);
  bool IsPasting() const { return pasting_.IsRunning(); }
  void UpdateBoundsScale();  // after the layout's scale has changed

  void EnterMode() override { SetCopyPasteState(true); }
  void LeaveMode() override { SetCopyPasteState(false); }

 protected:
  void OnStart() override;
  void OnUpdate() override;

 private:
  // Lengths are at full scale.
  struct CopiedComponentStruct {
    std::shared_ptr<CADFile> cadFile;
    engine::Vec3 position;  // from the centre of the set
    engine::Quat rotation;
    std::optional<int> poseIndex;  // of a figure
  };
  struct CopiedSet {
    std::vector<CopiedComponentStruct> components;
    engine::Vec3 extents{0};
    bool isGroup = false;
  };

  void PointerTriggerHandler();
  void GripPressedHandler();
  engine::Vec3 PasteCentre() const;
  engine::Routine Paste(CopiedSet set, engine::Vec3 centre);
  static void Place(ComponentInstance& pasted, const CopiedComponentStruct& copied, engine::Vec3 centre);
  static void JoinGroup(const ComponentInstance& pasted, int index);

  engine::Ref<engine::SceneObject> pastePlacementIndicator_;
  CopiedSet copied_;
  engine::RoutineHandle pasting_;
  ShownGroup shownGroup_;
  bool isActive_ = false;
};

}  // namespace brindlow
