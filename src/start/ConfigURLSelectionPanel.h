#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "engine/scene/Template.h"
#include "shell/ConfigurationFileURL.h"

namespace engine {
class UiText;
}

namespace brindlow {

// A button that shows a web platform address of the configuration file.
class ConfigURLListingRow : public engine::Component {
  RECORD(ConfigURLListingRow);

 public:
  void SetText(const ConfigurationFileURL& url);
  bool HasLinkedContent() const { return !url_.Name.empty(); }
  const std::string& URL() const { return url_.Name; }
  const std::string& Description() const { return url_.Description; }

  engine::Event<const ConfigurationFileURL&> Selected;
  void OnButtonPressed();

 private:
  engine::Ref<engine::UiText> descriptionLabel_, urlLabel_;
  ConfigurationFileURL url_;
};

// Lists the web platform addresses of the configuration file, for the user to choose one.
class ConfigURLSelectionPanel : public engine::Component {
  RECORD(ConfigURLSelectionPanel);

 public:
  engine::Event<const ConfigurationFileURL&> ConfigURLSelected;

 protected:
  void OnWake() override;

 private:
  std::shared_ptr<engine::Template> rowTemplate_;
  engine::Ref<engine::SceneObject> rowParent_;
  engine::Ref<engine::UiText> titleLabel_;
};

}  // namespace brindlow
