#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "engine/math/AnimationCurve.h"

namespace engine {

// In metres, in degrees, as a fraction added to the scale, and in percent of a blend shape's weight.
enum class AnimatedValue : uint8_t { PositionX, PositionY, PositionZ, AngleX, AngleY, AngleZ, Scale, Shape };
ENUM_NAMES(AnimatedValue, PositionX, PositionY, PositionZ, AngleX, AngleY, AngleZ, Scale, Shape)

// The difference of one value of an object from its rest pose over the course of a clip.
struct AnimationTrack {
  RECORD(AnimationTrack, "Track");
  Ref<SceneObject> part;  // none: the animator's own object
  AnimatedValue value = AnimatedValue::PositionX;
  std::string shape;  // the blend shape's name
  AnimationCurve curve;
};

struct AnimationClip {
  RECORD(AnimationClip);
  std::string when;  // a trigger, "Open", or a number, "PoseIndex=2"; none: while no number fits
  float seconds = 1;
  bool loops = false;
  float fadeSeconds = 0.2f;  // from what was shown before
  std::vector<AnimationTrack> tracks;
};

// Moves objects and bends meshes as its file says, one clip at a time. What a clip doesn't name
// returns to its rest, which is where others have put it last. Switched off it leaves everything as it is.
class Animator : public Component {
  RECORD(Animator);
  void SetClips(std::vector<AnimationClip> clips);  // before any has played
  bool IsAtRest() const { return isOver_ && !hasNewNumbers_ && trigger_.empty(); }
  // Starts its clip with the next update, or restarts it. Of several triggers in a frame the last one counts.
  void SetTrigger(const std::string& name) { trigger_ = name; }
  void ResetTriggers() { trigger_.clear(); }  // drops a trigger whose clip hasn't started yet
  // Flags are 0 and 1. When a number changes, the first clip that fits them all begins.
  void SetNumber(std::string_view name, int value);
  int Number(std::string_view name) const;  // 0 unless set

 protected:
  void OnWake() override;
  void OnUpdate() override;

 private:
  static constexpr size_t kNone = SIZE_MAX;
  static constexpr int kPlaceValues = static_cast<int>(AnimatedValue::Shape);
  struct Part {
    Ref<SceneObject> object;
    float changes[kPlaceValues] = {};  // from its rest
    Vec3 restPosition{0}, restScale{1}, position{0}, scale{1};
    Quat restRotation = kNoRotation, rotation = kNoRotation;
    void Place();
  };
  struct Channel {  // a value that some clip changes
    size_t part;
    AnimatedValue value;
    std::string shape;
    std::vector<const AnimationCurve*> curves;  // by clip; none where it rests
    float before = 0;                           // when the clip began
    float shown = 0;
  };
  void FindChannels();
  void Add(size_t clip, const AnimationTrack& track);
  size_t FindTriggered() const;
  size_t FindFitting() const;
  void Begin(size_t clip);
  void Show();

  std::vector<AnimationClip> clips_;
  std::vector<Part> parts_;
  std::vector<Channel> channels_;
  std::string trigger_;
  std::vector<std::pair<std::string, int>> numbers_;
  bool hasNewNumbers_ = true;
  size_t current_ = kNone;
  float time_ = 0;
  bool isOver_ = true;
};

}  // namespace engine
