#pragma once

#include <spawn.h>
#include <sys/wait.h>

#include <gtest/gtest.h>

#include "WholeProgram.h"

// The whole application, signed in, on its start screen. The test fails when the program logs an error that it didn't
// announce: `driver.GetLog().ExpectError("…")`. Pictures go to pictures/SUITE.TEST in the build folder.
//
//   TEST_F(ViewerTest, OpensAModel) {
//     program.OpenModel("Gear drive GU 250");
//     program.Play("click \"Hide\"");
//     EXPECT_TRUE(…);
//   }
//
// A fixture's constructor may prepare `program.Platform()` and the preferences: no frame has run by then.
class WholeProgramTest : public testing::Test {
 protected:
  void SetUp() override { program.SignIn(); }
  void TearDown() override {
    for (const std::string& error : driver.GetLog().TakeUnannounced()) ADD_FAILURE() << "Logged: " << error;
    for (const std::string& error : driver.GetLog().Missing()) ADD_FAILURE() << "Never logged: " << error;
  }

  WholeProgram program{
      {.pictures = BINARY_FOLDER "/pictures/" + NameOf(*testing::UnitTest::GetInstance()->current_test_info())}};
  engine::Driver& driver = program.Driver();

 private:
  static std::string NameOf(const testing::TestInfo& test) {
    return std::string(test.test_suite_name()) + "." + test.name();
  }

  // When a test program is asked for several tests, it runs each in a process of its own, as ctest does.
  class EachApart : public testing::EmptyTestEventListener {
    void OnTestProgramStart(const testing::UnitTest& tests) override {
      if (tests.test_to_run_count() < 2) return;
      std::string failed;
      for (int i = 0; i < tests.total_test_suite_count(); ++i)
        for (int j = 0; j < tests.GetTestSuite(i)->total_test_count(); ++j)
          if (const testing::TestInfo& test = *tests.GetTestSuite(i)->GetTestInfo(j);
              test.should_run() && !Passes(test))
            failed += "[  FAILED  ] " + NameOf(test) + "\n";
      fmt::print("\n{}",
                 failed.empty() ? fmt::format("[  PASSED  ] all {} tests\n", tests.test_to_run_count()) : failed);
      std::exit(failed.empty() ? 0 : 1);
    }

    static bool Passes(const testing::TestInfo& test) {
      std::string self = std::filesystem::read_symlink("/proc/self/exe"), filter = "--gtest_filter=" + NameOf(test);
      std::string brief = "--gtest_brief=1";
      char* arguments[] = {self.data(), filter.data(), brief.data(), nullptr};
      pid_t child = 0;
      int status = 1;
      if (posix_spawn(&child, self.c_str(), nullptr, nullptr, arguments, environ) == 0) waitpid(child, &status, 0);
      return status == 0;
    }
  };
  static inline const bool kRunsApart = (testing::UnitTest::GetInstance()->listeners().Append(new EachApart), true);
};
