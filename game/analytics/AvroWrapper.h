#pragma once

#include "engine/objects/Component.h"
#include "game/analytics/AvroRequest.h"

// The client of the publisher's event service. It encodes each event by the schema of its name, a frame after
// the call, and sends what has gathered every 15 seconds, one request at a time. Whatever goes wrong costs an
// event or a batch and a warning in the log, never more. It stands on the application's object and outlasts
// restarts.
class AvroWrapper final : public Component {
 public:
  enum ErrorConditions : int32_t { kSuccess = 0, kQueueMaxed = 1 };

  static void Describe(Type<AvroWrapper>& type) { type.Base<Component>(); }
  static Ref<AvroWrapper> Instance();  // null, with a warning, if there is none

  std::string TollanAnalyticsURL = AvroConfig::productionEndpoint;  // ends in "/"
  std::string Ticket;                                               // that the service asks for

  // [{"fingerprint": ..., "schema": {...}}]. Only the first list that has any counts.
  void ParseFingerprintFile(const std::string& text);
  // Who plays, as an event says it. From then on there is a heartbeat every minute.
  void SetIdentity(const Json::Value& event);
  // An object of plain values with its "event_name".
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
  bool StepRequest();  // whether one is under way
  bool ReadResponse();
  void AwaitRetry();
  void CleanupActiveRequest();

  std::map<std::string, FingerprintSchemaDefs, std::less<>> _schemas;
  std::vector<std::string> _parts;  // for the next batch
  std::string _sessionID;
  int64_t _sessionStartTime = 0;
  Json::Value _identity;
  float _sinceBatch = 0, _sinceHeartbeat = 0;

  std::unique_ptr<AvroRequest> _request;
  RequestState _state = RequestState::None;
  int32_t _retries = 0;
  bool _networkFailure = false;  // the request is being sent again
  float _retryWait = 0;          // what is left of it
};
