/*
 * Leads the author from a displayed object to a confirmed deletion. ShowPanel remembers the object
 * and opens either the choice of what to delete or, if there is nothing to choose, the question
 * itself. Ask stores the matching action beside its question, and OnConfirmDeletePressed runs it
 * and refreshes the info panel.
 */
#include "guides/author/info/DeleteActionPanel.h"

#include <utility>

#include "engine/data/Fields.h"
#include "engine/ui/UiText.h"
#include "guides/author/commands/AssemblyMethods.h"
#include "guides/author/info/AuthorMenuInfoPanel.h"
#include "guides/objects/GuideAssembly.h"
#include "guides/objects/GuideAssemblyNode.h"
#include "guides/objects/GuidesObject.h"

using namespace engine;

namespace brindlow {

COMPONENT(DeleteActionPanel, FIELD(infoPanel_).Required(), FIELD(choiceArea_).Required(),
          FIELD(confirmationArea_).Required(), FIELD(deleteGroupButton_).Required(), FIELD(reattachButton_).Required(),
          FIELD(confirmationText_).Required(), METHOD(ShowConfirmationPanel), METHOD(OnCancelPressed),
          METHOD(OnConfirmDeletePressed))

namespace {

constexpr const char* kDeleteObject = "Delete this object. \nAre you sure?";
constexpr const char* kDeleteAssembly =
    "Delete the entire assembly. Are you SURE? \nAll node positional data will be lost.";
constexpr const char* kReattach =
    "Re-attach the node to the assembly. Are you sure? \nAll associated positional data will be lost.";
constexpr const char* kDeleteGroup = "Delete this node group. Are you sure?";

}  // namespace

void DeleteActionPanel::ShowPanel(GuidesObject& objectToDelete) {
  HidePanel();
  // For a ghost both areas stay hidden.
  if (objectToDelete.IsGhost()) return;
  objectToDelete_ = &objectToDelete;
  const bool isNode = objectToDelete.IsAssemblyNode();
  // A plain object gets its question at once, with false, and an assembly with true. Only nodes
  // and groups go on to the choice.
  if (!isNode && !objectToDelete.IsGroup()) return ShowConfirmationPanel(objectToDelete.IsAssembly());
  reattachButton_->SetActive(isNode && !objectToDelete.AsAssemblyNode()->IsTopNode());  // the top node must stay
  deleteGroupButton_->SetActive(!isNode);
  choiceArea_->SetActive(true);
}

void DeleteActionPanel::HidePanel() {
  choiceArea_->SetActive(false);
  confirmationArea_->SetActive(false);
}

void DeleteActionPanel::ShowConfirmationPanel(bool deleteAssembly) {
  // Tested first because the lines below read the object's name and kind.
  if (!objectToDelete_) return;
  const std::string name = objectToDelete_->Name();
  // Comes before the tests of the kind, since a node can be displayed while its whole assembly is
  // to go: true deletes the assembly, false re-attaches the node.
  if (deleteAssembly) {
    // The action captures the panel, not the object, so it works on whatever objectToDelete_
    // refers to when the author confirms.
    Ask(fmt::format("'{}'\n{}", AssemblyMethods::GuideAssemblyOf(*objectToDelete_)->Name(), kDeleteAssembly),
        [this] { AssemblyMethods::GuideAssemblyOf(*objectToDelete_)->Delete(); });
  } else if (objectToDelete_->IsGroup()) {
    Ask(fmt::format("'{}'\n{}", name, kDeleteGroup), [this] { DeleteGroup(); });
  } else if (objectToDelete_->IsAssemblyNode()) {
    Ask(fmt::format("'{}'\n{}", name, kReattach), [this] { objectToDelete_->AsAssemblyNode()->Reattach(); });
  } else {
    Ask(fmt::format("'{}' \n {}", name, kDeleteObject), [this] { objectToDelete_->Delete(); });
  }
}

void DeleteActionPanel::Ask(const std::string& question, DeleteMethod deleteMethod) {
  confirmationText_->SetText(question);
  SetConfirmDeleteMethod(std::move(deleteMethod));
  choiceArea_->SetActive(false);
  confirmationArea_->SetActive(true);
}

void DeleteActionPanel::OnConfirmDeletePressed() {
  // The action is taken out before it runs, so a second press finds none and deletes nothing more.
  const DeleteMethod deleteMethod = std::exchange(deleteMethod_, nullptr);
  if (deleteMethod && objectToDelete_) deleteMethod();
  infoPanel_->Refresh(true);
}

void DeleteActionPanel::DeleteGroup() {
  AssemblyMethods::DeleteGroup(*objectToDelete_->AsGroup());
}

}  // namespace brindlow
