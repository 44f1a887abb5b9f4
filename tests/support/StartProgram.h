#pragma once

#include <memory>
#include <stdexcept>
#include <string>

#include "engine/app/Application.h"

// A program without window and headset; its driver stands in for the person.
inline std::unique_ptr<engine::Application> StartProgram(engine::ApplicationOptions options = {}) {
  options.withDisplay = options.withHeadset = false;
  std::string fault;
  auto application = engine::Application::Start(std::move(options), fault);
  if (!application) throw std::runtime_error(fault);
  return application;
}
