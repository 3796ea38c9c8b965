#include "game/analytics/AvroRequest.h"

#include "engine/base/Log.h"
#include "engine/web/WebRequest.h"
#include "json/Parser.h"
#include "json/Writer.h"

namespace {

std::string Delimiter() {
  return std::string("\r\n--") + AvroConfig::boundary;
}

// Null if the text is not JSON.
Json::Value ReadJson(const std::string& text) {
  try {
    return Json::Parser::Parse(text);
  } catch (const Json::ParseException&) {
    return {};
  }
}

}  // namespace

std::string AvroRequest::Part(int64_t fingerprint, std::string_view record) {
  std::string part = Delimiter() + "\r\n\r\n";
  for (int shift = 56; shift >= 0; shift -= 8) part += static_cast<char>(fingerprint >> shift);
  return part.append(record);
}

AvroRequest::AvroRequest(const std::vector<std::string>& parts)
    : _totalEvents(static_cast<int32_t>(parts.size())) {
  for (const std::string& part : parts) _payload += part;
  _payload += Delimiter() + "--\r\n";
}

AvroRequest::~AvroRequest() = default;

void AvroRequest::SendPayload(const std::string& baseURL, const std::string& uuid,
                              const std::string& ticket) {
  _attempt = std::make_unique<WebRequest>(baseURL + AvroConfig::gamePath + (uuid.empty() ? "unknown" : uuid) +
                                          "&platform=android");
  _attempt->SetHeader("Accept", "application/json");
  _attempt->SetHeader("x-swarm-ticket", ticket);
  _attempt->SetHeader("Content-Type", std::string("multipart/mixed;boundary=").append(AvroConfig::boundary));
  _attempt->SetBody(_payload);
  _attempt->SetUnattended();
  _attempt->Send();
}

bool AvroRequest::RequestFinished() const {
  return _attempt && _attempt->Done();
}

AvroRequest::Outcome AvroRequest::ReadResponse() const {
  const int32_t status = _attempt->Failed() ? 0 : _attempt->Status();
  if (status == 200) return ReadReceipt() ? Outcome::Delivered : Outcome::Failed;
  if (status == 0 || status == 401 || status == 403 || status == 408 || status >= 500) {
    Log::Warning("Network failure reported!  Retrying send");
    return Outcome::Retry;
  }
  Log::Warning((status >= 400 ? "Request failed!  Response code: " : "Unknown error!  Response Code: ") +
               std::to_string(status));
  Log::Warning("Failure Msg: " + _attempt->Body());
  return Outcome::Failed;
}

// Whether the service has accepted all events.
bool AvroRequest::ReadReceipt() const {
  const Json::Value receipt = ReadJson(_attempt->Body());
  const bool noErrors = receipt["NoErrors"].AsBoolean();
  if (!noErrors) {
    Log::Warning("Error in sending the batch requests!");
    Log::Warning(Json::Writer::Write(receipt["Errors"], false));
  }
  const int32_t found = receipt["EventsInRequest"].AsInt(), queued = receipt["EventsQueued"].AsInt();
  if (queued != _totalEvents || found != queued) {
    Log::Warning("Batch send failed! " + std::to_string(found) + " events requested, only " +
                 std::to_string(queued) + " queued!");
    return false;
  }
  Log::Write("Avro request succeeded!");
  return noErrors;
}
