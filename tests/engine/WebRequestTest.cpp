#include "engine/web/WebRequest.h"

#include "engine/content/FileSet.h"
#include "tests/engine/Fixtures.h"
#include "tests/engine/LocalServer.h"

namespace {

class WebRequestTest : public WorldTest {
 protected:
  // Runs frames until the request is done, and waits for the network between them.
  static void Finish(const WebRequest& request) {
    for (int i = 0; i < 1000 && !request.Done(); ++i) {
      WebRequest::Await(0.02f);
      Frames(1, 0.01f);
    }
    ASSERT_TRUE(request.Done());
  }
};

TEST_F(WebRequestTest, SendsAndReadsWhatWasAsked) {
  LocalServer server([](const LocalServer::Request& request) {
    LocalServer::Reply reply{.body = request.method + " " + request.body, .headers = {"X-Token: abc "}};
    if (request.path == "/head") reply.body = request.head;
    if (request.path == "/missing") reply.status = 404;
    if (request.path == "/moved") reply = {.status = 302, .headers = {"Location: /here", "X-Token: old"}};
    return reply;
  });

  WebRequest raw(server.Address() + "/here");
  raw.SetHeader("Content-Type", "application/json");
  raw.SetBody("{}");
  raw.Send();
  EXPECT_FALSE(raw.Done()) << "no answer inside the call";
  EXPECT_TRUE(WebRequest::AnyUnderWay());
  Finish(raw);
  EXPECT_FALSE(WebRequest::AnyUnderWay());
  EXPECT_EQ(raw.Status(), 200);
  EXPECT_EQ(raw.Body(), "POST {}");
  EXPECT_EQ(raw.Header("x-TOKEN"), "abc");
  EXPECT_EQ(raw.Uploaded(), 2);
  EXPECT_EQ(raw.Downloaded(), 7);
  EXPECT_EQ(raw.UploadProgress() + raw.DownloadProgress(), 2);

  WebRequest form(server.Address() + "/here");
  form.SetForm({{"b", "1 & 2"}, {"a", "\xC3\xA9"}});
  form.Send();
  Finish(form);
  EXPECT_EQ(form.Body(), "POST b=1%20%26%202&a=%C3%A9");

  WebRequest headers(server.Address() + "/head");
  headers.SetHeader("Content-Type", "text/plain");
  headers.SetHeader("content-type", "application/json");
  headers.SetHeader("X-Bad", "1\r\nX-Smuggled: 2");
  headers.SetBody(std::string(100000, 'x'));
  headers.Send();
  Finish(headers);
  EXPECT_NE(headers.Body().find("content-type: application/json"), std::string::npos) << headers.Body();
  for (const char* absent : {"text/plain", "Smuggled", "Expect"}) {
    EXPECT_EQ(headers.Body().find(absent), std::string::npos) << absent;
  }

  WebRequest missing(server.Address() + "/missing");
  missing.Send();
  Finish(missing);
  EXPECT_FALSE(missing.Failed());
  EXPECT_EQ(missing.Status(), 404);
  EXPECT_EQ(missing.Body(), "GET ");
  EXPECT_NE(missing.Error(), "");

  WebRequest moved(server.Address() + "/moved");
  moved.Send();
  Finish(moved);
  EXPECT_EQ(moved.Body(), "GET ");
  EXPECT_EQ(moved.Headers().size(), 3u) << "those of the last reply only";
}

TEST_F(WebRequestTest, ABrokenTransferIsAFailureWithoutABody) {
  LocalServer server([](const LocalServer::Request&) {
    return LocalServer::Reply{.body = std::string(100000, 'x'), .cutAfter = 60000};
  });
  for (const std::string& url :
       {server.Address(), std::string("http://127.0.0.1:1/"), std::string(""), std::string("://:0"),
        std::string("ftp://127.0.0.1/x"), std::string("file:///no/such/file")}) {
    WebRequest request(url);
    request.Send();
    Finish(request);
    EXPECT_TRUE(request.Failed()) << url;
    EXPECT_NE(request.Error(), "");
    EXPECT_EQ(request.Status(), -1);
    EXPECT_EQ(request.Body(), "");
  }
}

TEST_F(WebRequestTest, CountsMoveMeanwhileAndItCanEndAtAnyTime) {
  LocalServer server([](const LocalServer::Request&) {
    return LocalServer::Reply{.body = std::string(1000, 'x'), .pause = 300};
  });
  WebRequest aborted(server.Address());
  auto freed = std::make_unique<WebRequest>(server.Address());
  aborted.Send();
  freed->Send();
  for (int i = 0; i < 100 && aborted.Downloaded() == 0; ++i) {
    WebRequest::Await(0.02f);
    Frames(1, 0.01f);
  }
  EXPECT_EQ(aborted.Downloaded(), 500);
  EXPECT_EQ(aborted.DownloadProgress(), 0.5f);
  freed.reset();
  aborted.Abort();
  EXPECT_TRUE(aborted.Done() && aborted.Failed());
  EXPECT_FALSE(WebRequest::AnyUnderWay());
  Frames(3);
}

TEST_F(WebRequestTest, ReadsFiles) {
  const TemporaryFolder folder;
  WriteFile(folder.Path() + "/a 100%.txt", "text");
  for (const std::string& url :
       {"file://" + folder.Path() + "/other/../a%20100%25.txt", folder.Path() + "/a 100%.txt"}) {
    WebRequest request(url);
    request.Send();
    Finish(request);
    EXPECT_EQ(request.Error(), "");
    EXPECT_EQ(request.Status(), 200);
    EXPECT_EQ(request.Body(), "text");
  }
}

}  // namespace
