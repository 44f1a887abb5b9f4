/*
 * Turns a finished run into two texts and a verdict, all within the constructor. Failures and then
 * undone steps are added to the report and to two totals. The summary, score and verdict are
 * worked out from those totals, so both loops must come first.
 */
#include "guides/model/GuideReport.h"

#include <fmt/format.h>

#include "guides/model/GuideDataManager.h"

namespace brindlow {

namespace {

// For a score that doesn't pass; nothing for a near miss. Level 1 is the lowest that can be chosen.
const char* Advice(float score, float passRate, GuideDifficulty level) {
  // With a pass rate of 80, a score below 40 suggests level 1, below 48 a lower level, below 64
  // the same level, and from 64 up nothing. At level 1 the first two are skipped, so a score of 30
  // gets the third.
  const bool hasLowerLevel = level > GuideDifficulty::Level1;
  if (hasLowerLevel && score < 0.5f * passRate) return "Try again at training level 1.\n";
  if (hasLowerLevel && score < 0.6f * passRate) return "Try again at a lower training level.\n";
  if (score < 0.8f * passRate) return "Try again at this level.\n";
  return "";
}

const char* Failures(int count) {
  return count == 1 ? GuideReport::FAILURE : GuideReport::FAILURES;
}

}  // namespace

GuideReport::GuideReport(const GuideRun& run, const GuideDataManager& guide) {
  for (const StepAnalytics& failure : run.Failures) AddFailure(failure, guide);
  for (const engine::Guid step : run.StepsNotDone) AddStepNotDone(step, guide);
  summary_ = fmt::format("You had {} critical {} and {} minor {}.\n", totalCriticalFailures_,
                         Failures(totalCriticalFailures_), totalMinorFailures_, Failures(totalMinorFailures_));
  if (const size_t count = run.StepsNotDone.size(); count > 0)
    summary_ += fmt::format("{} not done.\n", count == 1 ? "1 step was" : fmt::format("{} steps were", count));
  if (run.IsFaultless())
    report_ = "You passed every step of the guide!";
  else
    summary_ +=
        "\nAny failed steps are highlighted in the outline panel.\n"
        "\nYou may select a step using the outline panel to attempt it again.\n";

  const auto steps = static_cast<float>(guide.Steps().size());
  const auto passRate = static_cast<float>(guide.PassRate());
  // 20 steps with 3 minor failures score 85. Repeated failures of one step all count, so 4 steps
  // with 5 failures give -25.
  const float score = 100 * (steps - static_cast<float>(totalMinorFailures_)) / steps;
  // A score equal to the pass rate is not enough. The faultless case is needed for a pass rate of
  // 100, which no score can exceed.
  const bool scoresEnough = run.IsFaultless() || score > passRate;
  // Critical failures don't lower the score, so a run can score 100, get no advice and still fail.
  failed_ = !scoresEnough || totalCriticalFailures_ > 0;
  if (!scoresEnough) summary_ += Advice(score, passRate, run.Level);
  if (!failed_) summary_ += "You successfully completed this guide.\n";
}

void GuideReport::AddFailure(const StepAnalytics& failure, const GuideDataManager& guide) {
  AddStep("You failed", failure.StepId, guide);
  totalMinorFailures_ += failure.MinorFailCount;
  totalCriticalFailures_ += failure.CriticalFailCount;
}

void GuideReport::AddStepNotDone(engine::Guid step, const GuideDataManager& guide) {
  AddStep("You have not done", step, guide);
  ++(guide.StepIsCritical(step) ? totalCriticalFailures_ : totalMinorFailures_);
}

void GuideReport::AddStep(const char* verdict, engine::Guid step, const GuideDataManager& guide) {
  report_ += fmt::format("{} {}:\n'{}'\n", verdict, guide.TaskAndStepText(step), guide.GetStepDescription(step));
  if (guide.StepIsCritical(step)) report_ += "This step was critical.\n";
}

}  // namespace brindlow
