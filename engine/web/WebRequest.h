#pragma once

#include "json/Standard.h"

// One request: http, https, "file://", or a bare path for a file of the package. It runs while frames go on,
// and never ends inside the call that sends it:
//
//   WebRequest request(url);
//   request.Send();
//   while (!request.Done()) co_await NextFrame();
//
// It has no time-out of its own, and may be freed at any moment.
class WebRequest {
 public:
  explicit WebRequest(std::string url);
  ~WebRequest();
  WebRequest(const WebRequest&) = delete;
  WebRequest& operator=(const WebRequest&) = delete;

  const std::string& Url() const { return _url; }
  const std::string& Method() const { return _method; }
  void SetMethod(std::string method) { _method = std::move(method); }  // GET, or POST once there is a body
  void SetHeader(const std::string& name, const std::string& value);   // replaces one of that name
  void SetBody(std::string bytes);
  // Fields of a form, in order, URL-encoded.
  void SetForm(const std::vector<std::pair<std::string, std::string>>& fields);
  void AcceptCompression() { _acceptsCompression = true; }  // the reply may travel as gzip or deflate
  void SetUnattended() { _isAwaited = false; }              // nothing in the game waits for the reply

  void Send();
  void Abort();  // done at once, as a failure

  bool Done() const { return _done; }
  // True after a failed connection, a broken transfer or an abort, but not after a reply of any status.
  bool Failed() const { return _done && !_failure.empty(); }
  // Describes the error, also for a status of 400 and above; "" if there is none.
  std::string Error() const;
  int32_t Status() const { return _status; }          // -1 when there is no reply; 200 for a file
  const std::string& Body() const { return _reply; }  // whole once done; empty after a failure
  std::string TakeBody() { return std::move(_reply); }
  // The value of a reply header, whatever the case of its name.
  std::optional<std::string> Header(std::string_view name) const;
  const std::vector<std::pair<std::string, std::string>>& Headers() const { return _replyHeaders; }

  // These change while the transfer runs.
  int64_t Uploaded() const { return _uploaded; }
  int64_t Downloaded() const { return _downloaded; }
  float UploadProgress() const;
  float DownloadProgress() const;

  // Escapes a text that is part of an address or of a form.
  static std::string Escape(std::string_view text);

  static bool AnyUnderWay();
  // Whether the game waits for any of them. Meanwhile, time must not run faster than real time.
  static bool AnyAwaited();
  // The bytes of all bodies that were sent and received.
  static int64_t Traffic();
  // Sleeps until a transfer has made progress, but not longer than this. For a frame loop without other work.
  static void Await(float seconds);

 private:
  struct Transfer;
  friend struct Transfers;
  void End(int32_t status, std::string failure);

  std::string _url;
  std::string _method;
  std::vector<std::pair<std::string, std::string>> _headers;
  std::optional<std::string> _body;
  bool _acceptsCompression = false;
  bool _isAwaited = true;

  std::unique_ptr<Transfer> _transfer;  // while under way
  bool _sent = false;
  bool _done = false;
  std::string _failure;
  int32_t _status = -1;
  std::string _reply;
  std::vector<std::pair<std::string, std::string>> _replyHeaders;
  int64_t _uploaded = 0;
  int64_t _downloaded = 0;
  int64_t _downloadSize = 0;  // 0 while unknown
};
