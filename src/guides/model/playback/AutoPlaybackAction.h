// What auto playback does for the user on a step, one action for each press of the forward button.
#pragma once

#include "engine/core/Ref.h"

namespace brindlow {

class GhostParent;
class GuidesMediaItem;
class IGuideSelectable;
class ToolActivator;

enum class AutoPlaybackActionType { Media, Selection, Tool, Ghost };  // in the order of playing

class AutoPlaybackAction {
 public:
  virtual ~AutoPlaybackAction() = default;

  AutoPlaybackActionType ActionType() const { return actionType_; }
  const char* ButtonText() const { return buttonText_; }
  virtual void DoAction() = 0;  // nothing when its target is gone

  // No caller yet.
  int CompareTo(AutoPlaybackActionType other) const { return static_cast<int>(actionType_) - static_cast<int>(other); }

 protected:
  AutoPlaybackAction(AutoPlaybackActionType type, const char* buttonText)
      : actionType_(type), buttonText_(buttonText) {}

 private:
  AutoPlaybackActionType actionType_;
  const char* buttonText_;
};

struct ShowMedia : AutoPlaybackAction {
  explicit ShowMedia(GuidesMediaItem& media);
  void DoAction() override;
  engine::Ref<GuidesMediaItem> MediaToShow;
};

struct SelectPart : AutoPlaybackAction {
  explicit SelectPart(IGuideSelectable& selectable);
  void DoAction() override;
  engine::Ref<IGuideSelectable> Selectable;
};

struct UseTool : AutoPlaybackAction {
  explicit UseTool(ToolActivator& activator);
  void DoAction() override;
  engine::Ref<ToolActivator> Activator;
};

struct MovePart : AutoPlaybackAction {
  explicit MovePart(GhostParent& part);
  void DoAction() override;
  engine::Ref<GhostParent> PartToMove;
};

}  // namespace brindlow
