// The contents of each tab of the overlay.
#include <ranges>

#include "engine/base/Clock.h"
#include "game/devtools/statistics/NimbralStatsViewer.h"
#include "game/net/client/NimbralNet.h"

namespace {

constexpr const char *good = "8CBF6A", *bad = "E8795A", *careful = "E0B15E", *traffic = "6FB7D9",
                     *plain = "EEF1F8";

std::string Colored(const std::string& text, const char* color) {
  return "[" + std::string(color) + "]" + text + "[-]";
}

std::string Traffic(int64_t up, int64_t down) {
  return Colored(
      NimbralStatsViewer::BytesToString(up) + " ->  " + NimbralStatsViewer::BytesToString(down) + " <-",
      traffic);
}

std::string Tries(int32_t retries, int32_t timeouts) {
  return std::to_string(retries) + " r  " + std::to_string(timeouts) + " t";
}

std::string Code(const char* name, const std::string& code, bool isGood) {
  return std::string(name) + ": " + Colored(code, isGood ? good : bad);
}

int64_t DurationOf(const NimbralTransactionStat& stat) {
  return stat.endTime - stat.startTime;
}

template <class Headers>
std::string HeaderLines(const char* heading, const Headers& headers) {
  std::string lines = heading;
  for (const auto& [name, value] : headers) {
    const bool isSecret = name == NimbralHeaders::AuthToken || name == NimbralHeaders::DeviceId;
    lines += "\n" + std::string(name) + ": " + (isSecret ? "****" : std::string(value));
  }
  return lines;
}

std::string DetailsOf(const NimbralTransactionStat& stat) {
  std::string text;
  if (!stat.requestHeaderes.empty()) text += HeaderLines("Request Headers", stat.requestHeaderes) + "\n\n";
  if (!stat.responseHeaders.empty()) text += HeaderLines("Response Headers", stat.responseHeaders) + "\n\n";
  return text + "Request Data\n" + NimbralStatsViewer::DataToString(stat.requestData) +
         "\n\nResponse Data\n" + NimbralStatsViewer::DataToString(stat.responseData);
}

NimbralStatsBox Pending(const NimbralTransactionRequest& request) {
  NimbralStatsBox box{.id = "waiting " + request.id, .summary = Colored(request.host.ToString(), plain)};
  const std::string action = request.action.empty() ? "" : "::" + request.action;
  if (!request.controller.empty()) box.summary += "\n" + request.controller + action;
  if (!request.headers.empty()) box.details = HeaderLines("Request Headers", request.headers);
  return box;
}

NimbralStatsBox UnderWay(NimbralTransactionEngine& engine) {
  const NimbralTransaction& transaction = *engine.InProgress();
  const auto abort = [engine = Ref<NimbralTransactionEngine>(&engine), id = transaction.ID()] {
    if (engine && engine->InProgress() && engine->InProgress()->ID() == id) engine->InProgress()->Abort();
  };
  return {
      .id = "running " + transaction.ID(),
      .summary = Colored(transaction.Host().ToString(), plain) + "\n" +
                 Colored(NimbralStatsViewer::ProgressToString(transaction.Progress()), good) + "  " +
                 NimbralStatsViewer::DurationToString(Clock::UtcMilliseconds() - transaction.StartTime()) +
                 "\n" + Traffic(transaction.BytesUploaded(), transaction.BytesDownloaded()) + "   " +
                 Tries(transaction.NumRetries(), transaction.NumTimeouts()),
      .onAbort = abort};
}

NimbralStatsBox Finished(const NimbralTransactionStat& stat, bool isFull) {
  const auto http = [](const char* name, NimbralHTTPCode code) {
    return Code(name, TextOf(code), code == NimbralHTTPCode::OK);
  };
  NimbralStatsBox box{.id = stat.id,
                      .summary = Colored(stat.host.ToString(), plain) + "\n" +
                                 http("HTTP", stat.httpResponseCode) + "   " +
                                 http("TXN", stat.transactionResponseCode) + "   " +
                                 Code("IR", std::string(Json::NameOf(stat.responseCode)),
                                      stat.responseCode == NimbralResponseCode::OK) +
                                 "\n" + NimbralStatsViewer::DurationToString(DurationOf(stat)) + "   " +
                                 Traffic(stat.bytesSent, stat.bytesReceived) + "   " +
                                 Tries(stat.numRetries, stat.numTimeouts),
                      .canExpand = true};
  if (!isFull) return box;
  box.details = DetailsOf(stat);
  box.requestData = stat.requestData;
  box.responseData = stat.responseData;
  return box;
}

// Sockets do not count retries and time-outs.
template <class Stat>
NimbralStatsBox SocketBox(const Stat& stat, const std::string& key) {
  return {.id = std::to_string(stat.socketId),
          .summary = Colored(stat.host.ToString(), plain) + "\n" +
                     Colored("Connected", stat.isConnected ? good : bad) + "   " + key +
                     std::string(Json::NameOf(stat.addressType)) + "   " +
                     std::string(Json::NameOf(stat.socketProtocol)) + "\n" +
                     Traffic(stat.bytesSent, stat.bytesReceived) + "   " + Tries(0, 0)};
}

const char* ColorOf(NimbralReachability reachability) {
  switch (reachability) {
    case NimbralReachability::NotReachable:
      return bad;
    case NimbralReachability::CarrierDataNetwork:
      return careful;
    case NimbralReachability::LocalAreaDataNetwork:
      return good;
    default:
      return plain;
  }
}

}  // namespace

