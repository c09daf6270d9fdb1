// Requests to servers. They run in the background and are polled: a load changes only inside Update, which the
// application calls once a frame, so everything reads the same within a frame and each request takes at least one.
#pragma once

#include <chrono>
#include <cstddef>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace engine {

using WebHeaders = std::vector<std::pair<std::string, std::string>>;

struct WebRequest {
  std::string address = {};  // http://, https:// or file:// and a plain path
  WebHeaders headers = {};
  std::optional<std::string> body = {};  // with one the request is a POST, else a GET
  std::chrono::milliseconds limit = std::chrono::seconds(20);
  bool follows = true;             // to where a redirect leads; the headers go there, too
  std::size_t longest = 64 << 20;  // bytes of the answer: a server must not fill the memory
};

struct WebLoad {
  bool done = false;
  std::string error;  // why no answer came; a page that says 404 is an answer
  int status = 0;     // 0 for files
  WebHeaders headers;
  std::string body;
  std::size_t received = 0;  // bytes of the body so far

  const std::string* Header(std::string_view name) const;  // in any case of letters
};

// The bodies here are those of a device without network.
class Web {
 public:
  virtual ~Web() = default;
  // Whoever lets go of the load gives it up; the connection is then closed.
  virtual std::shared_ptr<const WebLoad> Send(WebRequest request);
  virtual void Update();

 private:
  std::vector<std::shared_ptr<WebLoad>> refused_;
};

class LiveWeb : public Web {
 public:
  // Whole: Update waits for all answers, so that a game played by script repeats exactly.
  enum class Answers { AsTheyCome, Whole };

  explicit LiveWeb(Answers answers = Answers::AsTheyCome) : answers_(answers) {}
  ~LiveWeb() override;
  std::shared_ptr<const WebLoad> Send(WebRequest request) override;
  void Update() override;

 private:
  struct Exchange;
  struct Running {
    std::weak_ptr<WebLoad> load;
    std::shared_ptr<Exchange> exchange;
  };
  static bool Settle(const Running& running);

  Answers answers_;
  std::vector<Running> running_;
};

std::string EscapeQuery(std::string_view text);  // as in forms: a blank becomes a plus sign
std::string EscapePath(std::string_view text);   // one segment: a slash is escaped as well

}  // namespace engine
