#pragma once

#include "engine/objects/Component.h"

class NimbralNet;
class NimbralStatsScreen;

// One request, transaction or socket, as the overlay shows it.
struct NimbralStatsBox {
  std::string id;
  std::string summary;                              // with markup
  std::string details;                              // without markup; "" while it is collapsed
  bool canExpand = false;                           // a tap shows more or less
  Action<> onAbort = {};                            // for requests under way
  std::string requestData = {}, responseData = {};  // complete, to copy; "" if there is nothing
};

// The state of the overlay, which is kept while it is hidden.
struct NimbralStatsViewerState {
  enum Tab : int32_t { Transaction, Socket, WebSocket };

  bool visible = true;  // "Show Stats"; if not, there is only the header
  int32_t tab = Transaction;
  std::map<std::string, bool> isFullView;  // by transaction; collapsed if it is not in here
};

// Shows what the client of the online services is doing, on top of the running game. The component belongs to
// the application's object, from the first time that it is needed.
class NimbralStatsViewer final : public Component {
 public:
  using Boxes = std::vector<NimbralStatsBox>;
  static void Describe(Type<NimbralStatsViewer>& type) { type.Base<Component>(); }

  static bool StatsVisisble();
  static void SetStatsVisisble(bool value);

  // Writes 1,024 as "1,024b", and 1,025 as "1.0kb".
  static std::string BytesToString(int64_t bytes);
  static std::string DurationToString(int64_t milliseconds);  // "1.02:00:05.2500000"
  static std::string ProgressToString(float progress);        // "[=====_______________]"
  // As much of a request's or reply's body as fits into the overlay, without passwords and the like.
  static std::string DataToString(const std::string& data);

  // --- the tabs (NimbralStatsTabs.cpp)
  static std::string HeaderOf(const NimbralNet& net);
  static Boxes DrawNimbralTransactionTab(const NimbralStatsViewerState& state, const NimbralNet& net);
  static Boxes DrawNimbralSocketTab(const NimbralNet& net);
  static Boxes DrawNimbralWebSocketTab(const NimbralNet& net);

  void OnFrame() override;

 private:
  void DrawNimbralStats(const NimbralNet& net);
  void Hide();

  bool showStats = false;
  NimbralStatsViewerState _state;
  Ref<NimbralStatsScreen> _screen;
  double _drawnAt = 0;
};
