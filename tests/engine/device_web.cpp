#include "engine/device/Web.h"

#include <httplib.h>

#include <thread>

namespace engine {
namespace {

using namespace std::chrono_literals;

class WebTest : public testing::Test {
 protected:
  WebTest() {
    server.Get("/hello", [](const auto& request, auto& response) {
      response.set_header("QVSTATUS", "100");
      response.set_content("Grüße " + request.get_param_value("to"), "text/plain");
    });
    server.Post("/echo", [](const auto& request, auto& response) {
      const auto header = [&](const char* name) { return request.get_header_value(name) + "|"; };
      response.set_content(header("token") + header("Content-Length") + request.body, "text/plain");
    });
    server.Get("/moved", [](const auto&, auto& response) { response.set_redirect("/hello?to=you"); });
    server.Get("/slow", [this](const auto&, auto& response) {
      while (!closing) std::this_thread::sleep_for(10ms);
      response.set_content("late", "text/plain");
    });
    server.Get("/drip", [this](const auto&, auto& response) {  // never silent, never done
      response.set_chunked_content_provider("text/plain", [this](size_t, httplib::DataSink& sink) {
        std::this_thread::sleep_for(10ms);
        dripping = !closing && sink.write("drop", 4);
        return dripping.load();
      });
    });
    address = "http://127.0.0.1:" + std::to_string(server.bind_to_any_port("127.0.0.1"));
    serving = std::thread([this] { server.listen_after_bind(); });
    while (!server.is_running()) std::this_thread::yield();
  }
  ~WebTest() override {
    closing = true;
    server.stop();
    serving.join();
  }
  template <class Condition>
  void FramesUntil(const Condition& condition) {
    for (int frame = 0; frame < 1000 && !condition(); ++frame) {
      std::this_thread::sleep_for(5ms);
      web.Update();
    }
    ASSERT_TRUE(condition());
  }

  std::atomic<bool> closing = false, dripping = false;
  httplib::Server server;
  std::string address;
  std::thread serving;
  LiveWeb web;
};

TEST_F(WebTest, SeveralRequestsRunAtOnceAndKeepTheirAnswersApart) {
  const auto slow = web.Send({.address = address + "/slow"});
  const auto hello = web.Send({.address = address + "/hello?to=" + EscapeQuery("Zoë & co+")});
  const auto posted = web.Send({.address = address + "/echo",
                                .headers = {{"token", "t1"}, {"Content-Length", "99"}},
                                .body = std::string("a\0b", 3)});
  const auto moved = web.Send({.address = address + "/moved"});
  const auto missing = web.Send({.address = address + "/nothing here"});
  EXPECT_FALSE(hello->done) << "each request takes a frame";
  FramesUntil([&] { return hello->done && posted->done && moved->done && missing->done; });
  EXPECT_FALSE(slow->done);

  EXPECT_EQ(hello->body, "Grüße Zoë & co+");
  EXPECT_EQ(hello->status, 200);
  ASSERT_TRUE(hello->Header("qvstatus"));
  EXPECT_EQ(*hello->Header("qvstatus"), "100");
  EXPECT_EQ(posted->body, std::string("t1|3|a\0b", 8));
  EXPECT_EQ(moved->body, "Grüße you");
  EXPECT_EQ(missing->status, 404);
  EXPECT_EQ(missing->error, "");
}

TEST_F(WebTest, WhoSendsSecretsNeedNotFollowARedirect) {
  const auto stays = web.Send({.address = address + "/moved", .follows = false});
  FramesUntil([&] { return stays->done; });
  EXPECT_EQ(stays->status, 302);
}

TEST_F(WebTest, FailuresEndWithAReason) {
  const WebRequest requests[] = {{.address = "http://127.0.0.1:1/"},
                                 {.address = address + "/slow", .limit = 100ms},
                                 {.address = address + "/drip", .limit = 100ms},
                                 {.address = address + "/hello?to=everybody", .longest = 10},
                                 {.address = "ftp://example.org/"},
                                 {.address = "https://"},
                                 {.address = address + "/hello", .headers = {{"token", "x\r\nevil: 1"}}},
                                 {.address = "file:///no/such/file"}};
  for (const WebRequest& request : requests) {
    const auto load = web.Send(request);
    FramesUntil([&] { return load->done; });
    EXPECT_NE(load->error, "") << request.address;
    EXPECT_EQ(load->status, 0) << request.address;
  }
}

TEST_F(WebTest, ALoadThatNobodyHoldsIsGivenUpWithoutHoldingUpTheFrame) {
  auto load = web.Send({.address = address + "/drip"});
  FramesUntil([&] { return load->received > 0; });
  load.reset();
  const auto start = std::chrono::steady_clock::now();
  web.Update();
  EXPECT_LT(std::chrono::steady_clock::now() - start, 20ms);
  FramesUntil([&] { return !dripping; });
}

TEST_F(WebTest, AScriptedGameHasItsAnswersInTheNextFrame) {
  LiveWeb whole(LiveWeb::Answers::Whole);
  const auto answer = whole.Send({.address = address + "/hello?to=me"});
  const auto file = whole.Send({.address = "file:///proc/self/comm"});
  whole.Update();
  EXPECT_EQ(answer->body, "Grüße me");
  EXPECT_TRUE(file->done && !file->body.empty());
}

}  // namespace
}  // namespace engine
