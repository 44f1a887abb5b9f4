#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/data/Bytes.h"
#include "engine/data/Record.h"
#include "layout/alignment/swap/SwapComponentConfiguration.h"

namespace brindlow {

class CADFile;
class SwapComponentConfigurationPanel;
class SwapComponentManager;

// Lists, applies, records and saves swap configurations. They are experiences of the layout's base model.
class SwapComponentConfigurationManager : public engine::Component {
  RECORD(SwapComponentConfigurationManager);

 public:
  void ProcessSwapConfigurations();  // fetches the stored ones
  void ProcessNetworkedConfigurationXML(const std::string& text);
  void AddConfigurations(std::vector<SwapComponentConfiguration> configurations);

  // Both take the place of a configuration that is still loading. Records that don't fit the layout are skipped.
  void LoadDefaultConfiguration();
  void LoadConfiguration(SwapComponentConfiguration configuration);
  bool IsLoading() const { return loading_.IsRunning(); }

  // What is shown: paint on a hidden original or a hidden alternative is left out.
  SwapComponentConfiguration GetCurrentConfiguration(std::string name) const;
  void SaveConfiguration(std::string name);
  static engine::Bytes SaveConfigurationToZipBytes(const SwapComponentConfiguration& configuration);

 protected:
  void OnWake() override;

 private:
  engine::Routine FetchConfigurations(std::shared_ptr<CADFile> model);
  engine::Routine MonitorConfigurationLoad(SwapComponentConfiguration configuration);
  engine::Task<> SwapComponents(std::vector<SwappedComponentInstance>& records);
  engine::Routine MonitorBackgroundSave(SwapComponentConfiguration configuration);

  engine::Ref<SwapComponentManager> swapComponentManager_;
  engine::Ref<SwapComponentConfigurationPanel> swapComponentConfigurationPanel_;
  engine::RoutineHandle loading_;
};

}  // namespace brindlow
