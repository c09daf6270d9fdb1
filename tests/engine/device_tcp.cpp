#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include <system_error>

#include "engine/device/TcpClient.h"

namespace engine {
namespace {

using namespace std::chrono_literals;

TEST(TcpClient, SendsLinesAndDoesNotWaitForServersThatStoppedReading) {
  const int server = socket(AF_INET, SOCK_STREAM, 0);
  sockaddr_in address{};
  address.sin_family = AF_INET;
  address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  socklen_t size = sizeof address;
  ASSERT_EQ(bind(server, reinterpret_cast<sockaddr*>(&address), size), 0);
  ASSERT_EQ(listen(server, 1), 0);
  getsockname(server, reinterpret_cast<sockaddr*>(&address), &size);
  const int port = ntohs(address.sin_port);

  TcpClient client("127.0.0.1", port, 50ms);
  const int peer = accept(server, nullptr, nullptr);
  client.Send("+node|Default\r\n");
  char line[32] = {};
  EXPECT_EQ(read(peer, line, sizeof line), 15);
  EXPECT_STREQ(line, "+node|Default\r\n");

  EXPECT_THROW(client.Send(std::string(64 << 20, 'x')), std::system_error);
  close(peer);
  EXPECT_THROW(client.Send("more"), std::system_error) << "and no signal ends the game";
  close(server);
  EXPECT_THROW(TcpClient("127.0.0.1", port, 50ms), std::system_error);
  EXPECT_THROW(TcpClient("localhost", port, 50ms), std::system_error);
}

}  // namespace
}  // namespace engine
