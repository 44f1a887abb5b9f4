#pragma once

#include "guides/model/records/StepData.h"

namespace brindlow::Data {

class Tool;

// A tool activator. It exists on exactly one step.
class ToolInstance {
  PROPERTY(engine::Ref<ToolActivator>, Activator)

 public:
  ToolInstance(const GuideXML::ToolPosition& read, Data::Tool& tool) : tool_(tool), id_(read.Id), stepData_(read) {}
  ToolInstance(Data::Tool& tool, engine::Guid stepId)
      : tool_(tool), id_(engine::Guid::New()), stepData_(stepId, false) {}

  Data::Tool& Tool() const { return tool_; }
  engine::Guid Id() const { return id_; }
  Data::StepData& StepData() { return stepData_; }

 private:
  Data::Tool& tool_;
  engine::Guid id_;
  Data::StepData stepData_;
};

// The activators of one kind of tool.
class Tool {
 public:
  explicit Tool(const GuideXML::Tool& read);
  explicit Tool(std::string name) : name_(std::move(name)) {}
  Tool(const Tool&) = delete;

  const std::string& Name() const { return name_; }  // of an ActivatorType
  const RecordList<ToolInstance>& Instances() const { return instances_; }
  void ReadInstances(const GuideXML::Tool& read);  // adds them
  ToolInstance& CreateNewToolInstance(ToolActivator& activator, engine::Guid stepId);
  void RemoveToolInstance(const ToolInstance& record) { Remove(instances_, record); }

 private:
  std::string name_;
  RecordList<ToolInstance> instances_;
};

// Older files have screwdrivers without a direction: they turn clockwise.
std::string CurrentToolName(std::string_view storedName);

}  // namespace brindlow::Data
