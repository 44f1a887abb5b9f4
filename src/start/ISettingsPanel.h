/*
 * Lets callers open a settings panel without knowing its concrete class.
 */
#pragma once

namespace brindlow {

class ISettingsPanel {
 public:
  virtual ~ISettingsPanel() = default;
  virtual void Show() = 0;
};

}  // namespace brindlow
