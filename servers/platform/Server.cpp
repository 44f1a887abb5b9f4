/*
 * Takes each GET, HEAD, POST and PUT request from the HTTP library through one path: Handle parses
 * the address, Answer has it admitted, reads the body and calls the endpoint, and Send streams the
 * reply. Refusals and other exceptions thrown on the way become replies in Handle. A body is read
 * only after the request is admitted, and one that is refused must be drained or its connection
 * closed, since connections are reused. Bind must come before Run. Requests run on many threads,
 * and the platform's changes lock puts those that alter data in sequence.
 */
#include "Server.h"

#include <httplib.h>
#include <spdlog/spdlog.h>

#include <fstream>

#include "Routes.h"
#include "Text.h"

namespace platform {
namespace {

constexpr const char* kCookie = "OstrelSession";
constexpr const char* kSwitches = "_stand-in";
// 1,048,576 bytes. It bounds the names and texts of a form, not the content of an uploaded file.
constexpr size_t kMaxFormSize = 1 << 20;
// 262,144 bytes, the most that one call of a reply's content provider sends.
constexpr size_t kChunkSize = 256 << 10;
// Each open connection occupies a thread, even while it is idle.
constexpr size_t kThreads = 128;

// Splits first and decodes afterwards, so an escaped slash stays within its piece. Empty pieces
// are dropped: "/Models//a%20b/" gives "Models" and "a b", and "/" gives an empty list.
std::vector<std::string> Pieces(std::string_view path) {
  std::vector<std::string> pieces;
  while (!path.empty()) {
    const size_t end = std::min(path.find('/'), path.size());
    if (end > 0) pieces.push_back(Unescaped(path.substr(0, end)));
    path.remove_prefix(std::min(end + 1, path.size()));
  }
  return pieces;
}

std::string CookieOf(const httplib::Request& received) {
  const std::string header = received.get_header_value("Cookie");
  std::string_view rest = header;
  while (!rest.empty()) {
    const size_t end = std::min(rest.find(';'), rest.size());
    const std::string_view pair = Trimmed(rest.substr(0, end));
    // The "=" must follow the name directly, or a cookie whose longer name begins the same way
    // would be taken for this one.
    if (pair.starts_with(kCookie) && pair.substr(std::strlen(kCookie)).starts_with('=')) {
      return std::string(pair.substr(std::strlen(kCookie) + 1));
    }
    rest.remove_prefix(std::min(end + 1, rest.size()));
  }
  return {};
}

// The file name of a form's part, where quotes come as "\"" or "%22".
std::string PlainFileName(std::string name) {
  for (const std::string_view quote : {"\\\"", "%22"}) {
    for (size_t at = 0; (at = name.find(quote, at)) != name.npos; ++at) name.replace(at, quote.size(), "\"");
  }
  // Keeps what follows the last slash. Without a slash, npos + 1 wraps around to 0 and the whole
  // name stays.
  return name.substr(name.find_last_of('/') + 1);
}

// Reads the parts of a form as they arrive: texts into memory, the file onto the disk.
class FormReader {
 public:
  FormReader(Request& request, const Store& store) : request_(request), store_(store) {}

  void Read(const httplib::ContentReader& reader) {
    // After an error the rest of the form is read and dropped: a client that is still sending would miss the reply.
    const auto begin = [this](const httplib::MultipartFormData& part) {
      // Begin also finishes the part before it, as the library reports only where a part starts.
      if (error_.empty()) Begin(part);
      return true;
    };
    const auto take = [this](const char* data, size_t size) {
      if (error_.empty()) Take({data, size});
      return true;
    };
    const bool isWhole = reader(begin, take);
    // No further part follows to finish the last one. This has to precede the check of error_,
    // because finishing a part can fail too.
    if (isWhole && error_.empty()) EndPart();
    if (!error_.empty()) throw Refusal{400, error_};
    if (!isWhole) throw Refusal{400, "The upload is not a complete form."};
  }

