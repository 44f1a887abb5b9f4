#pragma once

#include <span>
#include <string>

#include "engine/data/Guid.h"

namespace brindlow {

class GuideDataManager;

// How often a step was failed.
struct StepAnalytics {
  explicit StepAnalytics(engine::Guid stepId) : StepId(stepId) {}

  int MinorFailCount = 0;
  int CriticalFailCount = 0;
  engine::Guid StepId;
  bool Failed = true;
};

// The grade of a run. Each minor failure costs one step's share of 100; a run passes when it has no failures at all, or
// scores above the guide's pass rate without a critical one.
class GuideReport {
 public:
  static constexpr const char* FAILURE = "failure";
  static constexpr const char* FAILURES = "failures";

  GuideReport(std::span<const StepAnalytics> failures, const GuideDataManager& guide);

  int TotalMinorFailures() const { return totalMinorFailures_; }
  int TotalCriticalFailures() const { return totalCriticalFailures_; }
  bool Failed() const { return failed_; }
  const std::string& Report() const { return report_; }    // the failed steps
  const std::string& Summary() const { return summary_; }  // counts, hints and verdict

 private:
  void AddFailure(const StepAnalytics& failure, const GuideDataManager& guide);

  int totalMinorFailures_ = 0, totalCriticalFailures_ = 0;
  bool failed_ = true;
  std::string report_, summary_;
};

}  // namespace brindlow
