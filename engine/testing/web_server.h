// A web server for tests, on this machine alone.
#pragma once
#include <arpa/inet.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>
#include <cstdlib>
#include <functional>
#include <stdexcept>
#include <thread>
#include "engine/base/text.h"

namespace engine {

// Listens on a free loopback port and answers connections one after another on a single background
// thread. The constructor binds, listens and reads the port back before that thread starts, so
// address() holds and clients can connect as soon as the object exists. The answer function runs
// on the background thread, so whatever it shares with the test needs its own guarding.
class WebServer {
 public:
  // Given a request, as in "GET /list HTTP/1.1\r\n...", it tells what to send. After "" the client waits in vain.
  using Answer = std::function<std::string(const std::string& request)>;
  explicit WebServer(Answer answer) : answer_(std::move(answer)) {
    setenv("no_proxy", "127.0.0.1", 1);
    sockaddr_in place{};
    place.sin_family = AF_INET;
    place.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof place;
    auto* const where = reinterpret_cast<sockaddr*>(&place);
    // The port in place is still 0, which lets the system pick a free one; getsockname then writes
    // the chosen port into place.
    if (bind(socket_, where, size) != 0 || listen(socket_, 8) != 0 || getsockname(socket_, where, &size) != 0)
      throw std::runtime_error("no port for the test");
    port_ = ntohs(place.sin_port);
    thread_ = std::jthread([this](std::stop_token stop) { serve(stop); });
  }
  ~WebServer() {
    // Assigning an empty jthread requests the stop and joins, so serve() has returned before its
    // socket is closed.
    thread_ = {};
    close(socket_);
  }
  WebServer(const WebServer&) = delete;
  std::string address() const { return cat("http://127.0.0.1:", port_); }

  static std::string page(const std::string& text) {
    return cat("HTTP/1.1 200 OK\r\nContent-Length: ", text.size(), "\r\nConnection: close\r\n\r\n", text);
  }

 private:
  void serve(const std::stop_token& stop) {
    std::vector<int> waiting;
    while (!stop.stop_requested()) {
      pollfd coming{socket_, POLLIN, 0};
      // Waits 10 ms at most, so that a request to stop is noticed soon even when no client comes.
      if (poll(&coming, 1, 10) != 1) continue;
      const int client = accept(socket_, nullptr, nullptr);
      char request[8192];
      const ssize_t length = recv(client, request, sizeof request, 0);
      const std::string answer = answer_(std::string(request, static_cast<std::size_t>(std::max<ssize_t>(length, 0))));
      // With MSG_NOSIGNAL a client that has already hung up causes an error here instead of a
      // SIGPIPE, which would end the test program.
      send(client, answer.data(), answer.size(), MSG_NOSIGNAL);
      if (answer.empty()) waiting.push_back(client);
      else close(client);
    }
    for (const int client : waiting) close(client);
  }

  Answer answer_;
  int socket_ = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0), port_ = 0;
  std::jthread thread_;
};

}  // namespace engine
