// The way in, for as many as come at once: each connection has a thread of its own and only so long for its request, so
// nobody who is slow, or silent, keeps others waiting.
#pragma once

#include <httplib.h>

namespace server {

class Connections : public httplib::Server {
 public:
  Connections();

 private:
  bool process_and_close_socket(socket_t socket) override;
};

}  // namespace server
