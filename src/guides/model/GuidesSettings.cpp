/*
 * Reads two preferences on construction, puts a usable label count in place of one below 1, and
 * writes both back. Later a new scale goes to the field and the store, but a new label count only
 * to the store. Changes to hidden objects are announced by an event, and a change of the alignment
 * options rewrites the loaded step.
 */
#include "guides/model/GuidesSettings.h"

#include "engine/core/Log.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Preferences.h"
#include "guides/ui/StepPanel.h"
#include "model/MaterialOverride.h"

namespace brindlow {

using engine::Preferences;

namespace {

constexpr float kDefaultUIScale = 1.2f;
constexpr int kDefaultMaximumLabels = 200;

}  // namespace

GuidesSettings::GuidesSettings()
    : uiScale_(Preferences::Instance().GetFloat(UI_SCALE, kDefaultUIScale)),
      maximumLabels_(Preferences::Instance().GetInt(MAX_LABELS, kDefaultMaximumLabels)) {
  Instance = this;
  // A stored 0 becomes 200 here. UpdateMaximumLabels refuses values below 1, so without this line
  // the 0 would stay in the store.
  if (maximumLabels_ < 1) maximumLabels_ = kDefaultMaximumLabels;
  UpdateUIScale(uiScale_);
  UpdateMaximumLabels(maximumLabels_, true);
}

void GuidesSettings::UpdateUIScale(float scale) {
  uiScale_ = scale;
  Preferences::Instance().SetFloat(UI_SCALE, scale);
}

void GuidesSettings::UpdateMaximumLabels(int numberOfLabels, bool) {
  if (numberOfLabels >= 1) Preferences::Instance().SetInt(MAX_LABELS, numberOfLabels);
}

void GuidesSettings::ShowHiddenObjects(bool show, bool invokeAction) {
  hiddenObjectsVisible_ = show;
  if (invokeAction) OnShowHiddenChanged(true);
}

void GuidesSettings::SetTextAlignmentOptionsActive(bool isActive) {
  showTextAlignmentOptions_ = isActive;
  StepPanel::RewriteLoadedStep();
}

void GuidesSettings::AddMaterialToDictionary(const engine::Renderable& renderer) {
  const engine::Renderable::Materials& materials = MaterialOverride::OwnMaterials(renderer);
  // The first report wins: a later one with the same key changes nothing, even if the first stored
  // null for want of materials.
  objectMaterials_.try_emplace(renderer.Key(), materials.empty() ? nullptr : materials.front());
}

std::shared_ptr<engine::Material> GuidesSettings::GetMaterialForRenderer(const engine::Renderable& renderer) const {
  if (const auto found = objectMaterials_.find(renderer.Key()); found != objectMaterials_.end()) return found->second;
  engine::Log::Info("No material stored for renderer {}", renderer.Owner().Name());
  return nullptr;
}

}  // namespace brindlow