std::string NimbralStatsViewer::HeaderOf(const NimbralNet& net) {
  const NimbralTransactionEngine& engine = net.TransactionEngine();
  int64_t duration = 0, up = 0, down = 0;
  for (const NimbralTransactionStat& stat : engine.Stats()) {
    duration += DurationOf(stat);
    up += stat.bytesSent;
    down += stat.bytesReceived;
  }
  const int64_t count = std::max<int64_t>(std::ssize(engine.Stats()), 1);
  const NimbralReachability reachability = net.NetworkReachability();
  return Colored("Auth", engine.IsAuthenticated() ? good : bad) + "   " + DurationToString(duration / count) +
         "   " + Traffic(up, down) + "\n" +
         Colored(std::string(Json::NameOf(reachability)), ColorOf(reachability));
}

// Pending requests first, then those under way, then finished ones, the newest first.
NimbralStatsViewer::Boxes NimbralStatsViewer::DrawNimbralTransactionTab(const NimbralStatsViewerState& state,
                                                                        const NimbralNet& net) {
  Boxes boxes;
  if (!state.visible) return boxes;
  NimbralTransactionEngine& engine = net.TransactionEngine();
  for (const NimbralTransactionRequest& request : engine.PendingRequests()) boxes.push_back(Pending(request));
  if (engine.InProgress()) boxes.push_back(UnderWay(engine));
  for (const NimbralTransactionStat& stat : engine.Stats() | std::views::reverse) {
    const auto full = state.isFullView.find(stat.id);
    boxes.push_back(Finished(stat, full != state.isFullView.end() && full->second));
  }
  return boxes;
}

NimbralStatsViewer::Boxes NimbralStatsViewer::DrawNimbralSocketTab(const NimbralNet& net) {
  Boxes boxes;
  for (const NimbralSocketStat& stat : net.SocketEngine().GetSocketStats())
    boxes.push_back(SocketBox(stat, ""));
  return boxes;
}

NimbralStatsViewer::Boxes NimbralStatsViewer::DrawNimbralWebSocketTab(const NimbralNet& net) {
  Boxes boxes;
  for (const NimbralWebSocketStat& stat : net.SocketEngine().GetWebSocketStats())
    boxes.push_back(SocketBox(stat, "Web Socket Key: " + stat.webSocketKey + "   "));
  return boxes;
}
