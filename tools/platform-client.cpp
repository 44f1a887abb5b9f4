// Talks to a web platform from the command line, through the application's own client.
#include <cstdio>
#include <cstdlib>
#include <iostream>

#include <fmt/format.h>

#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/data/File.h"
#include "shell/DisplayText.h"
#include "web/ListingPageQuery.h"
#include "web/WebClientManager.h"

using namespace brindlow;
using engine::Guid;

namespace {

constexpr std::string_view kUsage = R"(usage: platform-client ADDRESS COMMAND [ARGUMENT…]

  check                          whether the platform answers
  models | guides | panoramas | experiences
                                 the whole listing, page by page
  search TEXT                    models whose name holds it
  show MODEL                     one model with its experiences
  download MODEL FILE            a model's file
  package EXPERIENCE FILE        an experience's package
  upload MODEL NAME FILE         saves a package as a layout of the model

Signs in when PLATFORM_USER and PLATFORM_PASSWORD are set. MODEL and EXPERIENCE are ids.
)";

// Carries a message meant for the user as it is. It doesn't derive from std::exception, so main
// needs a handler of its own for it.
struct Failure {
  std::string text;
};

// Ends the command by throwing, so code after a call can rely on the condition. The text is built
// by the caller even when all is well.
void Require(bool isGood, const std::string& text) {
  if (!isGood) throw Failure{text};
}

Guid IdOf(const std::string& text) {
  const std::optional<Guid> id = Guid::Parse(text);
  Require(id.has_value(), "\"" + text + "\" is no id");
  return *id;
}

void Print(const Guid& id, const std::string& name, int64_t size) {
  fmt::print("{}  {:>10}  {}\n", id.ToText(), LongExtensions::ToSizeString(size), name);
}

// Finds the concrete type by trying casts, since id, name and size are read from the derived
// types. An item of a type not tried here prints nothing.
void Print(const ModelListingSelectable& item) {
  if (const auto* file = dynamic_cast<const CADFile*>(&item)) Print(file->Id, file->Name, file->FileSize);
  if (const auto* file = dynamic_cast<const ModelAdditionalFile*>(&item)) Print(file->Id, file->Name, file->FileSize);
  if (const auto* guide = dynamic_cast<const Guide*>(&item)) Print(guide->Id, guide->Name, guide->FileSize);
  if (const auto* file = dynamic_cast<const PanoramicFile*>(&item)) Print(file->Id, file->Name, file->FileSize);
}

void List(WebClientManager& client, EDataViewMode mode, const std::string& search = "") {
  constexpr int kPageSize = 100;
  // The total starts at 1 so that the first page is asked for, and then comes from the answer.
  // With 250 items the offsets are 0, 100 and 200.
  for (int offset = 0, total = 1; offset < total; offset += kPageSize) {
    auto query =
        std::make_shared<ListingPageQuery>(mode, offset, kPageSize, SortType::NameAsc, false, search, std::nullopt);
    const ListingPageResult page = client.DownloadSelectableDataPageAsync(query).Result();
    Require(page.Error.empty(), page.Error);
    for (const auto& item : page.Selectables) Print(*item);
    // An empty page ends the loop even if the reported count promises more; otherwise a wrong
    // count would keep it asking.
    total = page.Selectables.empty() ? 0 : page.TotalCount;
  }
}

void Show(WebClientManager& client, Guid id) {
  const auto model = client.GetCADFileAsync(id, false).Result();
  // Has to come before the result is dereferenced below.
  Require(static_cast<bool>(model), model.Error);
  Print(**model.Result);
  for (const auto& experience : (*model.Result)->Experiences)
    fmt::print("  {}  {} ({})\n", experience->Id.ToText(), experience->Name, experience->Type);
}

// The callback remembers the last percentage it printed and stays silent until the whole number
// changes: 0.251 and 0.257 both give 25. Starting at -1 lets 0 be shown. It writes to stderr and
// returns to the start of the line, so the figure is replaced in place.
ProgressCallback ShownProgress() {
  return [last = -1](float value) mutable {
    const int percent = static_cast<int>(value * 100);
    if (percent != std::exchange(last, percent)) fmt::print(stderr, "\r{} %", percent);
  };
}

