/*
 * Builds the records of tool activators, from a document or new for a step, and completes the tool
 * names of older files.
 */
#include "guides/model/records/Tool.h"

#include "guides/objects/ToolActivator.h"

namespace brindlow::Data {

std::string CurrentToolName(std::string_view storedName) {
  // FlatScrewdriver becomes FlatScrewdriverClockwise; a name that has its direction already is
  // returned unchanged.
  const bool lacksDirection = storedName == "FlatScrewdriver" || storedName == "PhillipsScrewdriver";
  return std::string(storedName) + (lacksDirection ? "Clockwise" : "");
}

Tool::Tool(const GuideXML::Tool& read) : name_(CurrentToolName(read.Name)) {
  ReadInstances(read);
}

void Tool::ReadInstances(const GuideXML::Tool& read) {
  for (const GuideXML::ToolPosition& instance : read.ToolInstances) Append(instances_, instance, *this);
}

ToolInstance& Tool::CreateNewToolInstance(ToolActivator& activator, engine::Guid stepId) {
  // The new record is hidden and at zero until its step data is saved.
  ToolInstance& instance = Append(instances_, *this, stepId);
  instance.SetActivator(&activator);
  return instance;
}

}  // namespace brindlow::Data
