#pragma once

#include <cstdint>
#include <deque>
#include <mutex>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// Records the log from its construction on, and distinguishes announced errors from unexpected ones. A `part` is a
// piece of a line; * in it stands for any characters. Any thread.
class LogWatch {
 public:
  LogWatch();
  ~LogWatch();
  LogWatch(const LogWatch&) = delete;
  LogWatch& operator=(const LogWatch&) = delete;

  void ExpectError(std::string part);  // from now on such errors are in order, and at least one must come
  void AllowError(std::string part);   // the same, but none need come

  std::vector<std::string> TakeUnannounced();
  std::vector<std::string> Missing() const;  // expected errors that have not come
  // Whether such a line was written, at any level. It then counts no more.
  bool TakeLine(std::string_view part);

 private:
  struct Announcement {
    std::string part;
    bool isDue;
  };
  void Note(std::string_view line, bool isError);

  mutable std::mutex mutex_;
  std::vector<Announcement> announcements_;
  std::vector<std::string> unannounced_;
  std::deque<std::string> lines_;
  uint64_t listener_ = 0;
};

}  // namespace engine
