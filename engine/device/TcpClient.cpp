#include "engine/device/TcpClient.h"

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include <system_error>

namespace engine {
namespace {

[[noreturn]] void Fail(int code, const char* what) {
  throw std::system_error(code, std::generic_category(), what);
}

}  // namespace

TcpClient::TcpClient(const std::string& ip, int port, std::chrono::milliseconds limit)
    : socket_(::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0)) {
  if (socket_ < 0) Fail(errno, "no socket");
  const timeval wait = {limit.count() / 1000, limit.count() % 1000 * 1000};
  ::setsockopt(socket_, SOL_SOCKET, SO_SNDTIMEO, &wait, sizeof wait);  // holds for connecting, too
  sockaddr_in server{};
  server.sin_family = AF_INET;
  server.sin_port = htons(static_cast<std::uint16_t>(port));
  const bool valid = port > 0 && port < 65536 && inet_pton(AF_INET, ip.c_str(), &server.sin_addr) == 1;
  if (valid && ::connect(socket_, reinterpret_cast<sockaddr*>(&server), sizeof server) == 0) return;
  const int fault = valid ? errno : EINVAL;
  ::close(socket_);
  Fail(fault, "cannot connect");
}

TcpClient::~TcpClient() {
  ::close(socket_);
}

void TcpClient::Send(std::string_view bytes) {
  while (!bytes.empty()) {
    const ssize_t sent = ::send(socket_, bytes.data(), bytes.size(), MSG_NOSIGNAL);
    if (sent < 0 && errno == EINTR) continue;
    if (sent < 0) Fail(errno, "cannot send");
    bytes.remove_prefix(static_cast<std::size_t>(sent));
  }
}

}  // namespace engine
