#pragma once

#include <memory>
#include <unordered_map>

#include "engine/core/Event.h"
#include "engine/math/Types.h"

namespace engine {
class Material;
class Renderable;
}  // namespace engine

namespace brindlow {

// The user's settings for guides. Menu scale and label count are kept in the preferences. GuidesManager makes it, so it
// is there as long as the guide scene is.
class GuidesSettings : public engine::Object {
 public:
  static constexpr const char* UI_SCALE = "GuidesUIScale";
  static constexpr const char* MAX_LABELS = "GuidesMaximumLabels";
  static inline engine::Ref<GuidesSettings> Instance;

  GuidesSettings();

  engine::Event<bool> OnShowHiddenChanged;  // always with true: "the user has changed the setting"

  float UIScale() const { return uiScale_; }  // of the author's hand-held menu
  void UpdateUIScale(float scale);
  int MaximumLabels() const { return maximumLabels_; }  // on a page, as stored when the guide was opened; at least 1
  void UpdateMaximumLabels(int numberOfLabels, bool onStart = false);  // refuses less than 1

  bool HiddenObjectsVisible() const { return hiddenObjectsVisible_; }
  void ShowHiddenObjects(bool show, bool invokeAction);
  bool ShowTextAlignmentOptions() const { return showTextAlignmentOptions_; }
  void SetTextAlignmentOptionsActive(bool isActive);

  engine::Color HighlightedObjectColor() const { return {0, 1, 1, 1}; }
  engine::Color HighlightedGroupColor() const { return {1, 0, 1, 1}; }

  // No caller yet: the material that a renderer had when it was first reported.
  void AddMaterialToDictionary(const engine::Renderable& renderer);
  std::shared_ptr<engine::Material> GetMaterialForRenderer(const engine::Renderable& renderer) const;

 private:
  float uiScale_;
  int maximumLabels_;
  bool hiddenObjectsVisible_ = false;
  bool showTextAlignmentOptions_ = false;
  std::unordered_map<uint64_t, std::shared_ptr<engine::Material>> objectMaterials_;  // by the renderer's key
};

}  // namespace brindlow
