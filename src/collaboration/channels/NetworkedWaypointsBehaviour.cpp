/*
 * Sends waypoint XML in pieces, and a notice of saving, through the relay, and passes what arrives
 * to the waypoints handler. State that is loaded comes in by another way, as whole texts.
 */
#include "collaboration/channels/NetworkedWaypointsBehaviour.h"

namespace brindlow {

using Handler = IWaypointsActionHandler;

void NetworkedWaypointsBehaviour::OnWake() {
  Channel::OnWake();
  ApplicationManager::Instance().SetWaypointsActionListener(this);
}

void NetworkedWaypointsBehaviour::SetWaypointsXMLString(int total, int index, const std::string& piece) {
  Send(&Relay::IntStringActionServerRpc, 0, total, index, piece);
}

// The values sent carry nothing: PerformBoolAction ignores its arguments, so the message's arrival
// is the notice.
void NetworkedWaypointsBehaviour::NotifySave() {
  Send(&Relay::BoolActionServerRpc, 0, 0, true);
}

// Receiving -------------------------------------------------------------------------------------------

void NetworkedWaypointsBehaviour::PerformIntStringAction(int, int total, int index, const std::string& piece) {
  Pass(&Handler::RecieveWaypointsXMLStringSegment, total, index, piece);
}

void NetworkedWaypointsBehaviour::PerformBoolAction(int, int, bool) {
  Pass(&Handler::RecieveWaypointsSavedNotification);
}

engine::Task<> NetworkedWaypointsBehaviour::LoadState(StateReader& reader) {
  while (!reader.IsAtEnd()) {
    Call(&Handler::RecieveWaypointsXMLString, reader.ReadText());
    // Spreads a long state out: one text a frame.
    co_await engine::NextFrame();
  }
}

}  // namespace brindlow
