#pragma once

#include <string>
#include <string_view>

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "engine/data/Record.h"

namespace brindlow {

class SplashViewModel;

// The first component that runs: sets up the proxy, writes the log's header, and loads "CoreUI" after the splash.
class BootstrapManager : public engine::Component {
  RECORD(BootstrapManager);

 public:
  static constexpr int kOrder = -2000;                                  // before all that connects or logs
  static constexpr std::string_view CLA_IGNORE_PROXY = "-ignoreProxy";  // anywhere in the command line

 protected:
  void OnWake() override;

 private:
  engine::Ref<SplashViewModel> splashPanel_;
};

}  // namespace brindlow
