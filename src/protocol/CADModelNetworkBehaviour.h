#pragma once

#include "engine/net/NetworkVariable.h"
#include "engine/net/RemoteCall.h"
#include "protocol/ICADModel.h"
#include "protocol/SessionObject.h"

namespace brindlow {

// The shared model of a session, owned by the presenter's client: which one is loaded with which experiences, where
// it stands, and the part selected last.
class CADModelNetworkBehaviour : public SessionObject<ICADModel> {
 public:
  CADModelNetworkBehaviour();

  const std::string& SelectedComponent() const { return selectedComponent_; }
  bool HasModel() const { return !ModelId().empty(); }
  const std::string& ModelId() const { return modelId_.Value(); }
  const std::string& ExperienceId() const { return expId_.Value(); }
  engine::Event<> StateReceived;  // on a client: the server has answered its request, the channels' states first
  void RefreshTransform();        // passes the stored pose to the companion again
  void RepeatLoad();              // the same with what everybody shall load

  // (position, Euler angles, scale)
  engine::ServerRpc<engine::Vec3, engine::Vec3, float> SetTransformServerRpc{*this, 3220893600};
  engine::ClientRpc<engine::Vec3, engine::Vec3, float> ModelTransformClientRpc{*this, 528158672};
  // (instance name); goes on to all clients when it differs from the last
  engine::ServerRpc<TextArgument> ComponentSelectServerRpc{*this, 3155688028};

  // Server only ------------------------------------------------------------------------------
  // To be called before SetModelData, which announces it.
  void SetModelExperienceData(ExperienceType expType, const std::string& id, bool useLayoutHeightOffset,
                              const std::vector<std::string>& additionalExperienceIds);
  // The same, also before the spawn.
  void ConfigureNetworkData(ExperienceType expType, const std::string& id, bool useLayoutHeightOffset,
                            const std::vector<std::string>& additionalExperienceIds);
  // Has every client load the model, unless it is the stored one. An empty id clears, and is always announced.
  void SetModelData(const std::string& modelID);
  // Forgets the stored model and its selection without announcing it, so that the same model can be loaded again.
  void ForgetModel();
  void SetStateForUser(engine::ClientId connectionID);

 protected:
  void OnNetworkSpawn() override;
  void OnNetworkDespawn() override;

 private:
  void Initialise();
  void StartOnClient();
  void SelectOnServer(const TextArgument& instanceName);
  void LoadModel(NetworkString previous, NetworkString current);

  engine::ClientRpc<ExperienceType, ArrayArgument<NetworkString>, TextArgument, TextArgument, bool> LoadModelClientRpc{
      *this, 1170263258};
  engine::ClientRpc<TextArgument> TargetStateClientRpc{*this, 3774134080};
  engine::ClientRpc<TextArgument> ComponentSelectClientRpc{*this, 3025786335};

  engine::NetworkVariable<bool> useLayoutHeightOffset_{*this};
  engine::NetworkVariable<ExperienceType> expType_{*this};
  engine::NetworkVariable<NetworkString> expId_{*this};
  engine::NetworkVariable<NetworkString> modelId_{*this};
  engine::NetworkVariable<engine::Vec3> position_{*this};
  engine::NetworkVariable<engine::Vec3> rotation_{*this};
  engine::NetworkVariable<float> scale_{*this};
  engine::NetworkVariable<std::vector<NetworkString>> additionalExperienceIds_{*this};
  TextArgument selectedComponent_ = std::nullopt;
  bool hasInitialised_ = false;
};

}  // namespace brindlow
