#include "engine/device/Web.h"

#include <fmt/format.h>
#include <httplib.h>
#include <strings.h>
#include <sys/socket.h>
#include <unistd.h>

#include <condition_variable>
#include <csignal>
#include <mutex>
#include <thread>

#include "engine/device/Files.h"

namespace engine {
namespace {

using Clock = std::chrono::steady_clock;

constexpr std::string_view fileScheme = "file://";

bool SameWithoutCase(std::string_view a, std::string_view b) {
  return a.size() == b.size() && strncasecmp(a.data(), b.data(), a.size()) == 0;
}

bool HasControl(std::string_view text) {
  return std::any_of(text.begin(), text.end(), [](unsigned char c) { return c < 32 || c == 127; });
}

template <class IsPlain>
std::string Escape(std::string_view text, const IsPlain& isPlain) {
  std::string out;
  for (const unsigned char c : text) {
    if (isPlain(c)) {
      out += static_cast<char>(c);
    } else {
      fmt::format_to(std::back_inserter(out), "%{:02X}", c);
    }
  }
  return out;
}

bool IsUnreserved(unsigned char c) {
  return (c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') ||
         std::string_view("-_.~").find(static_cast<char>(c)) != std::string_view::npos;
}

struct Address {
  std::string server;  // with scheme and port
  std::string target;  // path and query
};

std::optional<Address> Split(std::string_view address) {
  const auto scheme = address.find("://");
  if (scheme == std::string_view::npos) return std::nullopt;
  if (const auto name = address.substr(0, scheme); name != "http" && name != "https") return std::nullopt;
  address = address.substr(0, address.find('#'));
  const auto end = std::min(address.find_first_of("/?", scheme + 3), address.size());
  if (end == scheme + 3) return std::nullopt;
  // What is escaped already stays; only what may never stand in an address is escaped here.
  std::string target = Escape(address.substr(end), [](unsigned char c) { return c > 32 && c < 127; });
  if (!target.starts_with('/')) target.insert(0, "/");
  return Address{std::string(address.substr(0, end)), std::move(target)};
}

}  // namespace

const std::string* WebLoad::Header(std::string_view name) const {
  for (const auto& [key, value] : headers)
    if (SameWithoutCase(key, name)) return &value;
  return nullptr;
}

std::shared_ptr<const WebLoad> Web::Send(WebRequest) {
  return refused_.emplace_back(std::make_shared<WebLoad>());
}

void Web::Update() {
  for (const auto& load : std::exchange(refused_, {})) {
    load->error = "There is no network";
    load->done = true;
  }
}

// What the game's thread and the background thread of one request share.
struct LiveWeb::Exchange {
  explicit Exchange(WebRequest sent)
      : request(std::move(sent)),
        isFile(request.address.starts_with(fileScheme)),
        deadline(Clock::now() + request.limit),
        ended(isFile) {}
  ~Exchange() {
    if (line >= 0) ::close(line);
  }

  const WebRequest request;
  const bool isFile;  // read by the game's own thread, between two frames
  const Clock::time_point deadline;

  std::mutex mutex;
  std::condition_variable ending;
  WebLoad reply;
  bool ended;
  bool givenUp = false;
  int line = -1;  // a second handle of the connection, which can be cut without asking the library

  void Hold(int socket) {
    const std::lock_guard lock(mutex);
    if (line >= 0) ::close(line);
    line = ::dup(socket);
  }
  void GiveUp() {
    const std::lock_guard lock(mutex);
    givenUp = true;
    if (line >= 0) ::shutdown(line, SHUT_RDWR);
  }
  bool Receive(std::string_view bytes) {
    const std::lock_guard lock(mutex);
    if (givenUp) return false;
    if (reply.body.size() + bytes.size() > request.longest) {
      reply.error = "The answer is too long";
      return false;
    }
    reply.body += bytes;
    return true;
  }
  void End(std::string error) {
    const std::lock_guard lock(mutex);
    if (reply.error.empty()) reply.error = std::move(error);
    ended = true;
    ending.notify_all();
  }
  bool HasEnded() {
    const std::lock_guard lock(mutex);
    return ended;
  }
  void WaitUntil(Clock::time_point latest) {
    std::unique_lock lock(mutex);
    ending.wait_until(lock, latest, [&] { return ended; });
  }

