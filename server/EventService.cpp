#include "server/EventService.h"

#include <avro.h>

#include <filesystem>
#include <iostream>

#include "json/Parser.h"
#include "server/Services.h"
#include "server/Text.h"

using Json::Value;

namespace {

constexpr int64_t eventsKept = 10000;
constexpr size_t mostEventsOfBatch = 1000;
constexpr int64_t longestText = 1000;

struct BadBatch : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// Reads a batch from front to back. It cannot be split at the boundary, because a record may contain any
// bytes, even those of the boundary.
class Batch {
 public:
  Batch(const std::string& body, const std::string& boundary)
      : _reader(avro_reader_memory(body.data(), std::ssize(body)), &avro_reader_free),
        _delimiter("\r\n--" + boundary) {}

  // The fingerprint of the next record; empty at the end.
  std::optional<int64_t> NextPart() {
    if (Bytes(_delimiter.size()) != _delimiter) throw BadBatch("A delimiter is missing");
    const std::string rest = Bytes(4);
    if (rest == "--\r\n") return std::nullopt;
    if (rest != "\r\n\r\n") throw BadBatch("A part has headers");
    uint64_t fingerprint = 0;
    for (const uint8_t byte : Bytes(8)) fingerprint = fingerprint << 8 | byte;
    return static_cast<int64_t>(fingerprint);
  }

  Value Record(const Value& schema) {
    const Value record = Value::Object(), fields = schema["fields"];
    for (const Value& field : fields.Elements())
      record.SetItem(field["name"].View(), Field(field["type"].View()));
    return record;
  }

 private:
  Value Field(std::string_view type) {
    if (type == "string") return Text();
    if (type == "int" || type == "long") return Long();
    if (type == "boolean") return Bytes(1)[0] != 0;
    if (type == "float") return Float();
    throw BadBatch("No field may be " + std::string(type));
  }

  // The library accepts any length, even a negative one.
  std::string Text() {
    const int64_t length = Long();
    if (length < 0 || length > longestText) throw BadBatch("A text is too long");
    return Bytes(static_cast<size_t>(length));
  }

  int64_t Long() {
    avro_value_t value;
    int64_t number = 0;
    Check(avro_generic_long_new(&value, 0));
    const int failure = avro_value_read(_reader.get(), &value) || avro_value_get_long(&value, &number);
    avro_value_decref(&value);
    Check(failure);
    return number;
  }

  float Float() {
    static_assert(std::endian::native == std::endian::little);
    float number = 0;
    Check(avro_read(_reader.get(), &number, sizeof number));
    return number;
  }

  std::string Bytes(size_t count) {
    std::string bytes(count, '\0');
    Check(avro_read(_reader.get(), bytes.data(), std::ssize(bytes)));
    return bytes;
  }

  static void Check(int failure) {
    if (failure != 0) throw BadBatch("The batch breaks off");
  }

  const std::unique_ptr<avro_reader_t_, void (*)(avro_reader_t)> _reader;
  const std::string _delimiter;
};

std::string BoundaryOf(std::string_view contentType) {
  constexpr std::string_view multipart = "multipart/mixed;boundary=";
  if (!contentType.starts_with(multipart)) throw BadBatch("The body is not multipart/mixed");
  return std::string(contentType.substr(multipart.size()));
}

// With these ids somebody could log in as the player. Their hashes identify players just as well.
Value WithoutLogins(Value event) {
  for (const char* login : {"uuid", "device_id", "idfa", "social_id"}) {
    if (!event[login].View().empty()) event.SetItem(login, Sha256(event[login].View()));
  }
  return event;
}

std::vector<Value> ReadEvents(Batch batch, const std::map<int64_t, Value>& schemas) {
  std::vector<Value> events;
  while (const std::optional<int64_t> fingerprint = batch.NextPart()) {
    if (events.size() == mostEventsOfBatch) throw BadBatch("The batch has too many events");
    const auto schema = schemas.find(*fingerprint);
    if (schema == schemas.end())
      throw BadBatch("No schema has the fingerprint " + std::to_string(*fingerprint));
    events.push_back(WithoutLogins(batch.Record(schema->second)));
  }
  return events;
}

EventService::Reply Receipt(int status, size_t count, const std::string& error = "") {
  std::cout << "events " + std::to_string(status) + " " + (error.empty() ? std::to_string(count) : error) +
                   "\n"
            << std::flush;
  return {status, WriteJson(Value::Object({{"NoErrors", error.empty()},
                                           {"Errors", error.empty() ? Value::Array() : Value::Array({error})},
                                           {"EventsInRequest", count},
                                           {"EventsQueued", count}}))};
}

// These are only statistics. If the disk has damaged them, they begin anew, so that the game can start.
std::string EventsIn(const std::string& folder) {
  const std::string events = folder + "/events.db";
  if (Database::IsDamaged(events)) {
    for (const char* part : {"", "-journal"}) std::filesystem::remove(events + part);
  }
  return events;
}

}  // namespace

// If the content has no schemas, the service accepts no events.
EventService::EventService(const ServerOptions& options) : _database(EventsIn(options.data)) {
  _database.Run(
      "CREATE TABLE IF NOT EXISTS events (number INTEGER PRIMARY KEY, received INTEGER, name TEXT, event "
      "TEXT)");
  const std::string path = options.content + "/server/EventService.json";
  const Value settings = std::filesystem::exists(path) ? Json::Parser::ParseFile(path) : Value();
  _ticket = settings["ticket"].Text();
  const Value schemas = settings["schemas"];
  for (const Value& entry : schemas.Elements()) _schemas[entry["fingerprint"].AsLong()] = entry["schema"];
}

// Stores a batch completely or not at all. The game sends a batch again after the status 401 or 500, and
// drops it after any other.
EventService::Reply EventService::Take(const std::string& ticket, const std::string& contentType,
                                       const std::string& body) {
  const std::lock_guard guard(_lock);
  if (ticket != _ticket) return Receipt(401, 0, "The ticket is not valid");
  try {
    const std::vector<Value> events = ReadEvents(Batch(body, BoundaryOf(contentType)), _schemas);
    Keep(events);
    return Receipt(200, events.size());
  } catch (const BadBatch& fault) {
    return Receipt(200, 0, fault.what());
  } catch (const std::exception& failure) {
    return Receipt(500, 0, failure.what());
  }
}

void EventService::Keep(const std::vector<Value>& events) {
  Database::Transaction transaction(_database);
  for (const Value& event : events) {
    _database.Run("INSERT INTO events (received, name, event) VALUES (?, ?, ?)",
                  {UnixTime(), event["event_name"].Text(), WriteJson(event)});
  }
  _database.Run("DELETE FROM events WHERE number <= (SELECT max(number) FROM events) - ?", {eventsKept});
  transaction.Commit();
}