void Upload(WebClientManager& client, Guid model, const std::string& name, const std::string& file) {
  // Reads the whole file into memory before anything is sent.
  const std::string content = engine::ReadFile(file);
  const auto saved =
      client.ExportFactoryLayoutAsync(model, engine::Bytes(content.begin(), content.end()), false, name, Guid::New())
          .Result();
  // An empty optional is told apart from an error in the answer, and must be ruled out before the
  // error is read.
  Require(saved.has_value(), "not enabled");
  Require(saved->error.empty(), saved->error);
}

void Run(WebClientManager& client, const std::vector<std::string>& words) {
  const std::string& command = words.front();
  // Counts the words after the command, and shows the usage if the number differs. The check and
  // listing commands don't call it and ignore extra words.
  const auto needs = [&](size_t count) { Require(words.size() == count + 1, std::string(kUsage)); };
  if (command == "check") {
    // main has already asked the platform by now and would have stopped on an error, so this just
    // reports.
    fmt::print("{} answers; its data is {}\n", client.HostName(), client.ServerID().ToText());
  } else if (command == "models") {
    List(client, EDataViewMode::CADFiles);
  } else if (command == "guides") {
    List(client, EDataViewMode::Guides);
  } else if (command == "panoramas") {
    List(client, EDataViewMode::Panoramics);
  } else if (command == "experiences") {
    List(client, EDataViewMode::Experiences);
  } else if (command == "search") {
    needs(1);
    List(client, EDataViewMode::CADFiles, words[1]);
  } else if (command == "show") {
    needs(1);
    Show(client, IdOf(words[1]));
  } else if (command == "download" || command == "package") {
    needs(2);
    const Guid id = IdOf(words[1]);
    // Both downloads give the same kind of job, so waiting and error handling are shared.
    engine::Job<Arrival> job = command == "download"
                                   ? client.DownloadCADModelAsync(id, words[2], nullptr, ShownProgress())
                                   : client.DownloadExperienceAsync(id, words[2], nullptr, ShownProgress());
    const Arrival arrival = job.Result();
    // The line break at the front leaves the progress line, which has none of its own; the success
    // path prints one for the same reason.
    Require(arrival, "\nThe file did not arrive. " + arrival.Advice());
    fmt::print(stderr, "\n");
  } else if (command == "upload") {
    needs(3);
    Upload(client, IdOf(words[1]), words[2], words[3]);
  } else {
    throw Failure{std::string(kUsage)};
  }
}

}  // namespace

int main(int count, char** arguments) {
  // Leaves out the program's name, so words[0] is the address and words[1] the command.
  const std::vector<std::string> words(arguments + 1, arguments + count);
  if (words.size() < 2) {
    fmt::print(stderr, "{}", kUsage);
    // Too few words give 2, while failures later on give 1, including an unknown command.
    return 2;
  }
  engine::World world;
  engine::Log::SetConsole(false);
  try {
    WebClientManager::Create(words[0]);
    const std::shared_ptr<WebClientManager> client = WebClientManager::Instance();
    const std::string error = client->CheckValidOstrelAsync().Result();
    // An empty text means success, here and for the sign-in below.
    Require(error.empty(), error);
    const char* user = std::getenv("PLATFORM_USER");
    const char* password = std::getenv("PLATFORM_PASSWORD");
    // getenv gives null for a variable that isn't set. If either is missing, the command goes on
    // without signing in.
    if (user && password) {
      const std::string refusal = client->SignInAsync(user, password).Result();
      Require(refusal.empty(), refusal);
    }
    // Drops the address so that the command comes first. The size check above guarantees that Run
    // gets at least one word.
    Run(*client, {words.begin() + 1, words.end()});
  } catch (const Failure& failure) {
    fmt::print(stderr, "{}\n", failure.text);
    return 1;
  } catch (const std::exception& error) {
    fmt::print(stderr, "{}\n", error.what());
    return 1;
  }
}
