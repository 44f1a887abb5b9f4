/*
 * Measures the longest frame while a person signs in, then while the settings open and stay for a
 * second.
 */
#include "MeasuredProgram.h"

FIGURES(Start, {"start.signIn", "ms", 11}, {"start.settings", "ms", 11}) {
  bench::MeasuredProgram program;
  program.Play("wait for \"Work on your own\" 60\nwait until idle\nwait 2");
  bench::Report("start.signIn", program.LongestFrame("include sign-in"));
  bench::Report("start.settings", program.LongestFrame("click Settings\nexpect Apply\nwait 1"));
}
