/*
 * Maps the attributes and elements of the XML to the structs, and converts the values kept as text
 * when they are asked for. Instance names are brought to one form, so that they can be looked up
 * as paths in the model.
 */
#include "experiences/snapshots/SnapshotData.h"

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "engine/data/Text.h"
#include "shell/StringExtensions.h"

namespace brindlow {

// Annotations are read in two layouts, as items of an annotations element or directly under the
// snapshot. GetAnnotations prefers the first, even when it is empty.
FIELDS(SnapshotCamera, FIELD(target).Attr(), FIELD(eye).Attr(), FIELD(up_vector).Attr(), FIELD(origin).Attr(),
       FIELD(field_of_view).Attr())
FIELDS(SnapshotInstance, FIELD(name).Attr(), FIELD(material).Attr(), FIELD(Ps).Attr(), FIELD(d).Attr(),
       FIELD(Ns).Attr(), FIELD(Ks).Attr(), FIELD(Kd).Attr(), FIELD(Ka).Attr(), FIELD(translation).Attr(),
       FIELD(orientation).Attr())
FIELDS(SnapshotEntry, FIELD(name).Attr(), FIELD(description).Attr(), FIELD(image).Attr(), FIELD(embedded_image).Attr(),
       FIELD(camera), FIELD(instances).Elem("display_instances").Items("instance"),
       FIELD(transparentInstances).Elem("transparent_instances").Items("instance"),
       FIELD(annotations).Items("annotation"), FIELD(annotationsLegacy).Flat("annotation"))
FIELDS(SnapshotData, FIELD(title).Attr(), FIELD(description).Attr(), FIELD(snapshots).Flat("snapshot"))

engine::Vec3 SnapshotInstance::Translation() const {
  return StringExtensions::ToLHVector3(translation);
}

engine::Quat SnapshotInstance::Orientation() const {
  return StringExtensions::MatrixToQuaternion(orientation);
}

std::string SnapshotData::PrepareNameForInstanceLookup(const std::string& name) {
  constexpr int kPrefixCharacters = 8;
  // Nothing would be left after the prefix, so the name comes back unchanged.
  if (engine::CharacterCount(name) <= kPrefixCharacters) {
    engine::Log::Warning("Snapshot name is not valid [{}]", name);
    return name;
  }
  // The prefix is counted in characters, which can take more than one byte each, so its size in
  // bytes comes from the first chunk. "ABCDEFGH1:4" gives "1:4" and then "0:1:4:".
  std::string path = name.substr(StringExtensions::ChunksUpto(name, kPrefixCharacters).front().size());
  if (!path.starts_with("0:")) path.insert(0, "0:");
  if (!path.ends_with(':')) path += ':';
  return path;
}

}  // namespace brindlow
