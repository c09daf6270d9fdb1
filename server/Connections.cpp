#include "server/Connections.h"

#include <poll.h>

#include <future>

namespace server {
namespace {

using Clock = std::chrono::steady_clock;
constexpr std::chrono::seconds patience{10};

class Threads : public httplib::TaskQueue {
 public:
  void enqueue(std::function<void()> work) override {
    std::erase_if(working_,
                  [](const auto& each) { return each.wait_for(Clock::duration(0)) == std::future_status::ready; });
    const auto& last = working_.emplace_back(std::async(std::launch::async | std::launch::deferred, std::move(work)));
    if (last.wait_for(Clock::duration(0)) == std::future_status::deferred) last.wait();  // no thread is left but this
  }
  void shutdown() override { working_.clear(); }  // once all are done

 private:
  std::vector<std::future<void>> working_;
};

class Line : public httplib::Stream {
 public:
  Line(socket_t socket, const std::atomic<socket_t>& door) : socket_(socket), door_(door) {}
  bool is_readable() const override { return Wait(POLLIN, end_); }
  bool is_writable() const override { return Wait(POLLOUT, Clock::now() + patience); }
  ssize_t read(char* bytes, std::size_t size) override { return is_readable() ? ::recv(socket_, bytes, size, 0) : -1; }
  ssize_t write(const char* bytes, std::size_t size) override {
    return is_writable() ? ::send(socket_, bytes, size, MSG_NOSIGNAL | MSG_DONTWAIT) : -1;
  }
  void get_remote_ip_and_port(std::string&, int&) const override {}  // it is always this machine
  void get_local_ip_and_port(std::string&, int&) const override {}
  socket_t socket() const override { return socket_; }

 private:
  bool Wait(short event, Clock::time_point end) const {
    pollfd line{socket_, event, 0};
    while (door_ != INVALID_SOCKET && Clock::now() < end)
      if (::poll(&line, 1, 50) > 0) return true;
    return false;
  }

  socket_t socket_;
  const std::atomic<socket_t>& door_;  // shut when the server ends
  Clock::time_point end_ = Clock::now() + patience;
};

}  // namespace

Connections::Connections() {
  new_task_queue = [this] {
    ::listen(svr_sock_, SOMAXCONN);  // or only five could wait at the door, and others would knock again after a second
    return new Threads;
  };
}

bool Connections::process_and_close_socket(socket_t socket) {
  Line line(socket, svr_sock_);
  bool isClosed = false;
  const bool isAnswered = process_request(line, true, isClosed, nullptr);
  ::shutdown(socket, SHUT_RDWR);
  ::close(socket);
  return isAnswered;
}

}  // namespace server
