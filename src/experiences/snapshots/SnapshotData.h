// The entry snapshots.xml of a snapshot sequence's package. Members are named as in the file.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/data/Record.h"
#include "engine/math/Types.h"
#include "experiences/snapshots/annotations/SnapshotAnnotation.h"

namespace brindlow {

// The author's viewpoint. Stages never move the user.
struct SnapshotCamera {
  RECORD(SnapshotCamera);
  std::string target, eye, up_vector, origin, field_of_view;
};

// A part in a stage.
struct SnapshotInstance {
  RECORD(SnapshotInstance);
  std::string name;
  std::optional<std::string> material;  // none: the part's own
  float Ps = 0;                         // smoothness in percent
  float d = 0;                          // opacity
  float Ns = 0;                         // specular exponent, up to 1000
  std::string Ks, Kd, Ka;               // specular, diffuse and ambient colour
  std::string translation, orientation;

  engine::Vec3 Translation() const;  // millimetres
  engine::Quat Orientation() const;  // about the model's origin
};

// A stage.
struct SnapshotEntry {
  RECORD(SnapshotEntry);
  std::string name, description;
  std::string image, embedded_image;  // entries of the package
  std::optional<SnapshotCamera> camera;
  std::vector<SnapshotInstance> instances, transparentInstances;
  std::optional<std::vector<SnapshotAnnotation>> annotations;
  std::vector<SnapshotAnnotation> annotationsLegacy;

  const std::vector<SnapshotAnnotation>& GetAnnotations() const {
    return annotations ? *annotations : annotationsLegacy;
  }
};

struct SnapshotData {
  RECORD(SnapshotData, "snapshots");
  std::string title, description;
  std::vector<SnapshotEntry> snapshots;

  // The instance path of a name in the file, whose first eight characters are a prefix.
  static std::string PrepareNameForInstanceLookup(const std::string& name);
};

}  // namespace brindlow