 private:
  void Begin(const httplib::MultipartFormData& part) {
    EndPart();
    name_ = part.name;
    // Names count towards the limit, plus one byte for each part, so that a long run of empty
    // parts reaches it as well.
    if ((textBytes_ += name_.size() + 1) > kMaxFormSize) return Fail("The upload has too many parts.");
    isFile_ = !part.filename.empty();
    if (!isFile_) return;
    if (request_.file) return Fail("The upload holds more than one file.");
    if (!IsUtf8(part.filename)) return Fail("The file's name is not UTF-8 text.");
    // Recorded before the file is opened, so that Handle deletes the file even when writing it
    // fails halfway.
    request_.file = UploadedFile{PlainFileName(part.filename), store_.NewUploadPath()};
    file_.open(request_.file->path, std::ios::binary);
    if (!file_) Fail("The file can't be kept.");
  }

  void Take(std::string_view data) {
    if (isFile_) {
      if (!file_.write(data.data(), static_cast<std::streamsize>(data.size()))) Fail("The file can't be kept.");
    } else {
      text_ += data;
      // Checked for each chunk as it arrives, so the texts exceed the limit by no more than one
      // chunk.
      if ((textBytes_ += data.size()) > kMaxFormSize) Fail("The texts of the upload are too long.");
    }
  }

  // Does nothing before the first part, when the name is empty and isFile_ is false. A text part
  // without a name is dropped.
  void EndPart() {
    if (isFile_) {
      // Closing writes out what is still buffered, so a full disk may show only here.
      file_.close();
      if (!file_) Fail("The file can't be kept.");
    } else if (!name_.empty()) {
      // Checked on the whole text, since a chunk can end in the middle of a character.
      if (!IsUtf8(text_)) Fail("A text of the upload is not UTF-8.");
      request_.form.Add(name_, std::move(text_));
    }
    name_.clear();
    text_.clear();
    isFile_ = false;
  }

  void Fail(const char* error) { error_ = error; }

