#pragma once

#include <string>
#include <vector>

#include "engine/data/Guid.h"
#include "guides/model/DifficultyManager.h"

namespace brindlow {

class GuideDataManager;

// How often a step was failed.
struct StepAnalytics {
  explicit StepAnalytics(engine::Guid stepId) : StepId(stepId) {}

  int MinorFailCount = 0;
  int CriticalFailCount = 0;
  engine::Guid StepId;
  bool EndedGuide = false;  // the guide was ended on it, undone
  bool Failed = true;
};

// What a run has come to when its guide ends.
struct GuideRun {
  std::vector<StepAnalytics> Failures = {};
  std::vector<engine::Guid> StepsNotDone = {};  // neither completed nor failed
  GuideDifficulty Level = GuideDifficulty::Level1;

  bool IsFaultless() const { return Failures.empty() && StepsNotDone.empty(); }
};

// The grade of a run. Each minor failure costs one step's share of 100; a run passes when it is faultless, or scores
// above the guide's pass rate without a critical failure. A step that was not done counts as one failure.
class GuideReport {
 public:
  static constexpr const char* FAILURE = "failure";
  static constexpr const char* FAILURES = "failures";

  GuideReport(const GuideRun& run, const GuideDataManager& guide);

  bool Failed() const { return failed_; }
  const std::string& Report() const { return report_; }    // the steps that were failed or not done
  const std::string& Summary() const { return summary_; }  // counts, hints and verdict

  // No caller yet.
  int TotalMinorFailures() const { return totalMinorFailures_; }
  int TotalCriticalFailures() const { return totalCriticalFailures_; }

 private:
  void AddFailure(const StepAnalytics& failure, const GuideDataManager& guide);
  void AddStepNotDone(engine::Guid step, const GuideDataManager& guide);
  void AddStep(const char* verdict, engine::Guid step, const GuideDataManager& guide);

  int totalMinorFailures_ = 0, totalCriticalFailures_ = 0;
  bool failed_ = true;
  std::string report_, summary_;
};

}  // namespace brindlow
