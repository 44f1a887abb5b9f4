/*
 * Hands the two button actions straight to the ApplicationManager, with nothing of its own in
 * between.
 */
#include "shell/start/ApplicationControls.h"

#include "engine/data/Fields.h"
#include "shell/ApplicationManager.h"

namespace brindlow {

COMPONENT(ApplicationControls, METHOD(Home), METHOD(Exit))

void ApplicationControls::Home() {
  ApplicationManager::Instance().Home();
}

void ApplicationControls::Exit() {
  ApplicationManager::Instance().Exit();
}

}  // namespace brindlow
