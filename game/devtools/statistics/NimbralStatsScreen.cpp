#include "game/devtools/statistics/NimbralStatsScreen.h"

#include "engine/input/Input.h"
#include "engine/toolkit/Grid.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/ScrollView.h"
#include "engine/toolkit/Toggle.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/net/client/NimbralNet.h"
#include "game/ui/kit/widgets/TabRow.h"
#include "game/ui/kit/widgets/UIButton.h"

static const Json::Registered<NimbralStatsRow> registeredRow;
static const Json::Registered<NimbralStatsScreen> registered;

// --- a box

void NimbralStatsRow::Describe(Type<NimbralStatsRow>& type) {
  type.Base<Component>();
  JSON_FIELDS(NimbralStatsRow, summary, details, tap, stop, copies, ground);
  type.Operation("OnCopyRequest", &NimbralStatsRow::OnCopyRequest);
  type.Operation("OnCopyResponse", &NimbralStatsRow::OnCopyResponse);
}

void NimbralStatsRow::Show(const NimbralStatsBox& box, const Action<const std::string&>& onTapped) {
  constexpr int32_t collapsed = 84, buttons = 72, margin = 12;
  _box = box;
  summary->SetText(box.summary);
  stop->Owner().SetActive(static_cast<bool>(box.onAbort));
  stop->onClick.Set(box.onAbort);
  tap->isClickEnabled = box.canExpand;
  tap->onClick.Set([onTapped, id = box.id] { onTapped(id); });

  const bool hasCopies = !box.requestData.empty() || !box.responseData.empty();
  const int32_t above = collapsed + (hasCopies ? buttons : 0);
  copies->SetActive(hasCopies);
  details->Owner().SetActive(!box.details.empty());
  details->Owner().SetLocalPosition({details->Owner().LocalPosition().x, static_cast<float>(-above), 0});
  details->SetText(box.details);
  ground->SetHeight(box.details.empty() ? collapsed : above + details->Height() + margin);
}

void NimbralStatsRow::OnCopyRequest() {
  Input::SetClipboard(_box.requestData);
}
void NimbralStatsRow::OnCopyResponse() {
  Input::SetClipboard(_box.responseData);
}

// --- the overlay

void NimbralStatsScreen::Describe(Type<NimbralStatsScreen>& type) {
  type.Base<UIElement>();
  JSON_FIELDS(NimbralStatsScreen, tabs, header, showStats, frame, list, empty, row, view, rows);
  type.Operation("OnShowStatsChanged", &NimbralStatsScreen::OnShowStatsChanged);
  type.Operation("OnCopyUUID", &NimbralStatsScreen::OnCopyUUID);
  type.Operation("OnCopyAccountID", &NimbralStatsScreen::OnCopyAccountID);
}

void NimbralStatsScreen::Setup(NimbralStatsViewerState& state, Action<> onChanged) {
  _state = &state;
  _onChanged = std::move(onChanged);
  tabs->Setup(3, {this, &NimbralStatsScreen::OnTabClicked});
  tabs->Select(state.tab);
  showStats->SetValue(state.visible);
  FitFrame();
}

void NimbralStatsScreen::SetHeader(const std::string& text) {
  header->SetText(text);
}

// Rows that already exist keep their places, so that they are easy to follow.
void NimbralStatsScreen::SetBoxes(const NimbralStatsViewer::Boxes& boxes) {
  std::vector<Ref<NimbralStatsRow>> shown;
  for (const NimbralStatsBox& box : boxes) {
    const auto known =
        std::ranges::find_if(_rows, [&](const auto& one) { return one && one->Id() == box.id; });
    Ref<NimbralStatsRow> entry = known == _rows.end() ? nullptr : std::exchange(*known, nullptr);
    if (!entry) entry = Object::Copy(*row, &rows->Owner())->Get<NimbralStatsRow>();
    entry->Owner().SetActive(true);
    entry->Owner().SetIndex(static_cast<int32_t>(shown.size()));
    entry->Show(box, {this, &NimbralStatsScreen::OnRowTapped});
    shown.push_back(entry);
  }
  for (const Ref<NimbralStatsRow>& gone : std::exchange(_rows, shown)) {
    if (gone) Object::Destroy(&gone->Owner());
  }
  empty->SetActive(boxes.empty());
  rows->Reposition();
  view->InvalidateBounds();
  view->RestrictWithinBounds(true);
}

// Without statistics, the transactions' tab shows only its header.
void NimbralStatsScreen::FitFrame() {
  constexpr int32_t headerHeight = 212, wholeHeight = 696;
  const bool isWhole = _state->visible || _state->tab != NimbralStatsViewerState::Transaction;
  list->SetActive(isWhole);
  frame->SetHeight(isWhole ? wholeHeight : headerHeight);
}

void NimbralStatsScreen::OnTabClicked(int32_t index) {
  _state->tab = index;
  tabs->Select(index);
  FitFrame();
  view->ShowStart();
  _onChanged();
}

void NimbralStatsScreen::OnShowStatsChanged() {
  if (!_state) return;
  _state->visible = showStats->Value();
  FitFrame();
  _onChanged();
}

void NimbralStatsScreen::OnRowTapped(const std::string& id) {
  bool& isFull = _state->isFullView[id];
  isFull = !isFull;
  _onChanged();
}

void NimbralStatsScreen::OnCopyUUID() {
  Input::SetClipboard(App().GetNimbralNet().TransactionEngine().Identity().UUID);
}

void NimbralStatsScreen::OnCopyAccountID() {
  Input::SetClipboard(App().GetNimbralNet().TransactionEngine().Identity().AccountId);
}
