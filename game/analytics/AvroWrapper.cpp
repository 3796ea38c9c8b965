#include "game/analytics/AvroWrapper.h"

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/objects/World.h"
#include "engine/web/AvroSchema.h"
#include "game/cellar/Guid.h"
#include "json/Parser.h"
#include "json/Writer.h"

static const Json::Registered<AvroWrapper> registered;

namespace {

constexpr float batchInterval = 15, heartbeatInterval = 60;
constexpr size_t mostParts = 15, mostPartsWhileResending = 20;
constexpr float longerWaitPerRetry = 1.5f;

constexpr const char* identityFields[] = {"profile_id",    "device_id", "uuid",      "platform_id",
                                          "build_version", "social_id", "adjust_id", "platform_type"};

}  // namespace

Ref<AvroWrapper> AvroWrapper::Instance() {
  static Ref<AvroWrapper> instance;
  if (!instance) instance = World::FindFirst<AvroWrapper>();
  if (!instance) Log::Warning("The scene needs one active AvroWrapper component");
  return instance;
}

void AvroWrapper::OnCreated() {
  _sessionID = NewGuid();
  _sessionStartTime = Clock::UtcSeconds();
}

void AvroWrapper::OnFrame() {
  _sinceBatch += Clock::FrameTime();
  _sinceHeartbeat += Clock::FrameTime();
  if (!StepRequest()) CheckBatch();
  if (_sinceHeartbeat < heartbeatInterval) return;
  QueueHeartbeatEvent();
  _sinceHeartbeat = 0;
}

// --- schemas

void AvroWrapper::ParseFingerprintFile(const std::string& text) {
  if (!_schemas.empty()) return;
  try {
    const Json::Value entries = Json::Parser::Parse(text);
    for (const Json::Value& entry : entries.Elements()) AddSchema(entry);
    if (entries.IsArray()) return;
  } catch (const Json::ParseException&) {
    // Handled like other texts that are not lists.
  }
  Log::Warning("Unknown error when parsing fingerprint file.");
}

void AvroWrapper::AddSchema(const Json::Value& entry) {
  const Json::Value fingerprint = entry["fingerprint"], schema = entry["schema"], name = schema["name"];
  if (!(fingerprint.IsInt() || fingerprint.IsLong()) || !name.IsString()) {
    return Log::Warning("Exception occurred: a schema lacks its fingerprint or its name");
  }
  const FingerprintSchemaDefs defs{fingerprint.AsLong(), Json::Writer::Write(schema, false)};
  if (!_schemas.emplace(name.Text(), defs).second) {
    Log::Warning("Exception occurred: there are two schemas of " + name.Text());
  }
}

// --- events

void AvroWrapper::SetIdentity(const Json::Value& event) {
  _identity = Json::Value::Object();
  for (const char* field : identityFields) _identity.SetItem(field, event[field].Text());
}

void AvroWrapper::QueueHeartbeatEvent() {
  if (_identity.IsNull()) return;
  const Json::Value heartbeat = Json::Factory::Clone(_identity);
  heartbeat.SetItem("event_name", "heartbeat");
  QueueAnalyticsEvent(heartbeat);
}

// Only encoded events count towards the limit, so either all events of a frame are accepted or none.
AvroWrapper::ErrorConditions AvroWrapper::QueueAnalyticsEvent(const Json::Value& eventData) {
  const auto schema = _schemas.find(eventData["event_name"].Text());
  if (schema == _schemas.end()) {
    Log::Warning("Exception occurred: there is no schema of \"" + eventData["event_name"].Text() + "\"");
    return kSuccess;
  }
  if (_parts.size() >= (_networkFailure ? mostPartsWhileResending : mostParts)) {
    Log::Warning("Max Queue reached!  Schema is getting ignored for " + schema->second.schemaDef);
    return kQueueMaxed;
  }
  Start(Encode(schema->second, Json::Factory::Clone(eventData)));
  return kSuccess;
}

Routine AvroWrapper::Encode(FingerprintSchemaDefs schema, Json::Value event) {
  co_await NextFrame();
  event.SetItem("event_time_abs", Clock::UtcMilliseconds());
  event.SetItem("session_time_sec", _sessionStartTime);
  event.SetItem("session_id", _sessionID);
  try {
    AddPart(schema, event);
  } catch (const std::invalid_argument& fault) {
    Log::Warning(fault.what());
  }
}

void AvroWrapper::AddPart(const FingerprintSchemaDefs& schema, const Json::Value& event) {
  const AvroSchema record(schema.schemaDef);
  if (record.Fingerprint() != schema.fingerprint) return Log::Warning("Schema fingerprint mismatch!");
  for (const std::string& field : record.FieldNames()) {
    if (event.Has(field)) continue;
    return Log::Warning("Event data doesn't match schema definition!  Event - " + event["event_name"].Text() +
                        "Field - " + field);
  }
  _parts.push_back(AvroRequest::Part(schema.fingerprint, record.Encode(event)));
}

// --- batches

void AvroWrapper::CheckBatch() {
  if (_sinceBatch < batchInterval) return;
  _sinceBatch = 0;
  if (_parts.empty()) return;
  Log::Write("Batching events");
  _request = std::make_unique<AvroRequest>(std::exchange(_parts, {}));
  Send();
}

void AvroWrapper::Send() {
  _request->SendPayload(TollanAnalyticsURL, _identity["uuid"].Text(), Ticket);
  _state = RequestState::Pending;
}

bool AvroWrapper::StepRequest() {
  switch (_state) {
    case RequestState::None:
      return false;
    case RequestState::Pending:
      if (_request->RequestFinished()) _state = RequestState::Finished;
      return true;
    case RequestState::Finished:
      return ReadResponse();
    case RequestState::Retry:
      AwaitRetry();
      return true;
    case RequestState::Failed:
      Log::Warning("Batch failed to send!  Destroying...");
      CleanupActiveRequest();
  }
  return false;
}

bool AvroWrapper::ReadResponse() {
  switch (_request->ReadResponse()) {
    case AvroRequest::Outcome::Retry:
      ++_retries;
      _state = RequestState::Retry;
      return true;
    case AvroRequest::Outcome::Failed:
      _state = RequestState::Failed;
      break;
    case AvroRequest::Outcome::Delivered:
      CleanupActiveRequest();
  }
  return false;
}

// The first retry starts at once. Each later one follows a random wait, whose limit grows every time.
void AvroWrapper::AwaitRetry() {
  _retryWait -= Clock::FrameTime();
  if (_retryWait > 0) return;
  _networkFailure = true;
  _retryWait = Random::Range(0.f, longerWaitPerRetry * static_cast<float>(_retries));
  Send();
}

void AvroWrapper::CleanupActiveRequest() {
  _request.reset();
  _state = RequestState::None;
  _retries = 0;
  _networkFailure = false;
  _retryWait = 0;
}
