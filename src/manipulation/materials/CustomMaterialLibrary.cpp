/*
 * Keeps the user's materials in memory under unique names and reads and writes them as an XML
 * file. Load fills the library through Store, and Save writes what Materials returns. Materials
 * sit in numbered places: removing one leaves a gap, which freePlaces_ remembers and Store fills
 * again, so the others never move. Changes reach the file only when Save is called.
 */
#include "manipulation/materials/CustomMaterialLibrary.h"

#include "engine/core/Log.h"
#include "engine/data/DataError.h"
#include "engine/data/Fields.h"
#include "engine/data/SetAside.h"
#include "engine/data/Text.h"
#include "engine/data/Xml.h"

namespace brindlow {
namespace {

struct CustomMaterialProperties {
  RECORD(CustomMaterialProperties);
  float Red = 0, Green = 0, Blue = 0, Alpha = 0, Metallic = 0, Smoothness = 0;
};
FIELDS(CustomMaterialProperties, FIELD(Red).Attr(), FIELD(Green).Attr(), FIELD(Blue).Attr(), FIELD(Alpha).Attr(),
       FIELD(Metallic).Attr(), FIELD(Smoothness).Attr())

struct CustomMaterial {
  RECORD(CustomMaterial);
  std::string MaterialName;
  // Stays empty if the element is missing, and Load then skips the material.
  std::optional<CustomMaterialProperties> MaterialProperties;
};
FIELDS(CustomMaterial, FIELD(MaterialName).Attr("Name"), FIELD(MaterialProperties).Elem("Colour"))

struct CustomMaterialDefinition {
  RECORD(CustomMaterialDefinition, "CustomMaterials");
  std::vector<CustomMaterial> Materials;
};
FIELDS(CustomMaterialDefinition, FIELD(Materials).Flat("Material"))

float SevenDigits(float value) {
  // Rounds through text, so 0.123456789 becomes 0.1234568. Text that can't be parsed back gives 0.
  return engine::ParseFloat(fmt::format("{:.7g}", value)).value_or(0);
}

CustomMaterial RecordOf(const MaterialValues& material) {
  const engine::Color& colour = material.colour;
  return {material.name, CustomMaterialProperties{SevenDigits(colour.r), SevenDigits(colour.g), SevenDigits(colour.b),
                                                  SevenDigits(colour.a), SevenDigits(material.metallic),
                                                  SevenDigits(material.smoothness)}};
}

}  // namespace

void CustomMaterialLibrary::Load(std::filesystem::path file) {
  *this = {};
  file_ = std::move(file);
  // A missing file just means an empty library, and file_ stays set so that Save can create it. If
  // the check itself fails, reading goes on and reports the problem.
  if (std::error_code error; !std::filesystem::exists(file_, error) && !error) return;
  try {
    // If a name occurs twice, Store lets the later entry replace the earlier one in its place.
    for (const auto& [name, values] : engine::ReadXmlFile<CustomMaterialDefinition>(file_).Materials)
      if (!name.empty() && values)
        Store({name, {values->Red, values->Green, values->Blue, values->Alpha}, values->Metallic, values->Smoothness});
  } catch (const engine::DataError& fault) {
    engine::Log::Warning("[Materials] The custom materials can't be read: {}", fault.what());
    // If the unreadable file can't be moved out of the way, the empty path makes Save fail instead
    // of overwriting it.
    if (!engine::SetAside(file_)) file_.clear();
  }
}

bool CustomMaterialLibrary::Save() const {
  CustomMaterialDefinition definition;
  for (const MaterialValues& material : Materials()) definition.Materials.push_back(RecordOf(material));
  try {
    // Thrown to the handler below, so this case is logged and returns false like a failed write.
    if (file_.empty()) throw engine::DataError("there is no file that may be written");
    std::error_code ignored;  // writing reports it
    std::filesystem::create_directories(file_.parent_path(), ignored);
    engine::WriteXmlFile(file_, definition, {.attributeLines = true});
    return true;
  } catch (const engine::DataError& fault) {
    engine::Log::Error("[Materials] The custom materials can't be saved: {}", fault.what());
    return false;
  }
}

std::vector<MaterialValues> CustomMaterialLibrary::Materials() const {
  std::vector<MaterialValues> materials;
  for (const auto& place : places_)
    if (place) materials.push_back(*place);
  return materials;
}

std::optional<size_t> CustomMaterialLibrary::PlaceOf(const std::string& name) const {
  for (size_t i = 0; i < places_.size(); ++i)
    if (places_[i] && places_[i]->name == name) return i;
  return std::nullopt;
}

// Returns true if it replaced a material of the same name, and false if it added a new one.
bool CustomMaterialLibrary::Store(MaterialValues material) {
  if (const std::optional<size_t> taken = PlaceOf(material.name)) {
    places_[*taken] = std::move(material);
    return true;
  }
  if (freePlaces_.empty()) {
    places_.push_back(std::move(material));
  } else {
    // The place freed last is filled first: after removing places 0 and then 2, the next material
    // goes to 2.
    places_[freePlaces_.back()] = std::move(material);
    freePlaces_.pop_back();
  }
  return false;
}

void CustomMaterialLibrary::Remove(const std::string& name) {
  const std::optional<size_t> place = PlaceOf(name);
  if (!place) return;
  places_[*place].reset();
  freePlaces_.push_back(*place);
}

bool CustomMaterialLibrary::Rename(const std::string& name, const std::string& newName) {
  const std::optional<size_t> place = PlaceOf(name);
  // The new name must be free, so renaming a material to its current name also returns false.
  if (!place || newName.empty() || Contains(newName)) return false;
  places_[*place]->name = newName;
  return true;
}

std::string CustomMaterialLibrary::CleanName(std::string_view typed) {
  constexpr std::string_view kZeroWidthSpace = "\u200B";
  // Repeats until a pass removes nothing, since spaces and zero-width spaces can alternate. A
  // space, a zero-width space, another space and "Oak" take two passes to become "Oak", and a
  // third to confirm it.
  for (size_t before = 0; before != typed.size();) {
    before = typed.size();
    typed = engine::Trim(typed);
    if (typed.starts_with(kZeroWidthSpace)) typed.remove_prefix(kZeroWidthSpace.size());
    if (typed.ends_with(kZeroWidthSpace)) typed.remove_suffix(kZeroWidthSpace.size());
  }
  return std::string(typed);
}

}  // namespace brindlow
