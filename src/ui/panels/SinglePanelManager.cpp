/*
 * Remembers a single predecessor of the shown panel, so hiding goes back one step, and hiding that
 * one too leaves nothing shown.
 */
#include "ui/panels/SinglePanelManager.h"

#include "engine/data/Fields.h"

using engine::SceneObject;

namespace brindlow {

COMPONENT(SinglePanelManager)

void SinglePanelManager::AddPanel(SceneObject* panel) {
  panel->SetParent(&Owner(), engine::KeepPose::Local);
}

void SinglePanelManager::ShowPanel(SceneObject* panel) {
  if (panel == currentPanel_) return;
  if (currentPanel_) {
    currentPanel_->SetActive(false);
    previousPanel_ = currentPanel_;
  }
  currentPanel_ = panel;
  panel->SetActive(true);
}

void SinglePanelManager::HidePanel(SceneObject* panel) {
  if (!panel || panel != currentPanel_) return;
  panel->SetActive(false);
  currentPanel_ = std::exchange(previousPanel_, nullptr);
  if (currentPanel_) currentPanel_->SetActive(true);
}

void SinglePanelManager::RemovePanel(SceneObject* panel) {
  // Hiding comes first, so that the predecessor returns; a removed panel that was itself the
  // predecessor is then forgotten and can't come back.
  HidePanel(panel);
  if (panel == previousPanel_) previousPanel_ = nullptr;
}

}  // namespace brindlow
