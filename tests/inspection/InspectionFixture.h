/*
 * Opens a model in the whole program and gives tests short ways to its parts, their tree nodes and
 * their instance paths. Open has to come first, because the lookups start from the root of the
 * loaded assembly. The managers behind it are shared instances, so what a test sets there is seen
 * by the whole program.
 */
#pragma once

#include "../support/WholeProgramTest.h"
#include "engine/core/World.h"
#include "inspection/hiding/HideShowManager.h"
#include "model/tree/AssemblyManager.h"
#include "shell/ApplicationManager.h"
#include "shell/SessionState.h"

namespace brindlow {

class InspectionFixture : public WholeProgramTest {
 protected:
  // With its parts in the table of instance paths, as in a session.
  void Open(const std::string& model) {
    program.OpenModel(model);
    Hiding().AddToInstances(*AssemblyManager::Instance().Root());
  }
  // May be called again within a test to change the role.
  static void EnterSession(bool isPresenter) {
    SessionState::Instance().Enter("Review");
    SessionState::Instance().SetPresenter(isPresenter);
  }

  static ApplicationManager& Hub() { return ApplicationManager::Instance(); }
  static HideShowManager& Hiding() { return *HideShowManager::Instance; }
  // Returns the first part with this name, so names should be unique in the model. It throws when
  // there is none, which ends the test there instead of going on with a null object.
  static engine::SceneObject& Part(std::string_view name) {
    const auto parts = AssemblyManager::Instance().Root()->GetAllBelow<MeshNodeViewModel>();
    const auto found = std::ranges::find(parts, name, &MeshNodeViewModel::GetName);
    if (found == parts.end()) throw std::runtime_error("no such part");
    return (*found)->Owner();
  }
  // Like PathOf, it needs a part that carries a MeshNodeViewModel, as those from Part do.
  static CADNode& NodeOf(const engine::SceneObject& part) { return *part.Get<MeshNodeViewModel>()->AssemblyNode(); }
  static std::string PathOf(const engine::SceneObject& part) { return part.Get<MeshNodeViewModel>()->InstanceName(); }
};

}  // namespace brindlow
