/*
 * Carries out the remote calls of one user. Calls that change the session go to the Session found
 * through Session::Of, and calls that merely concern other clients are sent on through the user's
 * own network behaviour. StartServer has to run first, because it sets user_, on which the
 * relaying methods rely. Some calls count only when they come from the presenter or name the
 * sender's own id; others are dropped without an answer.
 */
#include "ServerUser.h"

#include "Session.h"

namespace brindlow::server {

using namespace engine;

void ServerUser::StartServer() {
  user_ = Owner().Get<UserNetworkBehaviour>();
  Session::Of(*this).PrepareUser(*user_);
}

void ServerUser::Load(const std::string& itemId, ExperienceType expType, const std::string& expId,
                      bool useLayoutHeightOffset, const ArrayArgument<std::string>& additiveExperiences) {
  Session& session = Session::Of(*this);
  // The kept states belong to the old model, so they go before the new one is set. ModelChanged
  // marks all members as lacking the state until they ask for it again.
  session.Relay().ClearStates();
  session.ModelChanged();
  session.Model().ForgetModel();  // a new layout comes with the id of the model that is loaded already
  session.Model().SetModelExperienceData(expType, expId, useLayoutHeightOffset, additiveExperiences);
  session.Model().SetModelData(itemId);
}

void ServerUser::RequestState() {
  Session& session = Session::Of(*this);
  session.Relay().SetStatesForUser(user_->ClientID());
  session.Model().SetStateForUser(user_->ClientID());
  // Marked only after both parts are sent, as Session prefers members with the state when it picks
  // the next presenter.
  session.StateAnswered(user_->ClientID());
}

void ServerUser::SetHostState(bool isHost) {
  Session::Of(*this).PresenterRoleChanged(user_->ClientID(), isHost);
}

void ServerUser::SetAnchorCreator(float floorHeight, Vec3 position, Vec3 rotation) {
  // Only an offer: the session ignores it while an anchor is spawned.
  Session::Of(*this).OfferAnchor(user_->ClientID(), floorHeight, position, rotation);
}

void ServerUser::SetDefaultCommentsPermissions(CommentsPermissions defaultPermissions) {
  Session::Of(*this).SetDefaultCommentsPermissions(defaultPermissions);
}

void ServerUser::SetControllerTransform(Vec3 pPosition, Vec3 pRotation, Vec3 sPosition, Vec3 sRotation) {
  user_->ClientControllerTransformClientRpc.To(Others(), pPosition, pRotation, sPosition, sRotation);
}

void ServerUser::SetPointerTransform(bool transmit, Vec3 position, Vec3 rotation, float length) {
  user_->ClientPointerClientRpc.To(Others(), transmit, position, rotation, length);
}

void ServerUser::CreatePointerPin(const TextArgument& meshName, int index, Vec3 position, Vec3 rotation,
                                  int componentInstanceID) {
  user_->CreateClientPointerPinClientRpc.To(Others(), meshName, index, position, rotation, componentInstanceID);
}

void ServerUser::DeletePointerPin(int index) {
  user_->DeleteClientPointerPinClientRpc.To(Others(), index);
}

void ServerUser::HostViewRequest(ClientId clientId) {
  // A request made under another client's id is dropped, so the answer can't be directed to
  // somebody who didn't ask.
  if (clientId == user_->ClientID()) user_->HostViewRequestClientRpc.To(Others(), clientId);
}

// The connection string opens the presenter's view, so nobody else gets it.
void ServerUser::HostViewResponse(ClientId clientId, bool connectionReady, const TextArgument& connectionString,
                                  int width, int height) {
  // Only the presenter may answer, and the answer goes to the one client named in it.
  if (!user_->IsActiveHost()) return;
  user_->HostViewResponseClientRpc.To(Recipients::Only(clientId), clientId, connectionReady, connectionString, width,
                                      height);
}

void ServerUser::LoadDocument(const TextArgument& documentId, int64_t filesize, const TextArgument& documentName) {
  if (user_->IsActiveHost()) user_->LoadDocumentClientRpc.To(Others(), documentId, filesize, documentName);
}

void ServerUser::NotifyCommentsChanged() {
  user_->NotifyCommentsChangedClientRpc.To(Others());
}

// Also sent back to the sender: the presenter saves the session on this notice, even after a comment of their own.
void ServerUser::NotifyCommentsChanged(ClientId clientID, bool commentsListingChanged) {
  if (clientID == user_->ClientID()) user_->NotifyCommentsChangedWithIDClientRpc(clientID, commentsListingChanged);
}

}  // namespace brindlow::server
