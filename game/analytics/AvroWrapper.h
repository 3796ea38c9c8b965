#pragma once

#include "engine/objects/Component.h"
#include "game/analytics/AvroRequest.h"

// The client of the publisher's event service. It encodes each event with the schema of the event's name, one
// frame after the call. Every 15 seconds, it sends the collected events, one request at a time. If something
// goes wrong, an event or a batch is lost and a warning logged, but nothing else happens. This component
// belongs to the application's object, and continues after restarts.
class AvroWrapper final : public Component {
 public:
  enum ErrorConditions : int32_t { kSuccess = 0, kQueueMaxed = 1 };

  static void Describe(Type<AvroWrapper>& type) { type.Base<Component>(); }
  static Ref<AvroWrapper> Instance();  // null, with a warning, if there is none

  std::string TollanAnalyticsURL = AvroConfig::productionEndpoint;  // ends in "/"
  std::string Ticket;                                               // required by the service

  // [{"fingerprint": ..., "schema": {...}}]. After the first list with schemas, all others are ignored.
  void ParseFingerprintFile(const std::string& text);
  // Reads the player's identity from an event. From then on, a heartbeat is sent every minute.
  void SetIdentity(const Json::Value& event);
  // `eventData` is an object of plain values, including "event_name".
  ErrorConditions QueueAnalyticsEvent(const Json::Value& eventData);

  void OnCreated() override;
  void OnFrame() override;

 private:
  struct FingerprintSchemaDefs {
    int64_t fingerprint = 0;
    std::string schemaDef;
  };
  enum class RequestState { None, Pending, Finished, Retry, Failed };

  void AddSchema(const Json::Value& entry);
  Routine Encode(FingerprintSchemaDefs schema, Json::Value event);
  void AddPart(const FingerprintSchemaDefs& schema, const Json::Value& event);
  void QueueHeartbeatEvent();
  void CheckBatch();
  void Send();
  bool StepRequest();  // true while there is a request
  bool ReadResponse();
  void AwaitRetry();
  void CleanupActiveRequest();

  std::map<std::string, FingerprintSchemaDefs, std::less<>> _schemas;
  std::vector<std::string> _parts;  // of the next batch
  std::string _sessionID;
  int64_t _sessionStartTime = 0;
  Json::Value _identity;
  float _sinceBatch = 0, _sinceHeartbeat = 0;

  std::unique_ptr<AvroRequest> _request;
  RequestState _state = RequestState::None;
  int32_t _retries = 0;
  bool _networkFailure = false;  // the request is being sent again
  float _retryWait = 0;          // the time left
};
