// A plain connection to another machine, for tools that listen to a running game.
#pragma once

#include <chrono>
#include <string>
#include <string_view>

namespace engine {

class TcpClient {
 public:
  // Takes a numeric IPv4 address. Connecting and each sending block for no longer than the time limit; both throw
  // std::system_error.
  TcpClient(const std::string& ip, int port, std::chrono::milliseconds limit);
  ~TcpClient();
  TcpClient(const TcpClient&) = delete;

  void Send(std::string_view bytes);

 private:
  int socket_;
};

}  // namespace engine
