#pragma once

#include <map>
#include <mutex>
#include <string>
#include <string_view>
#include <vector>

namespace platform {

// Misbehaviour on demand, for trying out how a client copes. Set on the command line or at run time.
struct SwitchValues {
  int startingSeconds = 0;  // from the moment it is set
  int startingAnswers = 0;  // connection checks that still say so
  int delay = 0;            // milliseconds before each answer
  int hold = 0;             // all answers wait until it is 0 again
  int failEvery = 0;        // 1: every request
  int failStatus = 500;
  int failSilently = 0;    // 1: without a text
  int cutAfter = 0;        // bytes of a reply's body
  int oldFolders = 0;      // 1: the folder listing in its old form
  int silentSessions = 0;  // 1: sessions start without a server
  int sessionSeconds = 12 * 60 * 60;
};

class Switches {
 public:
  struct Description {
    const char* name;
    const char* meaning;
    int SwitchValues::*value;
  };
  static const std::vector<Description>& All();

  SwitchValues Values() const;
  // False for an unknown name or a value that is no number from 0 up.
  bool Set(std::string_view name, std::string_view value);

  // The site's preferences that replace, or add to, those of the data.
  void SetPreference(std::string name, std::string value);
  std::map<std::string, std::string> Preferences() const;

  // Asked by each connection check; counts the answers.
  bool AnswersStarting();
  bool IsStarting() const;
  // Asked once for each request.
  bool FailsNow();

 private:
  bool IsStartingLocked() const;

  mutable std::mutex mutex_;
  SwitchValues values_;
  std::map<std::string, std::string> preferences_;
  long long startingUntil_ = 0;  // seconds of the steady clock
  int requests_ = 0;
};

}  // namespace platform
