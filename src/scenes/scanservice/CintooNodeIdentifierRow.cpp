/*
 * Fills a row with the name of a node and two actions, and passes presses of its button and toggle
 * on to them.
 */
#include "scenes/scanservice/CintooNodeIdentifierRow.h"

#include "engine/data/Fields.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/UiText.h"

namespace brindlow {

COMPONENT(CintooNodeIdentifierRow, FIELD(nameText_).Required(), FIELD(toggleContainer_).Required(),
          FIELD(toggle_).Required(), METHOD(OnRowButtonPressed), METHOD(OnRowTogglePressed))

void CintooNodeIdentifierRow::SetIdentifierRow(const std::string& nodeName, std::function<void()> onRowPressed,
                                               std::function<void(bool)> onTogglePressed) {
  nameText_->SetText(nodeName);
  onRowPressed_ = std::move(onRowPressed);
  onTogglePressed_ = std::move(onTogglePressed);
  // A row that is filled again does not keep the toggle state of its previous node.
  toggle_->SetOnQuietly(false);
  toggleContainer_->SetActive(onTogglePressed_ != nullptr);
}

void CintooNodeIdentifierRow::OnRowButtonPressed() {
  // Called through a copy, since the action may fill this row anew and so replace the stored
  // function while it runs.
  if (const auto action = onRowPressed_) action();
}

void CintooNodeIdentifierRow::OnRowTogglePressed(bool isOn) {
  if (const auto action = onTogglePressed_) action(isOn);
}

}  // namespace brindlow
