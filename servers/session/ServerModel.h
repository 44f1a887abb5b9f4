#pragma once

#include "engine/core/SceneObject.h"
#include "protocol/CADModelNetworkBehaviour.h"

namespace brindlow::server {

// Sends the presenter's pose of the model on: a change of its variables moves nothing on a client.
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
