#pragma once

#include "json/Standard.h"

class WebRequest;

struct AvroConfig {
  static constexpr const char* gamePath = "brimmel/v1/event?uid=";
  static constexpr const char* productionEndpoint =
      "https://127.0.0.1/";  // unless the configuration names one
  static constexpr const char* boundary = "abcdefg";
};

// One batch of events on its way to the event service: a multipart body, each part the fingerprint of a
// schema and a record of it.
class AvroRequest {
 public:
  enum class Outcome { Delivered, Failed, Retry };

  static std::string Part(int64_t fingerprint, std::string_view record);

  explicit AvroRequest(const std::vector<std::string>& parts);
  ~AvroRequest();

  // One attempt. Each sends the same body.
  void SendPayload(const std::string& baseURL, const std::string& uuid, const std::string& ticket);
  bool RequestFinished() const;
  Outcome ReadResponse() const;  // says in the log what went wrong

 private:
  bool ReadReceipt() const;

  std::string _payload;
  const int32_t _totalEvents;
  std::unique_ptr<WebRequest> _attempt;
};
