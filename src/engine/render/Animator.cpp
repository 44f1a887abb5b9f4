/*
 * Plays one clip at a time by adding its curves to the rest pose of objects and to blend shapes.
 * FindChannels gathers the tracks of all clips into channels, one for each value that any clip
 * changes. OnUpdate then picks a clip by trigger or by numbers, Begin notes where each channel
 * stands, and Show fades from there to the clip's curves and places the parts. Until the first
 * Begin no clip is current, and isOver_ keeps Show from running.
 */
#include "engine/render/Animator.h"

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "engine/data/Text.h"
#include "engine/math/Math.h"
#include "engine/render/SkinnedMeshRenderer.h"

namespace engine {

FIELDS(AnimationTrack, FIELD(part), FIELD(value), FIELD(shape), FIELD(curve))
FIELDS(AnimationClip, FIELD(when), FIELD(seconds), FIELD(loops), FIELD(fadeSeconds), FIELD(tracks))
COMPONENT(Animator, FIELD(clips_), METHOD(SetTrigger), METHOD(ResetTriggers))

// What moves -------------------------------------------------------------------------------------

void Animator::OnWake() {
  FindChannels();
}

void Animator::SetClips(std::vector<AnimationClip> clips) {
  // Finding the channels anew drops what they show and the rest poses of the parts, so it must
  // come before playing.
  assert(current_ == kNone);
  clips_ = std::move(clips);
  FindChannels();
}

// Channels point at curves inside clips_, so this must run again whenever that vector changes.
void Animator::FindChannels() {
  parts_.clear();
  channels_.clear();
  for (size_t i = 0; i < clips_.size(); ++i)
    for (const AnimationTrack& track : clips_[i].tracks) Add(i, track);
}

void Animator::Add(size_t clip, const AnimationTrack& track) {
  SceneObject* object = track.part ? track.part.Get() : &Owner();
  const auto isIt = [&](const Part& known) { return known.object == object; };
  const auto part = static_cast<size_t>(std::find_if(parts_.begin(), parts_.end(), isIt) - parts_.begin());
  if (part == parts_.size()) parts_.push_back({.object = object});
  auto channel = std::find_if(channels_.begin(), channels_.end(), [&](const Channel& known) {
    return known.part == part && known.value == track.value && known.shape == track.shape;
  });
  // A new channel has an empty place for each clip, so a clip without this track still finds the
  // channel and brings it back to rest.
  if (channel == channels_.end())
    channel = channels_.insert(channel, {part, track.value, track.shape, {clips_.size(), nullptr}});
  // If a clip has two tracks for the same value, the later one counts.
  channel->curves[clip] = &track.curve;
}

// A pose that differs from the one written last was set by others and becomes the new rest. With
// rest 1 and change 0.5 this writes 1.5; if it then finds 4, the rest becomes 4 and it writes 4.5.
void Animator::Part::Place() {
  if (!object) return;
  if (!AreEqual(object->LocalPosition(), position)) restPosition = object->LocalPosition();
  if (!AreEqual(object->LocalRotation(), rotation)) restRotation = object->LocalRotation();
  if (!AreEqual(object->LocalScale(), scale)) restScale = object->LocalScale();
  object->SetLocalPose(restPosition + Vec3(changes[0], changes[1], changes[2]),
                       restRotation * FromAngles({changes[3], changes[4], changes[5]}));
  object->SetLocalScale(restScale * (1 + changes[6]));
  // Read back from the object, so that the next comparison is with what it really holds.
  position = object->LocalPosition();
  rotation = object->LocalRotation();
  scale = object->LocalScale();
}

// What happens -----------------------------------------------------------------------------------

void Animator::SetNumber(std::string_view name, int value) {
  // A number that was never set reads as 0, so setting it to 0 changes nothing.
  if (Number(name) == value) return;
  hasNewNumbers_ = true;
  for (auto& [known, present] : numbers_)
    if (known == name) {
      present = value;
      return;
    }
  numbers_.emplace_back(name, value);
}

int Animator::Number(std::string_view name) const {
  for (const auto& [known, value] : numbers_)
    if (known == name) return value;
  return 0;
}

size_t Animator::FindTriggered() const {
  for (size_t i = 0; i < clips_.size(); ++i)
    if (clips_[i].when == trigger_) return i;
  Log::Warning("[Animator] \"{}\" has no clip \"{}\"", Owner().Name(), trigger_);
  return kNone;
}

// The first clip whose number fits wins, else the last one with an empty `when`. "PoseIndex=2"
// fits while Number("PoseIndex") is 2; a plain trigger name has no equals sign and is passed over.
size_t Animator::FindFitting() const {
  size_t otherwise = kNone;
  for (size_t i = 0; i < clips_.size(); ++i) {
    const std::string_view when = clips_[i].when;
    const size_t equals = when.find('=');
    if (when.empty()) otherwise = i;
    if (equals != when.npos && ParseInt(when.substr(equals + 1)) == Number(when.substr(0, equals))) return i;
  }
  return otherwise;
}

void Animator::Begin(size_t clip) {
  current_ = clip;
  time_ = 0;
  isOver_ = false;
  // Starts from what is shown, even in the middle of another fade, so that nothing jumps.
  for (Channel& channel : channels_) channel.before = channel.shown;
}

void Animator::OnUpdate() {
  if (!trigger_.empty()) {
    // A trigger goes before numbers and restarts its clip even if that is the current one.
    if (const size_t next = FindTriggered(); next != kNone) Begin(next);
    trigger_.clear();
  } else if (hasNewNumbers_) {
    // A clip that already plays goes on undisturbed when it still fits.
    if (const size_t next = FindFitting(); next != kNone && next != current_) Begin(next);
  }
  hasNewNumbers_ = false;
  if (!isOver_) Show();
}

void Animator::Show() {
  const AnimationClip& clip = clips_[current_];
  const bool repeats = clip.loops && clip.seconds > 0;
  time_ += Clock::Step();
  // Takes off whole rounds but stays past the fade, which would otherwise begin again. With 2
  // seconds and a fade of 0.5, a time of 2.6 becomes 0.6, the same place in the loop.
  if (repeats && time_ >= clip.seconds + clip.fadeSeconds)  // small, so that it stays exact for days
    time_ = clip.fadeSeconds + std::fmod(time_ - clip.fadeSeconds, clip.seconds);
  const float at = repeats ? std::fmod(time_, clip.seconds) : std::min(time_, clip.seconds);
  // Without a fade the share is 1 at once, and nothing is divided by zero.
  const float share = time_ < clip.fadeSeconds ? time_ / clip.fadeSeconds : 1;
  for (Channel& channel : channels_) {
    const AnimationCurve* curve = channel.curves[current_];
    channel.shown = glm::mix(channel.before, curve ? curve->At(at) : 0, share);
    Part& part = parts_[channel.part];
    if (channel.value != AnimatedValue::Shape) {
      // The enum's value is the index into changes; Shape comes last and has no place there.
      part.changes[static_cast<int>(channel.value)] = channel.shown;
    } else if (auto* mesh = part.object ? part.object->Get<SkinnedMeshRenderer>() : nullptr) {
      mesh->SetShapeWeight(mesh->FindShape(channel.shape), channel.shown);
    }
  }
  // Comes after all channels, so that each part is placed once with all its changes.
  for (Part& part : parts_) part.Place();
  // Waits for the longer of clip and fade, so the last values shown are the clip's end at full
  // share.
  isOver_ = !repeats && time_ >= std::max(clip.seconds, clip.fadeSeconds);
}

}  // namespace engine
