#include "engine/web/WebRequest.h"

#include <curl/curl.h>

#include "engine/base/Log.h"
#include "engine/objects/World.h"
#include "json/Text.h"

namespace {

bool SameName(std::string_view a, std::string_view b) {
  return std::ranges::equal(
      a, b, [](char x, char y) { return std::tolower(uint8_t(x)) == std::tolower(uint8_t(y)); });
}

std::string Encode(std::string_view text, std::string_view alsoPlain = "") {
  std::string encoded;
  for (const char c : text) {
    const bool plain = std::isalnum(uint8_t(c)) ||
                       std::string_view("-._~").find(c) != std::string_view::npos ||
                       alsoPlain.find(c) != std::string_view::npos;
    if (plain) {
      encoded += c;
    } else {
      encoded += '%';
      encoded += "0123456789ABCDEF"[uint8_t(c) >> 4];
      encoded += "0123456789ABCDEF"[uint8_t(c) & 15];
    }
  }
  return encoded;
}

// The local game server is never behind a proxy.
std::string WithoutProxy() {
  const char* others = std::getenv("no_proxy");
  return "localhost,127.0.0.1,::1" + (others ? "," + std::string(others) : "");
}

int64_t traffic = 0;

}  // namespace

// All requests under way, driven once a frame.
struct Transfers {
  CURLM* multi;
  int count = 0, awaited = 0;

  Transfers() {
    curl_global_init(CURL_GLOBAL_DEFAULT);
    multi = curl_multi_init();
    // Fewer than the number of retries, because a restart of the server breaks all open connections.
    curl_multi_setopt(multi, CURLMOPT_MAXCONNECTS, 4L);
    World::OnStep(Step::Outside, [this] { Advance(); });
  }
  // Lives until the process ends: requests in static objects may outlast any other static object.
  static Transfers& Get() {
    static Transfers* const transfers = new Transfers;
    return *transfers;
  }

  void Advance() {
    if (count == 0) return;
    int running = 0;
    curl_multi_perform(multi, &running);
    int left = 0;
    while (const CURLMsg* message = curl_multi_info_read(multi, &left)) {
      if (message->msg != CURLMSG_DONE) continue;
      void* request = nullptr;
      curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &request);
      Finish(*static_cast<WebRequest*>(request), message->easy_handle, message->data.result);
    }
  }

  static void Finish(WebRequest& request, CURL* easy, CURLcode result);
};

struct WebRequest::Transfer {
  CURL* easy = curl_easy_init();
  curl_slist* headers = nullptr;
  char error[CURL_ERROR_SIZE] = "";
  const bool isAwaited;

  explicit Transfer(WebRequest& request) : isAwaited(request._isAwaited) {
    const std::string url =
        request._url.starts_with('/') ? "file://" + Encode(request._url, "/") : request._url;
    const auto set = [this](CURLoption option, auto value) { curl_easy_setopt(easy, option, value); };
    set(CURLOPT_URL, url.c_str());
    set(CURLOPT_PRIVATE, &request);
    set(CURLOPT_ERRORBUFFER, error);
    set(CURLOPT_PROTOCOLS_STR, "http,https,file");
    set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
    set(CURLOPT_FOLLOWLOCATION, 1L);
    set(CURLOPT_MAXREDIRS, 32L);
    set(CURLOPT_NOPROXY, WithoutProxy().c_str());
    set(CURLOPT_NOSIGNAL, 1L);
    set(CURLOPT_CONNECTTIMEOUT_MS, 0x7FFFFFFFL);
    set(CURLOPT_BUFFERSIZE, 512L * 1024);
    set(CURLOPT_UPLOAD_BUFFERSIZE, 512L * 1024);
    set(CURLOPT_WRITEFUNCTION, &OnBody);
    set(CURLOPT_WRITEDATA, &request);
    set(CURLOPT_HEADERFUNCTION, &OnHeader);
    set(CURLOPT_HEADERDATA, &request);
    set(CURLOPT_NOPROGRESS, 0L);
    set(CURLOPT_XFERINFOFUNCTION, &OnProgress);
    set(CURLOPT_XFERINFODATA, &request);

    if (request._body) {
      set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request._body->size()));
      set(CURLOPT_POSTFIELDS, request._body->data());
    }
    if (request._acceptsCompression) set(CURLOPT_ACCEPT_ENCODING, "gzip, deflate");
    if (request._method == "HEAD") set(CURLOPT_NOBODY, 1L);
    if (request._method != "GET" || request._body) set(CURLOPT_CUSTOMREQUEST, request._method.c_str());
    for (const auto& [name, value] : request._headers) {
      headers = curl_slist_append(headers, (value.empty() ? name + ";" : name + ": " + value).c_str());
    }
    headers = curl_slist_append(headers, "Expect:");  // no extra round trip before a large body
    set(CURLOPT_HTTPHEADER, headers);
    curl_multi_add_handle(Transfers::Get().multi, easy);
    ++Transfers::Get().count;
    Transfers::Get().awaited += isAwaited;
  }
  ~Transfer() {
    --Transfers::Get().count;
    Transfers::Get().awaited -= isAwaited;
    curl_multi_remove_handle(Transfers::Get().multi, easy);
    curl_easy_cleanup(easy);
    curl_slist_free_all(headers);
  }

  // Limited, because the server may be wrong; 0 if it does not say.
  size_t ExpectedSize() const {
    curl_off_t size = 0;
    curl_easy_getinfo(easy, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &size);
    return std::clamp<curl_off_t>(size, 0, 64 * 1024 * 1024);
  }

  static size_t OnBody(char* bytes, size_t, size_t count, WebRequest* request) {
    if (request->_reply.empty()) request->_reply.reserve(request->_transfer->ExpectedSize());
    request->_reply.append(bytes, count);
    request->_downloaded = static_cast<int64_t>(request->_reply.size());
    return count;
  }

  static size_t OnHeader(char* bytes, size_t, size_t count, WebRequest* request) {
    const std::string_view line(bytes, count);
    if (line.starts_with("HTTP/")) request->_replyHeaders.clear();  // a redirect's reply came before
    const size_t colon = line.find(':');
    if (colon == std::string_view::npos) return count;
    request->_replyHeaders.emplace_back(line.substr(0, colon), Json::Trim(line.substr(colon + 1)));
    return count;
  }

  static int OnProgress(WebRequest* request, curl_off_t size, curl_off_t, curl_off_t, curl_off_t uploaded) {
    request->_downloadSize = size;
    request->_uploaded = uploaded;
    return 0;
  }
};

