/*
 * Keeps a shared model's identity, transform and selected component the same for everyone in a
 * session. The server writes network variables and sends calls, and handlers pass these to the
 * ICADModel companion. A client that spawns later replays the load and the transform from the
 * variables, while the selection, which is a plain field, is sent to it by SetStateForUser.
 * Experience data must be set before SetModelData, because the load call carries whatever the
 * variables hold then.
 */
#include "protocol/CADModelNetworkBehaviour.h"

#include "protocol/CutText.h"

namespace brindlow {

using namespace engine;

namespace {

// A limit in bytes, not characters, for each additional experience id.
constexpr size_t kShortTextBytes = 61;

}  // namespace

CADModelNetworkBehaviour::CADModelNetworkBehaviour() {
  // The three variables are written before RefreshTransform, which reads them back to tell the
  // companion.
  SetTransformServerRpc.Handle([this](Vec3 position, Vec3 rotation, float scale) {
    position_.SetValue(position);
    rotation_.SetValue(rotation);
    scale_.SetValue(scale);
    RefreshTransform();
  });
  ComponentSelectServerRpc.Handle([this](const TextArgument& instanceName) { SelectOnServer(instanceName); });

  // Passes the arguments straight on and stores nothing; the variables are written by the server's
  // handler above.
  ModelTransformClientRpc.Handle(Telling(&ICADModel::SetTransform));
  LoadModelClientRpc.Handle([this](ExperienceType expType, const std::vector<std::string>& additionalExperienceIds,
                                   const std::string& modelId, const std::string& expId, bool useLayoutHeightOffset) {
    Trace("CADModelNetworkBehaviour.RpcLoadModel({}, {} {}, {}, {}) ", expType, additionalExperienceIds.size(), modelId,
          expId, useLayoutHeightOffset);
    selectedComponent_ = std::nullopt;  // the server has forgotten it too
    Tell(&ICADModel::LoadModel, expType, additionalExperienceIds, modelId, expId, useLayoutHeightOffset);
  });
  // Takes over the selection as it stands and reports the state as received, without announcing a
  // ComponentSelected as the handler below does.
  TargetStateClientRpc.Handle([this](const TextArgument& selected) {
    selectedComponent_ = selected;
    StateReceived();
  });
  ComponentSelectClientRpc.Handle([this](const TextArgument& instanceName) {
    selectedComponent_ = instanceName;
    Tell(&ICADModel::ComponentSelected, instanceName);
  });
}

void CADModelNetworkBehaviour::Initialise() {
  // Without a verbosity the flag stays false, so the next call tries again instead of leaving the
  // object without a companion.
  if (hasInitialised_ || !ReadVerbosity()) return;
  LogVerbose("CADModelNetworkBehaviour.Initialise(...) [ID=0/{}/{}]", NetworkObjectId(), OwnerClientId());
  CreateCompanion();
  hasInitialised_ = true;
}

void CADModelNetworkBehaviour::OnNetworkSpawn() {
  Initialise();
  Trace("CADModelNetworkBehaviour.OnNetworkSpawn() IsServer={}, IsClient={}, IsHost=False", IsServer(), IsClient());
  // The subscriber only logs the change. Models are loaded through LoadModelClientRpc, or through
  // RepeatLoad at the spawn.
  modelId_.OnValueChanged.Add(this, &CADModelNetworkBehaviour::LoadModel);
  // A host is a client too and leaves here, so the starting scale below is set by a pure server
  // alone.
  if (IsClient()) return StartOnClient();
  Log("[CADModelNetworkBehaviour] initialising for server");
  scale_.SetValue(1);
}

void CADModelNetworkBehaviour::StartOnClient() {
  LogVerbose("[CADModelNetworkBehaviour] _modelID hasText={}", HasModel());
  // An empty id means that no model has been chosen yet, so there is no load to repeat.
  if (HasModel()) RepeatLoad();
  RefreshTransform();
}

void CADModelNetworkBehaviour::RepeatLoad() {
  Tell(&ICADModel::LoadModel, expType_.Value(), additionalExperienceIds_.Value(), modelId_.Value(), expId_.Value(),
       useLayoutHeightOffset_.Value());
}

void CADModelNetworkBehaviour::OnNetworkDespawn() {
  // Undoes the subscription made in OnNetworkSpawn, so a respawn does not add a second one.
  modelId_.OnValueChanged.RemoveAll(this);
}

void CADModelNetworkBehaviour::LoadModel(NetworkString previous, NetworkString current) {
  LogVerbose("CADModelNetworkBehaviour.LoadModel value changed from [{}] to [{}],  (_modelId={} owner={})", previous,
             current, modelId_.Value(), OwnerClientId());
}

void CADModelNetworkBehaviour::RefreshTransform() {
  Tell(&ICADModel::SetTransform, position_.Value(), rotation_.Value(), scale_.Value());
}

void CADModelNetworkBehaviour::SetModelExperienceData(ExperienceType expType, const std::string& id,
                                                      bool useLayoutHeightOffset,
                                                      const std::vector<std::string>& additionalExperienceIds) {
  // Ignored on a client, as the server owns these values.
  if (IsServer()) ConfigureNetworkData(expType, id, useLayoutHeightOffset, additionalExperienceIds);
}

// Stores the data without sending a load; SetModelData does that afterwards.
void CADModelNetworkBehaviour::ConfigureNetworkData(ExperienceType expType, const std::string& id,
                                                    bool useLayoutHeightOffset,
                                                    const std::vector<std::string>& additionalExperienceIds) {
  useLayoutHeightOffset_.SetValue(useLayoutHeightOffset);
  expType_.SetValue(expType);
  expId_.SetValue(id);
  std::vector<NetworkString> ids;
  for (const std::string& additional : additionalExperienceIds) ids.push_back(CutText(additional, kShortTextBytes));
  additionalExperienceIds_.SetValue(std::move(ids));
  Log(LogLine("CADModelNetworkBehaviour.ConfigureNetworkData ({}, {}, {}, {})", expType, id, useLayoutHeightOffset,
              additionalExperienceIds.size()));
}

void CADModelNetworkBehaviour::SetModelData(const std::string& modelID) {
  if (!IsServer()) return;
  Trace("CADModelNetworkBehaviour.SetModelData({})", modelID);
  // The same id again sends no load, even if the experience data has changed since; after
  // ForgetModel it counts as new. An empty id always passes, so clearing is sent even when the
  // model is already empty.
  if (!modelID.empty() && modelID == modelId_.Value())
    return LogVerbose("CADModelNetworkBehaviour.SetModelData - modelID matches previous value");
  modelId_.SetValue(modelID);
  LoadModelClientRpc(expType_.Value(), additionalExperienceIds_.Value(), modelID, expId_.Value(),
                     useLayoutHeightOffset_.Value());
}

// Clears the id and the selection on the server without a load call, so a client spawning
// afterwards finds no model to load.
void CADModelNetworkBehaviour::ForgetModel() {
  if (!IsServer()) return;
  modelId_.SetValue("");
  selectedComponent_ = std::nullopt;
}

void CADModelNetworkBehaviour::SetStateForUser(ClientId connectionID) {
  // Goes to that one user, and with no value if nothing is selected.
  TargetStateClientRpc.To(Recipients::Only(connectionID), selectedComponent_);
}

void CADModelNetworkBehaviour::SelectOnServer(const TextArgument& instanceName) {
  Trace("CADModelNetworkBehaviour.CmdComponentSelect({})", instanceName);
  // Selecting the same component twice is dropped, so clients are not told again.
  if (instanceName.IsSameAs(selectedComponent_)) return;
  // Stored before the broadcast, so that SetStateForUser gives a newcomer the same selection.
  selectedComponent_ = instanceName;
  ComponentSelectClientRpc(instanceName);
}

}  // namespace brindlow
