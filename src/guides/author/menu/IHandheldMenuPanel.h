#pragma once

namespace brindlow {

class AuthorMenu;
class HandheldMenuPanelButton;

// One of the panels of which the hand-held menu shows one at a time.
class IHandheldMenuPanel {
 public:
  virtual ~IHandheldMenuPanel() = default;
  virtual bool IsActive() const = 0;
  virtual brindlow::AuthorMenu* AuthorMenu() const = 0;
  virtual brindlow::HandheldMenuPanelButton* HandheldMenuPanelButton() const = 0;  // the one that opens it
  virtual void SetPanelActiveState(bool active) = 0;
};

}  // namespace brindlow
