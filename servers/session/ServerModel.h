#pragma once

#include "engine/core/SceneObject.h"
#include "protocol/CADModelNetworkBehaviour.h"

namespace brindlow::server {

// Relays the model's pose from the presenter to the other clients by remote call, as they don't react to changes of the
// network variables.
class ServerModel : public engine::Component, public ICADModel {
 public:
  void SetTransform(engine::Vec3 position, engine::Vec3 rotation, float scale) override {
    const auto& model = *Owner().Get<CADModelNetworkBehaviour>();
    model.ModelTransformClientRpc.To(engine::Recipients::AllBut(model.OwnerClientId()), position, rotation, scale);
  }

  // The server has no scene.
  void ComponentAllShown() override {}
  void ComponentHidden(const std::string&) override {}
  void ComponentSelected(const std::string&) override {}
  void ComponentShown(const std::string&) override {}
  void LoadModel(ExperienceType, const std::vector<std::string>&, const std::string&, const std::string&,
                 bool) override {}
  void RefreshTransform() override {}
  std::string SelectedComponent() const override { return {}; }
  void SelectComponent(const std::string&) override {}
};

}  // namespace brindlow::server
