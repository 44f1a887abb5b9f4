/*
 * Checks what the client does when the platform no longer accepts its session. A small HTTP server
 * in the same process plays the platform and counts sign-ins, requests and answers. A refused call
 * makes the client sign in again with the password it knows and repeat the call; if that isn't
 * possible, calls that store something turn to the user through the prompt. The fixture has
 * already signed in once, so the expected number of sign-ins includes that one.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <httplib.h>

#include "engine/core/World.h"
#include "shell/RunningSave.h"
#include "web/ISignInPrompt.h"
#include "web/WebClientManager.h"

using namespace brindlow;
using testing::EndsWith;

namespace {

constexpr const char* kRefusal = "Your sign-in has expired.";

// A platform with one valid session at a time, which it may end, and one password.
class Platform {
 public:
  Platform() {
    // One request for each connection, so that no idle connection keeps a server thread busy.
    server_.set_keep_alive_max_count(1);
    server_.Post("/SignIn", [this](const httplib::Request& request, httplib::Response& response) {
      std::this_thread::sleep_for(std::chrono::milliseconds(50));  // so that others arrive meanwhile
      // Counted before the password is checked, so failed attempts are included.
      ++signIns;
      if (!request.body.ends_with("Password=" + password)) return Refuse(response);
      // The session bears the number of its sign-in. A new sign-in therefore ends the session
      // before it: after the second, only "session=2" is accepted.
      session_ = signIns.load();
      response.set_header("Set-Cookie", "session=" + std::to_string(session_) + "; Path=/");
      response.set_content("Sign-in successful", "text/plain");
    });
    const auto answer = [this](const httplib::Request& request, httplib::Response& response) {
      ++requests;
      const bool isValid = request.get_header_value("Cookie") == "session=" + std::to_string(session_);
      if (!isValid || refusesAll) return Refuse(response);
      ++answers;
      response.set_content("7", "text/plain");
    };
    // These patterns match every path. The server tries handlers in the order they were added, so
    // /SignIn has to come first.
    server_.Get(".*", answer).Post(".*", answer);
    // Binding comes before the thread starts, because the client needs the port number for its
    // address.
    const int port = server_.bind_to_any_port("127.0.0.1");
    thread_ = std::thread([this] { server_.listen_after_bind(); });
    WebClientManager::Create("http://127.0.0.1:" + std::to_string(port));
  }
  ~Platform() {
    // Stopping makes the listening thread return. Without that the join would wait forever.
    server_.stop();
    thread_.join();
  }
  // No sign-in gets the number -1, so no cookie matches until the next one.
  void EndSessions() { session_ = -1; }

  // The server's threads change these while the test reads them, hence the atomics. The two
  // strings below are plain, so set them only while no request is under way.
  std::atomic<int> signIns = 0, requests = 0, answers = 0;
  std::atomic<bool> refusesAll = false;
  std::string password = "first", refusal = kRefusal;

 private:
  void Refuse(httplib::Response& response) const {
    response.status = 401;
    response.set_content(refusal, "text/plain");
  }
  httplib::Server server_;
  std::thread thread_;
  std::atomic<int> session_ = -1;
};

class SignInKeeperTest : public testing::Test {
 protected:
  // The members exist by now, so the platform is listening and the client has its address.
  SignInKeeperTest() { EXPECT_EQ(Client().SignInAsync("ada@example.com", "first").Result(), ""); }
  WebClientManager& Client() { return *WebClientManager::Instance(); }
  engine::Job<Reply<std::string>> Ask() { return Client().GetRunningSessionsChecksumAsync(); }

  engine::World world_;
  Platform platform_;
};

// Nobody answers it.
class SilentPrompt : public engine::Object, public ISignInPrompt {
 public:
  SilentPrompt() { Instance = this; }
  void Ask(std::shared_ptr<WebClientManager>, const std::string&, std::function<void(bool)> answer) override {
    // The callbacks are kept but not called, which leaves the calls behind them waiting.
    answers.push_back(std::move(answer));
  }
  std::vector<std::function<void(bool)>> answers;
};

// Signs in as somebody, or declines.
class Prompt : public engine::Object, public ISignInPrompt {
 public:
  Prompt() { Instance = this; }
  void Ask(std::shared_ptr<WebClientManager> client, const std::string& reason,
           std::function<void(bool)> answer) override {
    reasons.push_back(reason);
    // An empty password means that the user declines. Otherwise the answer is true only if the
    // sign-in brought no error text. The callback may be empty, so it is tested first.
    if (answer) answer(!password.empty() && client->SignInAsync("bob@example.com", password).Result().empty());
  }
  std::vector<std::string> reasons;
  std::string password;
};

}  // namespace

TEST_F(SignInKeeperTest, CallsAtTheSameTimeSignInAgainOnceAndAreRepeated) {
  platform_.EndSessions();
  std::vector<engine::Job<Reply<std::string>>> calls;
  for (int i = 0; i < 6; ++i) calls.push_back(Ask());
  for (auto& call : calls) EXPECT_EQ(call.Result().Result, "7");
  // The fixture's sign-in and a single new one for all six calls. The platform's delay of 50 ms
  // lets the others arrive while it is under way.
  EXPECT_EQ(platform_.signIns, 2);
  EXPECT_EQ(platform_.answers, 6);
  EXPECT_TRUE(Client().IsSignedIn());
}

TEST_F(SignInKeeperTest, ARefusalForGoodLeadsToNoLoop) {
  platform_.refusesAll = true;
  for (int i = 0; i < 5; ++i) EXPECT_FALSE(Ask().Result());
  EXPECT_EQ(platform_.signIns, 2);
  // The first call is sent, refused, and sent again after the new sign-in, which makes 2 requests.
  // The other four are sent once each without another sign-in: 2 + 4 = 6.
  EXPECT_EQ(platform_.requests, 6);
}

TEST_F(SignInKeeperTest, WithAnotherPasswordTheUserIsAskedAndWhatTheyStoreGoesOn) {
  bool wasTold = false;
  // The listener refers to a local variable, so it has to be cleared before the test ends.
  WebClientManager::SignInChanged.Add(nullptr, [&] { wasTold = true; });
  Prompt prompt;
  platform_.EndSessions();
  platform_.password = "second";
  for (int i = 0; i < 3; ++i) EXPECT_FALSE(Ask().Result());
  // The known password fails once and isn't tried again by the other two calls.
  EXPECT_EQ(platform_.signIns, 2);
  EXPECT_FALSE(Client().IsSignedIn());
  EXPECT_EQ(Client().SignedInUserName(), "ada@example.com");

  const auto create = [&] {
    auto call = Client().CreateSessionAsync("ada", "Review", true, {});
    while (!call.IsComplete()) world_.RunFrame(0.01);
    return call.Result();
  };
  EXPECT_THAT(create().Error, EndsWith(kRefusal));
  EXPECT_TRUE(wasTold);
  prompt.password = "second";
  EXPECT_EQ(create().Result, 7);
  EXPECT_THAT(prompt.reasons, testing::Each(kRefusal));
  // Only the call after bob's sign-in was answered; the earlier ones were all refused.
  EXPECT_EQ(platform_.answers, 1);
  EXPECT_EQ(Client().SignedInUserName(), "bob@example.com");
  WebClientManager::SignInChanged.Clear();
}

// After a sign-in that didn't help, other refusals lead to no new one for a while.
TEST_F(SignInKeeperTest, WhatTheUserStoresAsksForASignInThatIsNotRenewed) {
  Prompt prompt;
  const auto create = [&] {
    auto call = Client().CreateSessionAsync("ada", "Review", true, {});
    while (!call.IsComplete()) world_.RunFrame(0.01);
    return call.Result();
  };
  platform_.refusesAll = true;
  EXPECT_FALSE(create());
  // The renewed sign-in itself succeeds here, and only the repeated call is refused, so there is
  // nothing to ask the user.
  EXPECT_THAT(prompt.reasons, testing::IsEmpty());

  platform_.refusesAll = false;
  platform_.EndSessions();
  prompt.password = "first";
  EXPECT_EQ(create().Result, 7);
  // The client doesn't renew the sign-in by itself so soon after the last time, so this call has
  // to ask.
  EXPECT_EQ(prompt.reasons.size(), 1u);
}

TEST_F(SignInKeeperTest, AWrongPasswordIsNoExpiredSignIn) {
  platform_.refusal = "";
  // A refusal of the sign-in itself is about the name and password, and the message must say so
  // instead of speaking of an ended session.
  EXPECT_THAT(Client().SignInAsync("ada@example.com", "wrong").Result(), EndsWith("this user name and password."));
}

TEST_F(SignInKeeperTest, AnEndingProgramWaitsForNoAnswer) {
  SilentPrompt prompt;
  platform_.EndSessions();
  platform_.password = "second";
  auto call = Client().CreateSessionAsync("ada", "Review", true, {});
  while (prompt.answers.size() < 2) world_.RunFrame(0.01);  // the news that the sign-in has ended, then the call's own
  EXPECT_FALSE(call.IsComplete());
  // Releases the waiting call with a failure, though no callback was called. Otherwise Result
  // would block. The setting is shared, so it is put back for the tests that follow.
  RunningSave::SetMayAsk(false);
  EXPECT_FALSE(call.Result());
  RunningSave::SetMayAsk(true);
}
