/*
 * Converts a material's values between a plain record, an engine material and a line of text. Of
 * and Make lead from and to engine materials, Text and FromText to and from text. Numbers out of
 * range stay as they are in the record and are limited when Make builds a material from them.
 */
#include "manipulation/materials/MaterialValues.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "engine/data/Fields.h"
#include "engine/data/Text.h"
#include "model/ModelMaterials.h"
#include "shell/ApplicationManager.h"

namespace brindlow {

FIELDS(MaterialValues, FIELD(name), FIELD(colour), FIELD(metallic), FIELD(smoothness))

namespace {

// Values from other users and from the library file may be out of range.
float Share(float value) {
  // NaN fails the comparison and gives 0, as negative values do, while 1.7 gives 1.
  return value > 0 ? std::min(value, 1.0f) : 0;
}

}  // namespace

MaterialValues MaterialValues::Of(const engine::Material& material) {
  return {material.Name(), material.MainColor(), material.GetFloat("_Metallic"), material.GetFloat("_Smoothness")};
}

std::shared_ptr<engine::Material> MaterialValues::Make() const {
  const ModelMaterials& templates = ModelMaterials::Current();
  const engine::Color shown(Share(colour.r), Share(colour.g), Share(colour.b), Share(colour.a));
  // The limited alpha decides, so a stored 1.2 counts as opaque and 0.99 as transparent.
  auto material = engine::Material::Copy(shown.a == 1 ? *templates.OpaqueMaterial : *templates.TransparentMaterial);
  material->SetName(name);
  material->SetMainColor(shown);
  material->SetFloat("_Metallic", Share(metallic));
  material->SetFloat("_Smoothness", Share(smoothness));
  if (ApplicationManager::Instance().IsDoubleSided()) material->SetInt("_Cull", 0);
  return material;
}

std::string MaterialValues::Text() const {
  std::string field = name;
  std::ranges::replace(field, ',', ' ');
  return fmt::format("{},{:.7G},{:.7G},{:.7G},{:.7G},{:.7G},{:.7G},", field, colour.r, colour.g, colour.b, colour.a,
                     metallic, smoothness);
}

std::optional<MaterialValues> MaterialValues::FromText(std::string_view text) {
  const std::vector<std::string_view> fields = engine::Split(text, ',');
  std::array<float, 6> numbers;
  // The name and six numbers need at least seven fields.
  if (fields.size() <= numbers.size()) return std::nullopt;
  for (size_t i = 0; i < numbers.size(); ++i) {
    const std::optional<float> number = engine::ParseFloat(fields[i + 1]);
    // One bad number rejects the whole text, and so does an infinity or NaN.
    if (!number || !std::isfinite(*number)) return std::nullopt;
    numbers[i] = *number;
  }
  return MaterialValues{
      std::string(fields[0]), {numbers[0], numbers[1], numbers[2], numbers[3]}, numbers[4], numbers[5]};
}

}  // namespace brindlow
