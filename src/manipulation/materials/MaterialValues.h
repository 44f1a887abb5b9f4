#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/data/Record.h"
#include "engine/render/Material.h"

namespace brindlow {

// The properties of a paint material, as presets, the user's library and sessions hold them.
struct MaterialValues {
  RECORD(MaterialValues, "Preset");
  std::string name;
  engine::Color colour;
  float metallic = 0;
  float smoothness = 0;

  static MaterialValues Of(const engine::Material& material);
  // From the models' opaque template when alpha is exactly 1, else from their transparent one.
  std::shared_ptr<engine::Material> Make() const;

  // Name, red, green, blue, alpha, metallic and smoothness, each followed by a comma: "Steel,1,1,1,1,0.5,0.7,". A comma
  // in the name is written as a space.
  std::string Text() const;
  static std::optional<MaterialValues> FromText(std::string_view text);  // further fields are ignored
};

}  // namespace brindlow
