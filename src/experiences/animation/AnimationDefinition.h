// The entry animation.xml of an animation's package, and how its frames move the parts of a model.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace brindlow {

struct AnimationFrame {
  RECORD(AnimationFrame);
  int FrameNumber = 0;   // not used: frames play in the order of the file
  std::string Location;  // twelve numbers: the part's x, y and z axis, then its position in millimetres
};

// One animated part.
class AnimatedNode {
  RECORD(AnimatedNode);
  std::string NodeName;  // of the part's object; "NULL" is the model's root
  std::vector<AnimationFrame> AnimationFrames;

  // Turns the frames' texts into poses, and frees the texts. Any thread.
  void Decode(bool isAbsolute);
  // Throws DataError when it has no usable frame for each of `frameCount`.
  void EstablishAnimation(engine::SceneObject& target, int frameCount);
  engine::SceneObject* Node() const { return node_; }  // none when the model has no such part
  const engine::Pose& PoseAt(int frame) const { return poses_[frame]; }
  void ResetNode() const;

 private:
  std::vector<engine::Pose> poses_;  // up to the first frame that can't be read
  engine::Ref<engine::SceneObject> node_;
  engine::Pose resetPose_;
  engine::Vec3 resetScale_{1};
};

// One of the alternative animations of a definition.
struct AnimationFrameset {
  RECORD(AnimationFrameset);
  std::string Name;
  int FrameCount = 0;
  int InstancesCount = 0;  // not used
  std::vector<AnimatedNode> AnimationNodes;

  int LastPlayedFrame = 0;
};

// Absolute frames place a part in the model, relative ones below its parent. The root itself is never moved, so an
// animation plays wherever the model stands.
class AnimationDefinition {
  RECORD(AnimationDefinition, "Framesets");
  int FramesetCount = 0;  // only so many are used
  std::optional<std::string> FramesetType;
  std::vector<brindlow::AnimationFrameset> AnimationFrameset;

  // After reading; any thread. Throws DataError when the definition can't be played.
  void Decode();
  // Links the nodes to the model's parts, once. Throws DataError when one of those parts can't be played.
  void SetupAnimations(engine::SceneObject& root, float unitScale);

  std::vector<std::string> GetFramsetNames() const;
  const brindlow::AnimationFrameset& Selected() const { return AnimationFrameset[selectedFrameset_]; }
  int GetFramesetFrameNumber() const { return Selected().LastPlayedFrame; }
  // A frame of the selected frameset. True when it is the last.
  bool PlayFrameset(engine::SceneObject& root, int frame);
  // Puts the parts back, selects the frameset and shows the frame at which that one was left.
  void ResetFramesetAnimation(engine::SceneObject& root, int selectedFrameset);
  void ResetAnimation(const engine::SceneObject& root);  // puts the parts back and selects the first frameset

 private:
  void PlayAbsolute(const engine::SceneObject& root, int frame) const;

  bool isAbsolute_ = false;
  bool isPrepared_ = false;
  int selectedFrameset_ = 0;
  float modelScale_ = 1;  // of the model, in the space of absolute frames
};

}  // namespace brindlow
