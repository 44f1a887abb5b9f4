/*
 * On waking, reads the process's own command line to decide on the proxy, prints the log's header
 * with the result, and leaves a callback on the splash panel that loads the next scene in the
 * background.
 */
#include "start/BootstrapManager.h"

#include <fstream>
#include <iostream>
#include <iterator>

#include "engine/data/Fields.h"
#include "engine/scene/Scenes.h"
#include "shell/ApplicationManager.h"
#include "shell/LogHeader.h"
#include "start/DefaultPlatform.h"
#include "start/SplashViewModel.h"

namespace brindlow {

COMPONENT(BootstrapManager, FIELD(splashPanel_).Required())

namespace {

// The program's path and its arguments, parted by blanks.
std::string CommandLine() {
  std::ifstream file("/proc/self/cmdline", std::ios::binary);
  std::string line{std::istreambuf_iterator<char>(file), {}};
  // Linux puts a null byte after each argument. The last one is dropped, or it would turn into a
  // trailing blank: "app\0-ignoreProxy\0" becomes "app -ignoreProxy".
  if (line.ends_with('\0')) line.pop_back();
  std::replace(line.begin(), line.end(), '\0', ' ');
  return line;
}

}  // namespace

void BootstrapManager::OnWake() {
  const std::string commandLine = CommandLine();
  // A plain search in the text, so a longer argument that contains the flag counts too.
  const bool ignoresProxy = commandLine.find(CLA_IGNORE_PROXY) != std::string::npos;
  ApplicationManager::Instance().SetUseNullProxy(ignoresProxy);
  std::cout << LogHeader(commandLine, DefaultPlatform(), ignoresProxy) << std::flush;
  splashPanel_->SetOnCompleted([] { engine::Scenes::LoadInBackground("CoreUI"); });
}

}  // namespace brindlow
