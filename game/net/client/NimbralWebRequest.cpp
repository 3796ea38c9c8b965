#include "game/net/client/NimbralWebRequest.h"

#include "engine/base/Clock.h"
#include "json/Text.h"

std::unique_ptr<INimbralWebRequest> NimbralWebRequestFactory::Create(NimbralWebRequestType type,
                                                                     const NimbralHost& host) {
  switch (type) {
    case NimbralWebRequestType::EngineWebRequest:
      return std::make_unique<NimbralEngineWebRequest>(host.ToString());
    case NimbralWebRequestType::PlatformHTTPRequest:
      return std::make_unique<NimbralPlatformHTTPRequest>(host.ToString());
  }
  throw std::invalid_argument("unknown kind of web request");
}

NimbralEngineWebRequest::NimbralEngineWebRequest(const std::string& url) : _req(url) {
  _req.SetHeader("Content-Type", "application/json");
}

void NimbralEngineWebRequest::Send(std::string body) {
  _req.SetBody(std::move(body));
  _req.Send();
}

std::vector<std::pair<std::string, std::string>> NimbralEngineWebRequest::ResponseHeaders() const {
  std::vector<std::pair<std::string, std::string>> headers = _req.Headers();
  for (auto& [name, value] : headers) name = Json::AsciiLower(name);
  return headers;
}

NimbralPlatformHTTPRequest::NimbralPlatformHTTPRequest(const std::string& url)
    : NimbralEngineWebRequest(url) {
  _req.SetHeader("User-Agent", "NimbralNet");
  _req.AcceptCompression();
}

void NimbralPlatformHTTPRequest::SetTimeout(float seconds) {
  NimbralEngineWebRequest::SetTimeout(std::trunc(seconds * 1000) / 1000);
}

void NimbralPlatformHTTPRequest::Send(std::string body) {
  _lastMovedAt = Clock::SinceStart();
  NimbralEngineWebRequest::Send(std::move(body));
}

bool NimbralPlatformHTTPRequest::IsDone() {
  const int64_t moved = BytesUploaded() + BytesDownloaded();
  if (std::exchange(_bytesMoved, moved) != moved) _lastMovedAt = Clock::SinceStart();
  if (Timeout() > 0 && Clock::SinceStart() - _lastMovedAt > Timeout()) _req.Abort();
  return _req.Done();
}

std::optional<std::string> NimbralPlatformHTTPRequest::ResponseData() const {
  if (!_req.Done() || _req.Failed()) return std::nullopt;
  return NimbralEngineWebRequest::ResponseData();
}
