// The state records, sent to late joiners, of the channels that have only a few kinds of them. The states of the
// hide/show channel (see NetworkedHideShowRequest) and of the waypoints channel (the XML) are plain texts.
#pragma once

#include "protocol/ActionIds.h"
#include "protocol/StateReader.h"
#include "protocol/StateWriter.h"

namespace brindlow {

// Animation -------------------------------------------------------------------------------------------

enum class AnimationCommandType { None = 0, Selection = 1, Playback = 2 };

struct AnimationSelectionRecord {
  static constexpr auto kType = AnimationCommandType::Selection;
  int instance, definition, animation;
  STATE_FIELDS(instance, definition, animation)
};

struct AnimationPlaybackRecord {
  static constexpr auto kType = AnimationCommandType::Playback;
  int instance, command, frame;
  bool loop;
  STATE_FIELDS(instance, command, frame, loop)
};

using AnimationRecord = std::variant<AnimationSelectionRecord, AnimationPlaybackRecord>;

// Measurement -----------------------------------------------------------------------------------------

struct RulerRecord {
  MeasurementAction kind;
  int number;
  std::vector<StringVector3Struct> points;

  size_t PointCount() const;  // that its kind has; 0 for an unknown one
  bool IsValid() const { return !points.empty() && points.size() == PointCount(); }
  void Write(StateWriter& writer) const;
  void Read(StateReader& reader);
};

// Manipulation ----------------------------------------------------------------------------------------

struct SectionPlaneRecord {
  int plane;
  engine::Vec3 position;
  STATE_FIELDS(plane, position)
};

// The state is a bool, and when that is true this record.
struct BoxRecord {
  bool grouped;
  int index;
  std::vector<engine::Vec3> transform;
  std::vector<SectionPlaneRecord> planes;
  STATE_FIELDS(grouped, index, transform, planes)
};

// Materials -------------------------------------------------------------------------------------------

struct MaterialResetRecord {
  static constexpr auto kType = SwapMaterialAction::ResetMaterial;
  std::string path;
  int mode;
  STATE_FIELDS(path, mode)
};

struct MaterialChangeRecord {
  static constexpr auto kType = SwapMaterialAction::ChangeMaterial;
  int instance;
  std::string path;
  int mode;
  std::string material;
  STATE_FIELDS(instance, path, mode, material)
};

struct MaterialConfigurationRecord {
  static constexpr auto kType = SwapMaterialAction::ChangeConfiguration;
  int index;
  STATE_FIELDS(index)
};

using MaterialRecord = std::variant<MaterialResetRecord, MaterialChangeRecord, MaterialConfigurationRecord>;

// Swapped components ----------------------------------------------------------------------------------

struct AlternativeRecord {
  int instance, alternative;
  engine::Guid model;
  bool isActive;  // it is shown in place of the original
  STATE_FIELDS(instance, alternative, model, isActive)
};

// Outlines --------------------------------------------------------------------------------------------

struct OutlineOnRecord {
  static constexpr auto kType = ProductStructureAction::SetOutlineState;
  int instance;
  std::string path;
  STATE_FIELDS(instance, path)
};

struct OutlineColourRecord {
  static constexpr auto kType = ProductStructureAction::SetOutlineColour;
  int instance;
  std::string path, colour;
  STATE_FIELDS(instance, path, colour)
};

using OutlineRecord = std::variant<OutlineOnRecord, OutlineColourRecord>;

}  // namespace brindlow
