#include "guides/model/GuideReport.h"

#include <fmt/format.h>

#include "guides/model/GuideDataManager.h"

namespace brindlow {

namespace {

// For a score that doesn't pass; nothing for a near miss.
const char* Advice(float score, float passRate) {
  if (score < 0.4f * passRate) return "If available, try again at training level 0 (AutoPlayback).\n";
  if (score < 0.5f * passRate) return "Try again at training level 1.\n";
  if (score < 0.6f * passRate) return "Try again at a lower training level.\n";
  if (score < 0.8f * passRate) return "Try again at this level.\n";
  return "";
}

const char* Failures(int count) {
  return count == 1 ? GuideReport::FAILURE : GuideReport::FAILURES;
}

}  // namespace

GuideReport::GuideReport(std::span<const StepAnalytics> failures, const GuideDataManager& guide) {
  for (const StepAnalytics& failure : failures) AddFailure(failure, guide);
  summary_ = fmt::format("You had {} critical {} and {} minor {}.\n", totalCriticalFailures_,
                         Failures(totalCriticalFailures_), totalMinorFailures_, Failures(totalMinorFailures_));
  if (failures.empty())
    report_ = "You passed every step of the guide!";
  else
    summary_ +=
        "\nAny failed steps are highlighted in the outline panel.\n"
        "\nYou may select a step using the outline panel to attempt it again.\n";

  const auto steps = static_cast<float>(guide.Steps().size());
  const auto passRate = static_cast<float>(guide.PassRate());
  const float score = 100 * (steps - static_cast<float>(totalMinorFailures_)) / steps;
  const bool scoresEnough = failures.empty() || score > passRate;
  failed_ = !scoresEnough || totalCriticalFailures_ > 0;
  if (!scoresEnough) summary_ += Advice(score, passRate);
  if (!failed_) summary_ += "You successfully completed this guide.\n";
}

void GuideReport::AddFailure(const StepAnalytics& failure, const GuideDataManager& guide) {
  report_ += fmt::format("You failed {}:\n'{}'\n", guide.TaskAndStepText(failure.StepId),
                         guide.GetStepDescription(failure.StepId));
  if (guide.StepIsCritical(failure.StepId)) report_ += "This step was critical.\n";
  totalMinorFailures_ += failure.MinorFailCount;
  totalCriticalFailures_ += failure.CriticalFailCount;
}

}  // namespace brindlow
