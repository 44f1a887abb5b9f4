#pragma once

#include <string>
#include <vector>

#include "guides/model/package/GuideXML.h"
#include "guides/model/records/RecordList.h"
#include "shell/Property.h"

namespace brindlow::Data {

class Step {
  TEXT_PROPERTY(Description)
  PROPERTY(engine::Vec3, TetherPosition, 0)  // zero: no tether

 public:
  explicit Step(const GuideXML::Step& read);  // one without an id gets a new one

  engine::Guid TaskID, StepID;

  bool IsCritical() const { return isCritical_; }
  void SetAsCritical(bool isCritical) { isCritical_ = isCritical; }
  const std::optional<std::string>& Alignment() const { return alignment_; }
  void SetStepAlignment(const std::string& alignment);  // only "Left", "Center", "Right" or "Justified"

 private:
  std::optional<std::string> alignment_;
  bool isCritical_;
};

class Task {
  TEXT_PROPERTY(Description)

 public:
  explicit Task(const GuideXML::Task& read);  // always has an id and a step, and its steps carry that id

  engine::Guid Id() const { return id_; }
  const std::vector<Step>& Steps() const { return steps_; }
  Step& StepAt(size_t index) { return steps_.at(index); }

  void GenerateGuid() { id_ = engine::Guid::New(); }
  void GenerateStepArray();  // just "Step 1"

 private:
  engine::Guid id_;
  std::vector<Step> steps_;
};

}  // namespace brindlow::Data