  Request& request_;
  const Store& store_;
  std::string name_, text_, error_;
  std::ofstream file_;
  size_t textBytes_ = 0;
  bool isFile_ = false;
};

// By HTTP's rules, a request with neither header has no body.
bool HasBody(const httplib::Request& received) {
  return received.has_header("Content-Length") || received.has_header("Transfer-Encoding");
}

// An unread body would be parsed as the connection's next request.
void Drain(const httplib::Request& received, const httplib::ContentReader* reader) {
  if (reader == nullptr || !HasBody(received)) return;
  // As plain bytes: the library's parser of forms would keep what it can't make sense of.
  const_cast<httplib::Request&>(received).headers.erase("Content-Type");
  (*reader)([](const char*, size_t) { return true; });
}

void ReadBody(Request& request, const httplib::Request& received, const httplib::ContentReader& reader,
              const Store& store) {
  if (!HasBody(received)) return;
  if (received.is_multipart_form_data()) {
    // Needs the user that Admit has set. Uploads go to disk, so a multipart form is taken only
    // from somebody signed in, while a plain form is read for anyone.
    if (request.user) return FormReader(request, store).Read(reader);
    // A 401 leaves the connection open, so the body has to be taken off it first.
    Drain(received, &reader);
    throw Refusal{401, "Please sign in first."};
  }
  std::string body;
  const bool isWhole = reader([&](const char* data, size_t size) {
    // Once the body is over the limit, further data is read but not kept. The size then stays
    // above the limit, which the check below relies on.
    if (body.size() <= kMaxFormSize) body.append(data, size);
    return true;
  });
  if (!isWhole || body.size() > kMaxFormSize) throw Refusal{400, "The form is too long or incomplete."};
  if (!IsUtf8(body)) throw Refusal{400, "The form is not UTF-8 text."};
  request.form = ParseForm(body);
}

void Send(const Reply& reply, int cutAfter, httplib::Response& response) {
  response.status = reply.status;
  // A reply without a file must have a text, even if an empty one.
  const size_t size = reply.file ? reply.file->Size() : reply.text->size();
  if (size == 0) return response.set_content("", reply.type);
  // The library calls this after the handler has returned, so the lambda holds its own copy of the
  // reply, which shares ownership of the text or file.
  response.set_content_provider(size, reply.type, [reply, cutAfter, size](size_t offset, size_t length, auto& sink) {
    if (offset >= size) return false;
    length = std::min({length, size - offset, kChunkSize});
    // The full size has been announced, so stopping early looks to the client like a broken
    // transfer. With 1000 bytes and a cutAfter of 300, the first call sends 300 and the second, at
    // offset 300, gives up.
    if (cutAfter > 0) {
      const auto end = static_cast<size_t>(cutAfter);
      if (offset >= end) return false;
      length = std::min(length, end - offset);
    }
    if (!reply.file) return sink.write(reply.text->data() + offset, length);
    // One buffer per thread is enough, as its content is written out before the call ends. It
    // holds kChunkSize bytes, to which length was limited above.
    thread_local std::vector<char> buffer(kChunkSize);
    const size_t read = reply.file->Read(buffer.data(), length, offset);
    // A read of 0 ends the transfer. The file may have shrunk since its size was taken, and the
    // missing bytes would never come.
    return read > 0 && sink.write(buffer.data(), read);
  });
}

// Replies and closes the connection, so that the rest of the request isn't read.
void RefuseUnread(int status, httplib::Response& response) {
  static constexpr std::string_view kText = "This can't be done here.";
  response.status = status;
  response.set_header("Connection", "close");
  response.set_content_provider(kText.size(), "text/plain", [](size_t, size_t, httplib::DataSink& sink) {
    // The whole text goes out before false tells the library to break off.
    sink.write(kText.data(), kText.size());
    return false;
  });
}

// Runs before the library handles a request. It refuses bodies that the library would read into memory whole, and drops
// ranges, which the library doesn't check against the content's size: replies are always complete.
httplib::Server::HandlerResponse Screen(const httplib::Request& received, httplib::Response& response) {
  const_cast<httplib::Request&>(received).ranges.clear();
  response.set_header("Accept-Ranges", "none");
  const bool reads = received.method == "GET" || received.method == "HEAD";
  const bool writes = received.method == "POST" || received.method == "PUT";
  // A GET that states a length of 0 has nothing to read and is let through.
  const bool hasContent = HasBody(received) && received.get_header_value("Content-Length") != "0";
  if (writes || (reads && !hasContent)) return httplib::Server::HandlerResponse::Unhandled;
  // GET and HEAD get here only with a body and are answered with 400, any method other than these,
  // POST and PUT with 405.
  RefuseUnread(reads ? 400 : 405, response);
  return httplib::Server::HandlerResponse::Handled;
}

void ReuseAddress(int socket) {
  const int yes = 1;
  // Lets a restarted server bind its port while old connections to it are still winding down.
  setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
}

}  // namespace

Server::Server(Platform& platform, ServerOptions options) : platform_(platform), options_(std::move(options)) {
  if (options_.certificate.empty()) {
    server_ = std::make_unique<httplib::Server>();
  } else {
    server_ = std::make_unique<httplib::SSLServer>(options_.certificate.c_str(), options_.key.c_str());
  }
  if (!server_->is_valid()) throw std::runtime_error("The certificate or its key can't be read.");

  // Unlike ".", this class also matches line breaks, so that every address reaches Handle and the
  // platform's own table decides.
  constexpr const char* kAnyPath = R"([\s\S]*)";
  const auto plain = [this](const httplib::Request& received, httplib::Response& response) {
    // No reader tells Handle and Answer that there is no body to read or drain.
    Handle(received, response, nullptr);
  };
  const auto withBody = [this](const httplib::Request& received, httplib::Response& response,
                               const httplib::ContentReader& reader) { Handle(received, response, &reader); };
  server_->Get(kAnyPath, plain).Post(kAnyPath, withBody).Put(kAnyPath, withBody);
  server_->set_pre_routing_handler(Screen);
  // The library takes ownership of the pool.
  server_->new_task_queue = [] { return new httplib::ThreadPool(kThreads); };
  server_->set_tcp_nodelay(true).set_keep_alive_max_count(1 << 20);
  // Not the library's own choice, which lets two programs share a port.
  server_->set_socket_options(ReuseAddress);
}

// Defined here because the header only declares httplib::Server, and unique_ptr needs the complete
// type to delete it.
Server::~Server() = default;

std::string Server::Bind() {
  if (options_.port == 0) {
    // Stores the port that the system chose, so that the returned address names it. A failure
    // gives -1, as in the branch below.
    options_.port = server_->bind_to_any_port(options_.address);
  } else if (!server_->bind_to_port(options_.address, options_.port)) {
    options_.port = -1;
  }
  if (options_.port <= 0) throw std::runtime_error("The address or the port is not free.");
  return fmt::format("{}://{}:{}", options_.certificate.empty() ? "http" : "https", options_.address, options_.port);
}

void Server::Run() {
  server_->listen_after_bind();
}

void Server::Handle(const httplib::Request& received, httplib::Response& response,
                    const httplib::ContentReader* reader) {
  const std::string_view target = received.target;
  const size_t question = std::min(target.find('?'), target.size());
  Request request;
  // HEAD takes the route of GET. The original method stays in received, for the log and for the
  // choice of cutAfter.
  request.method = received.method == "HEAD" ? "GET" : received.method;
  request.path = Pieces(target.substr(0, question));
  request.query = ParseQuery(target.substr(std::min(question + 1, target.size())));

  Reply reply;
  try {
    reply = Answer(request, received, reader);
  } catch (const Refusal& refusal) {
    reply = Text(refusal.text);
    reply.status = refusal.status;
    // The unread rest of a malformed form would be parsed as the connection's next request.
    if (refusal.status == 400 && reader != nullptr) response.set_header("Connection", "close");
  } catch (const std::exception& error) {
    spdlog::error("{} {}: {}", received.method, target.substr(0, question), error.what());
    reply = Text("The platform has failed. Its log says more.");
    reply.status = 500;
  }
  // The endpoint is done by now, whether it succeeded or threw. A file that the store has moved
  // away is no longer at this path, which is no error.
  if (request.file) {
    std::error_code ignored;
    std::filesystem::remove(request.file->path, ignored);
  }
  if (!reply.cookie.empty()) {
    // Secure is added only under HTTPS, since browsers don't return such a cookie over plain HTTP.
    response.set_header("Set-Cookie", fmt::format("{}={}; Path=/; HttpOnly; SameSite=Lax{}", kCookie, reply.cookie,
                                                  options_.certificate.empty() ? "" : "; Secure"));
  }
  if (request.path.empty()) response.set_header("X-Cache-ID", platform_.Settings()["CacheId"]);
  Send(reply, received.method == "GET" ? platform_.switches.Values().cutAfter : 0, response);
  spdlog::info("{} {} {}", received.method, target.substr(0, question), reply.status);
}

Reply Server::Answer(Request& request, const httplib::Request& received, const httplib::ContentReader* reader) {
  // Comes before Admit, so that held, delayed or failing requests don't block the very address
  // that ends those states.
  if (!request.path.empty() && request.path[0] == kSwitches) {
    if (reader != nullptr) ReadBody(request, received, *reader, platform_.store);
    return ChangeSwitches(request, received);
  }
  const Route* route = nullptr;
  try {
    route = &Admit(request, received);
  } catch (const Refusal&) {
    // The body is still unread when Admit refuses.
    Drain(received, reader);
    throw;
  }
  if (reader == nullptr) return route->answer(platform_, request);
  // Read before the lock is taken, so that a slow upload doesn't hold up everybody else's changes.
  ReadBody(request, received, *reader, platform_.store);
  std::unique_lock lock(platform_.changes, std::defer_lock);
  // POST and PUT requests on signed-in routes run one at a time. Sign-ins and requests without a
  // reader take no lock here.
  if (route->access == Access::kSignedIn) lock.lock();
  return route->answer(platform_, request);
}

const Route& Server::Admit(Request& request, const httplib::Request& received) {
  // A snapshot from before the waiting: a failStatus or sessionSeconds changed meanwhile applies
  // from the next request on. Only hold is read anew, every 5 milliseconds, until it is 0.
  const SwitchValues switches = platform_.switches.Values();
  std::this_thread::sleep_for(std::chrono::milliseconds(switches.delay));
  while (platform_.switches.Values().hold != 0) std::this_thread::sleep_for(std::chrono::milliseconds(5));
  if (platform_.switches.FailsNow()) {
    throw Refusal{switches.failStatus, switches.failSilently != 0 ? "" : "The platform failed, as it was told to."};
  }
  if (!std::ranges::all_of(request.path, IsUtf8)) throw Refusal{400, "The address is not UTF-8 text."};

  bool wrongMethod = false;
  const Route* route = FindRoute(request, wrongMethod);
  // wrongMethod alone is not enough, as a later route may have matched after all.
  if (wrongMethod && route == nullptr) throw Refusal{405, "This can't be done here."};
  if (route == nullptr) throw Refusal{404, "Nothing is here."};
  // The root address has no pieces and is answered even during the start.
  if (!request.path.empty() && platform_.switches.IsStarting()) throw Refusal{503, "The platform is starting up."};

  const std::string session = CookieOf(received);
  request.user = platform_.accounts.UserOf(session, switches.sessionSeconds);
  if (route->access != Access::kPublic && !request.user) {
    // A cookie that no longer leads to a user is refused on common routes too. Without any cookie,
    // those routes go on with no user.
    if (!session.empty()) throw Refusal{401, "Your sign-in has expired. Please sign in again."};
    if (route->access == Access::kSignedIn) throw Refusal{401, "Please sign in first."};
  }
  constexpr std::string_view kBearer = "Bearer ";
  const std::string authorization = received.get_header_value("Authorization");
  // "Bearer abc" gives "abc". With another scheme the field stays empty.
  if (authorization.starts_with(kBearer)) request.bearer = authorization.substr(kBearer.size());
  return *route;
}

// "/_stand-in/switches": GET shows them, POST changes those that its form names.
Reply Server::ChangeSwitches(const Request& request, const httplib::Request& received) {
  const bool isLocal = received.remote_addr == "127.0.0.1" || received.remote_addr == "::1";
  // Gives the same answer as an unknown address.
  if (!options_.hasSwitches || !isLocal || request.path.size() != 2 || request.path[1] != "switches") {
    throw Refusal{404, "Nothing is here."};
  }
  if (EqualIgnoringCase(request.form["expire-sessions"], "1")) platform_.accounts.ExpireAll();
  if (EqualIgnoringCase(request.form["kill-sessions"], "1")) {
    // Keeps the session servers from being stopped in the middle of a signed-in user's change.
    const std::lock_guard lock(platform_.changes);
    platform_.sessionServers.KillAll();
  }
  if (const std::string& name = request.form["preference"]; !name.empty()) {
    platform_.switches.SetPreference(name, request.form["value"]);
  }
  std::string text;
  for (const Switches::Description& known : Switches::All()) {
    const std::string& value = request.form[known.name];
    // A GET has an empty form and so changes nothing. Switches are set one by one, so those ahead
    // of a rejected value keep their new setting.
    if (!value.empty() && !platform_.switches.Set(known.name, value)) {
      throw Refusal{400, fmt::format("\"{}\" must be a number from 0 up.", known.name)};
    }
    // Read after setting, so the reply shows the value now in force.
    text += fmt::format("{}={}\n", known.name, platform_.switches.Values().*known.value);
  }
  return Text(text);
}

}  // namespace platform
