#pragma once

#include "json/Standard.h"

class WebRequest;

struct AvroConfig {
  static constexpr const char* gamePath = "brimmel/v1/event?uid=";
  // Used unless the configuration sets another one.
  static constexpr const char* productionEndpoint = "https://127.0.0.1/";
  static constexpr const char* boundary = "abcdefg";
};

// A batch of events for the event service. It is sent as a multipart body; each part is the fingerprint of a
// schema, with a record in that schema.
class AvroRequest {
 public:
  enum class Outcome { Delivered, Failed, Retry };

  static std::string Part(int64_t fingerprint, std::string_view record);

  explicit AvroRequest(const std::vector<std::string>& parts);
  ~AvroRequest();

  // Makes one attempt. All attempts send the same body.
  void SendPayload(const std::string& baseURL, const std::string& uuid, const std::string& ticket);
  bool RequestFinished() const;
  Outcome ReadResponse() const;  // logs what went wrong

 private:
  bool ReadReceipt() const;

  std::string _payload;
  const int32_t _totalEvents;
  std::unique_ptr<WebRequest> _attempt;
};
