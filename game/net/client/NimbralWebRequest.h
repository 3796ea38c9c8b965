#pragma once

#include "engine/web/WebRequest.h"
#include "game/net/client/NimbralHost.h"
#include "json/Enum.h"

struct NimbralHTTPMethods {
  static constexpr std::string_view Get = "GET";
  static constexpr std::string_view Post = "POST";
};

JSON_ENUM(NimbralWebRequestType, EngineWebRequest, PlatformHTTPRequest);

// One attempt to send a transaction. The transaction checks its progress.
class INimbralWebRequest {
 public:
  virtual ~INimbralWebRequest() = default;

  virtual const std::string& URL() const = 0;
  virtual const std::string& Method() const = 0;
  virtual void SetMethod(std::string_view method) = 0;
  virtual float Timeout() const = 0;
  virtual void SetTimeout(float seconds) = 0;
  virtual void SetRequestHeader(const std::string& name, const std::string& value) = 0;

  virtual void Send(std::string body) = 0;
  virtual void Abort() = 0;  // it is then done, with an error

  virtual float Progress() const = 0;  // 0 to 1, for both directions together
  virtual int64_t BytesUploaded() const = 0;
  virtual int64_t BytesDownloaded() const = 0;
  virtual bool IsDone() = 0;
  virtual bool IsError() const = 0;  // if the transport failed; any reply counts as a success
  virtual std::string Error() const = 0;
  virtual int32_t ResponseCode() const = 0;  // 0 without a reply
  virtual std::optional<std::string> ResponseData() const = 0;
  // The names are in lower case.
  virtual std::vector<std::pair<std::string, std::string>> ResponseHeaders() const = 0;
};

struct NimbralWebRequestFactory {
  static std::unique_ptr<INimbralWebRequest> Create(NimbralWebRequestType type, const NimbralHost& host);
};

// Stores its time-out, but does not use it. Only the transaction's own time-out counts.
class NimbralEngineWebRequest : public INimbralWebRequest {
 public:
  explicit NimbralEngineWebRequest(const std::string& url);

  const std::string& URL() const override { return _req.Url(); }
  const std::string& Method() const override { return _req.Method(); }
  void SetMethod(std::string_view method) override { _req.SetMethod(std::string(method)); }
  float Timeout() const override { return _timeout; }
  void SetTimeout(float seconds) override { _timeout = seconds; }
  void SetRequestHeader(const std::string& name, const std::string& value) override {
    _req.SetHeader(name, value);
  }
  void Send(std::string body) override;
  void Abort() override { _req.Abort(); }
  float Progress() const override { return (_req.UploadProgress() + _req.DownloadProgress()) / 2; }
  int64_t BytesUploaded() const override { return _req.Uploaded(); }
  int64_t BytesDownloaded() const override { return _req.Downloaded(); }
  bool IsDone() override { return _req.Done(); }
  bool IsError() const override { return _req.Failed(); }
  std::string Error() const override { return _req.Failed() ? _req.Error() : ""; }
  int32_t ResponseCode() const override { return std::max(_req.Status(), 0); }
  std::optional<std::string> ResponseData() const override { return _req.Body(); }
  std::vector<std::pair<std::string, std::string>> ResponseHeaders() const override;

 protected:
  WebRequest _req;

 private:
  float _timeout = 0;
};

// Ends by itself if no data has moved for its time-out. It accepts compressed replies, and has no reply after
// a failure.
class NimbralPlatformHTTPRequest final : public NimbralEngineWebRequest {
 public:
  explicit NimbralPlatformHTTPRequest(const std::string& url);

  void SetTimeout(float seconds) override;
  void Send(std::string body) override;
  bool IsDone() override;
  std::optional<std::string> ResponseData() const override;

 private:
  double _lastMovedAt = 0;
  int64_t _bytesMoved = 0;
};
