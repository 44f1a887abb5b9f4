/*
 * Runs the web client against a platform in a process of its own, whose delays and start-up
 * answers the tests change with Switch. The tests follow the client through checking the
 * connection, signing in and handling sessions, and also cover late answers, cancelled requests
 * and a change of platform. Many calls report success as an empty text and failure as a message.
 * Creating a client again replaces the one that Client() returns, which is how a test moves to
 * another address.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/core/Workers.h"
#include "engine/core/World.h"
#include "Switch.h"
#include "web/ConnectionValidationManager.h"
#include "web/Escaping.h"
#include "web/PreferenceManager.h"
#include "web/WebClientManager.h"

using namespace brindlow;
using testing::EndsWith;
using testing::HasSubstr;
using testing::StartsWith;

namespace {

constexpr auto kUser = PlatformProcess::kUser, kPassword = PlatformProcess::kPassword;

class WebClientTest : public testing::Test {
 protected:
  WebClientTest() { WebClientManager::Create(server_.Address()); }
  std::shared_ptr<WebClientManager> Client() { return WebClientManager::Instance(); }
  // The leading colons reach the function in Switch.h, which this member of the same name would
  // otherwise hide.
  void Switch(const std::string& switches) { ::Switch(server_, switches); }

  engine::World world_;
  PlatformProcess server_;
};

}  // namespace

TEST_F(WebClientTest, ChecksTheConnectionAndSignsIn) {
  EXPECT_EQ(Client()->CheckValidOstrelAsync().Result(), "");
  EXPECT_FALSE(Client()->ServerID().IsEmpty());
  EXPECT_THAT(Client()->SignInAsync(kUser, "wrong").Result(), StartsWith("Failed to sign in: "));
  EXPECT_FALSE(Client()->IsSignedIn());
  EXPECT_EQ(Client()->SignInAsync(kUser, kPassword).Result(), "");
  EXPECT_TRUE(Client()->IsSignedIn());
  // The plus sign has to be escaped on its way, since a bare one in a form stands for a space.
  EXPECT_EQ(Client()->UserName(), "ada+test");
  EXPECT_TRUE(Client()->GetRunningSessionsAsync().Result());

  Client()->SignOut();
  EXPECT_FALSE(Client()->IsSignedIn());
  EXPECT_THAT(Client()->GetRunningSessionsAsync().Result().Error, StartsWith("Please sign in"));
}

TEST_F(WebClientTest, IsDisabledWhileThePlatformStarts) {
  Switch("starting-answers=1");
  EXPECT_THAT(Client()->CheckValidOstrelAsync().Result(), EndsWith("(ServiceUnavailable) StartupInProgress."));
  // The failed check has disabled the client, so calls end with this text until a later check
  // succeeds.
  EXPECT_EQ(Client()->GetPreferencesAsync().Result().Error, kWorkingOffline);
  EXPECT_EQ(Client()->SignInAsync(kUser, kPassword).Result(), kWorkingOffline);
  EXPECT_EQ(Client()->CheckValidOstrelAsync().Result(), "");
  EXPECT_TRUE(Client()->GetPreferencesAsync().Result());
}

TEST_F(WebClientTest, AnAbandonedCheckCountsNoMore) {
  Switch("delay=5000&starting-answers=1");
  auto abandoned = Client()->CheckValidOstrelAsync();
  // It must also stay well below the delay of 5 seconds, or the first check would be over before
  // the second begins.
  std::this_thread::sleep_for(std::chrono::milliseconds(1500));  // until it has arrived, on a busy machine too
  Switch("delay=0");
  EXPECT_THAT(Client()->CheckValidOstrelAsync().Result(), EndsWith("StartupInProgress."));
  EXPECT_EQ(abandoned.Result(), "");
  // The older check ends last and well, but the newer one has found the platform still starting,
  // and its finding stands.
  EXPECT_FALSE(Client()->IsEnabled());
}

TEST_F(WebClientTest, TheEndOfTheProgramWaitsForNoReply) {
  Switch("delay=20000");
  std::atomic<bool> hasBegun = false;  // on a busy machine that takes a while, and other jobs are dropped
  auto request = engine::StartJob([&] {
    hasBegun = true;
    hasBegun.notify_one();
    return Client()->GetPreferencesAsync().Result();
  });
  // Blocks until the job has changed the value, so that Finish meets a job that has begun.
  hasBegun.wait(false);
  std::this_thread::sleep_for(std::chrono::milliseconds(50));
  engine::Workers::Finish();
  // Asked before Result, which would wait for the job and so hide that Finish had left it running.
  EXPECT_TRUE(request.IsComplete());
  EXPECT_THAT(request.Result().Error, HasSubstr("cancelled"));
}

TEST_F(WebClientTest, SessionsSurviveTheirNames) {
  ASSERT_EQ(Client()->SignInAsync(kUser, kPassword).Result(), "");
  const engine::Guid output = engine::Guid::Parse("7e573000-0000-4000-8000-000000000001").value();
  // Contains characters with a meaning in addresses, forms or XML (& " # % +) and letters beyond
  // ASCII, so a missing or doubled escape changes the name.
  const std::string name = "Linie 3 & \"Größe\" #2 50% + привод";
  const Reply<int> port = Client()->CreateSessionAsync("ada", name, true, {}).Result();
  ASSERT_TRUE(port) << port.Error;
  EXPECT_GT(*port.Result, 0);
  const auto running = Client()->GetRunningSessionsAsync().Result();
  ASSERT_TRUE(running) << running.Error;
  EXPECT_EQ(running.Result->back().name, name);
  // A name can be used by one running session at a time, so the second attempt is refused.
  EXPECT_THAT(Client()->CreateSessionAsync("ada", name, true, {}).Result().Error,
              StartsWith("The session is running, and you haven't been invited"));
  EXPECT_NE(Client()->SaveSessionAsync(name, engine::Guid::New(), "").Result(), "");  // no such model
  // Saving comes before closing, while the session is still running; afterwards it must appear
  // among the saved ones with this model.
  EXPECT_EQ(Client()->SaveSessionAsync(name, output, "").Result(), "");
  EXPECT_EQ(Client()->CloseSessionAsync(name).Result(), "");
  const auto saved = Client()->GetSavedSessionsAsync(true).Result();
  ASSERT_TRUE(saved) << saved.Error;
  EXPECT_EQ(saved.Result->front().name, name);
  EXPECT_EQ(saved.Result->front().savedModelId, output.ToText());
}

TEST_F(WebClientTest, TellsWhatWentWrong) {
  const auto notThere = Client()->TestEndPoint("no/such/page", true, false).Result();
  // A page that isn't there gives its status code, as the platform did answer.
  EXPECT_EQ(notThere, 404);
  // Nothing is expected to listen on port 1, so the connection fails without a platform.
  WebClientManager::Create("http://127.0.0.1:1");
  EXPECT_THAT(Client()->CheckValidOstrelAsync().Result(), WebClientManager::kNotLocated);
  // A malformed address is rejected on creation, before a request is made.
  EXPECT_THROW(WebClientManager::Create("no address"), HttpError);
}

TEST_F(WebClientTest, PreferencesArriveOnTheMainThread) {
  PreferenceManager& preferences = PreferenceManager::Instance();
  EXPECT_TRUE(preferences.ShowFullLaserPointer());
  preferences.BeginRefresh();
  // A second refresh during the first must not leave the manager processing forever.
  preferences.BeginRefresh();
  // The limit of 2000 frames with 5 ms each gives it at least 10 seconds, after which a stuck
  // refresh fails the test instead of hanging it.
  for (int frame = 0; preferences.IsProcessing() && frame < 2000; ++frame) {
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
    world_.RunFrame(0.005);
  }
  EXPECT_FALSE(preferences.IsProcessing());
  EXPECT_EQ(preferences.LastError(), "");
}

// Someone who chooses another platform must not get the answers of the one before.
TEST_F(WebClientTest, AnswersAreThoseOfThePlatformChosenLast) {
  ConnectionValidationManager& validation = ConnectionValidationManager::Instance();
  PreferenceManager& preferences = PreferenceManager::Instance();
  // Slow enough for the first platform's answers to arrive after the other address has been
  // chosen.
  Switch("delay=300");
  validation.StartOstrelValidateRequest();
  preferences.BeginRefresh();
  WebClientManager::Create("http://127.0.0.1:1");
  validation.StartOstrelValidateRequest();
  preferences.BeginRefresh();
  for (int frame = 0; (validation.IsChecking() || preferences.IsProcessing()) && frame < 2000; ++frame) {
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
    world_.RunFrame(0.005);
  }
  // The first platform would have answered well, so a valid state or an empty error here would
  // come from its late answers.
  EXPECT_FALSE(validation.IsValid());
  EXPECT_THAT(validation.Error(), WebClientManager::kNotLocated);
  EXPECT_NE(preferences.LastError(), "");
}

TEST(Escaping, FollowsThreeRules) {
  const std::string text = "a b+ü/~&#%\"";
  // The ü is two bytes in UTF-8, hence %C3%BC. Data escapes the separators too, while Uri leaves +
  // / & # alone. FormValue writes a space as + and its hex digits in lower case. Name keeps spaces
  // and letters readable and escapes / & # and %. All four escape the percent sign, or it would
  // read as the start of an escape.
  EXPECT_EQ(Escaping::Data(text), "a%20b%2B%C3%BC%2F~%26%23%25%22");
  EXPECT_EQ(Escaping::Uri(text), "a%20b+%C3%BC/~&#%25%22");
  EXPECT_EQ(Escaping::FormValue(text), "a+b%2b%c3%bc%2f~%26%23%25%22");
  EXPECT_EQ(Escaping::Name(text), "a b+ü%2F~%26%23%25\"");
}