  std::string Run();
};

// Returns why there is no answer.
std::string LiveWeb::Exchange::Run() {
  const auto address = Split(request.address);
  if (!address) return fmt::format("This is no web address: {}", request.address);

  httplib::Request sent;
  sent.method = request.body ? "POST" : "GET";
  sent.path = address->target;
  sent.body = request.body.value_or("");
  for (const auto& [name, value] : request.headers) {
    if (HasControl(name) || HasControl(value)) return fmt::format("The header {} is not allowed", name);
    if (!SameWithoutCase(name, "Content-Length")) sent.headers.emplace(name, value);  // the length is counted anew
  }
  sent.content_receiver = [this](const char* bytes, std::size_t size, auto, auto) { return Receive({bytes, size}); };

  httplib::Client client(address->server);
  client.set_url_encode(false);
  client.set_follow_location(request.follows);
  client.set_connection_timeout(request.limit);
  client.set_read_timeout(request.limit);
  client.set_write_timeout(request.limit);
  client.set_socket_options([this](int socket) { Hold(socket); });
  const httplib::Result result = client.send(sent);
  if (!result) return fmt::format("{} gave no answer: {}", address->server, httplib::to_string(result.error()));

  const std::lock_guard lock(mutex);
  reply.status = result->status;
  reply.headers.assign(result->headers.begin(), result->headers.end());
  return "";
}

LiveWeb::~LiveWeb() {
  for (const Running& running : running_) running.exchange->GiveUp();
  // Only a name that is still being looked up takes longer; it then ends with the process.
  const auto latest = Clock::now() + std::chrono::seconds(1);
  for (const Running& running : running_) running.exchange->WaitUntil(latest);
}

std::shared_ptr<const WebLoad> LiveWeb::Send(WebRequest request) {
  const auto load = std::make_shared<WebLoad>();
  const auto exchange = std::make_shared<Exchange>(std::move(request));
  running_.push_back({load, exchange});
  if (exchange->isFile) return load;
  try {
    std::thread([exchange] {
      sigset_t broken;  // writing to a connection that was cut must not end the game
      sigemptyset(&broken);
      sigaddset(&broken, SIGPIPE);
      pthread_sigmask(SIG_BLOCK, &broken, nullptr);
      try {
        exchange->End(exchange->Run());
      } catch (const std::exception& fault) {
        exchange->End(fault.what());
      }
    }).detach();
  } catch (const std::system_error& fault) {
    exchange->End(fault.what());
  }
  return load;
}

// True when nothing is left to do for a request. One that was given up stays until its thread has ended.
bool LiveWeb::Settle(const Running& running) {
  const auto load = running.load.lock();
  Exchange& exchange = *running.exchange;
  if (!load || load->done) {
    exchange.GiveUp();
    return exchange.HasEnded();
  }
  if (exchange.isFile) {
    const std::string path = exchange.request.address.substr(fileScheme.size());
    if (auto bytes = ReadFile(path)) {
      load->body = std::move(*bytes);
      load->received = load->body.size();
    } else {
      load->error = fmt::format("Cannot read {}", path);
    }
    return load->done = true;
  }
  const std::lock_guard lock(exchange.mutex);
  load->received = exchange.reply.body.size();
  if (exchange.ended) {
    const std::size_t received = load->received;
    *load = std::move(exchange.reply);
    load->received = received;
    return load->done = true;
  }
  if (Clock::now() >= exchange.deadline) {
    load->error = "The server did not answer in time";
    load->done = true;
  }
  return false;
}

void LiveWeb::Update() {
  if (answers_ == Answers::Whole) {
    for (const Running& running : running_) {
      if (const auto load = running.load.lock(); load && !load->done) {
        running.exchange->WaitUntil(running.exchange->deadline);
      }
    }
  }
  std::erase_if(running_, Settle);
}

std::string EscapeQuery(std::string_view text) {
  std::string out = Escape(text, [](unsigned char c) { return IsUnreserved(c) || c == ' '; });
  std::replace(out.begin(), out.end(), ' ', '+');
  return out;
}

std::string EscapePath(std::string_view text) {
  return Escape(text, IsUnreserved);
}

}  // namespace engine