void Transfers::Finish(WebRequest& request, CURL* easy, CURLcode result) {
  long status = 0;
  curl_easy_getinfo(easy, CURLINFO_RESPONSE_CODE, &status);
  if (result == CURLE_OK) return request.End(status ? static_cast<int32_t>(status) : 200, "");
  const std::string details = request._transfer->error;
  request.End(-1, details.empty() ? curl_easy_strerror(result) : details);
}

WebRequest::WebRequest(std::string url) : _url(std::move(url)), _method("GET") {}
WebRequest::~WebRequest() = default;

void WebRequest::SetHeader(const std::string& name, const std::string& value) {
  // A line break would let a value add headers of its own.
  if ((name + value).find_first_of("\r\n") != std::string::npos) {
    Log::Warning("A request header with a line break was left out: " + name);
    return;
  }
  std::erase_if(_headers, [&](const auto& header) { return SameName(header.first, name); });
  _headers.emplace_back(name, value);
}

void WebRequest::SetBody(std::string bytes) {
  _body = std::move(bytes);
  if (_method == "GET") _method = "POST";
}

void WebRequest::SetForm(const std::vector<std::pair<std::string, std::string>>& fields) {
  std::string form;
  for (const auto& [name, value] : fields) {
    form += (form.empty() ? "" : "&") + Encode(name) + "=" + Encode(value);
  }
  SetHeader("Content-Type", "application/x-www-form-urlencoded");
  SetBody(std::move(form));
}

std::string WebRequest::Escape(std::string_view text) {
  return Encode(text);
}

void WebRequest::Send() {
  if (std::exchange(_sent, true) || _done) return;
  _transfer = std::make_unique<Transfer>(*this);
}

void WebRequest::Abort() {
  if (!_done) End(-1, "The request was aborted");
}

void WebRequest::End(int32_t status, std::string failure) {
  _transfer.reset();
  _status = status;
  _failure = std::move(failure);
  _done = true;
  if (!_failure.empty()) {
    _reply.clear();
    _replyHeaders.clear();
  } else if (_body) {
    _uploaded = static_cast<int64_t>(_body->size());
  }
  traffic += _uploaded + _downloaded;
}

int64_t WebRequest::Traffic() {
  return traffic;
}

std::string WebRequest::Error() const {
  if (!_failure.empty() || _status < 400) return _failure;
  return "The server answered with status " + std::to_string(_status);
}

std::optional<std::string> WebRequest::Header(std::string_view name) const {
  for (const auto& [known, value] : _replyHeaders) {
    if (SameName(known, name)) return value;
  }
  return std::nullopt;
}

float WebRequest::UploadProgress() const {
  if (!_sent) return 0;
  if (!_body || _body->empty()) return 1;
  return Clamp01(static_cast<float>(static_cast<double>(_uploaded) / static_cast<double>(_body->size())));
}

float WebRequest::DownloadProgress() const {
  if (_done && _failure.empty()) return 1;
  if (_downloadSize <= 0) return 0;
  return Clamp01(static_cast<float>(static_cast<double>(_downloaded) / static_cast<double>(_downloadSize)));
}

bool WebRequest::AnyUnderWay() {
  return Transfers::Get().count > 0;
}

bool WebRequest::AnyAwaited() {
  return Transfers::Get().awaited > 0;
}

void WebRequest::Await(float seconds) {
  curl_multi_poll(Transfers::Get().multi, nullptr, 0, static_cast<int>(seconds * 1000), nullptr);
}
