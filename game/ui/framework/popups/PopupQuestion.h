#pragma once

#include "engine/base/Query.h"
#include "game/data/records/Currency.h"
#include "game/ui/framework/tendrils/PopupBehaviour.h"

// The contents of a pop-up with buttons. Pass texts, not text ids:
//
//   Helpers::QueueConfirmPopup({.title = T("leave_title"), .body = T("leave_text"), .onOk = leave});
struct PopupQuestion {
  using Answer = Action<PopupBehaviour&>;  // has to close the pop-up

  std::string title;
  std::string body;
  std::string okButton = {};  // "" keeps the layout's own caption, as below
  Answer onOk = [](PopupBehaviour& popup) { popup.Close(); };
  std::string cancelButton = {};
  Answer onCancel = {};    // also for the X button and the back key; if there is none, onOk runs instead
  Action<> onClosed = {};  // no matter how
  bool hasXButton = true;
  bool hasCancelButton = true;
  LayerIndex layer = UILayerEnums::ConfirmationLayer;
  std::optional<PopupImportance> importance = {};  // if unset, the usual one for the kind of pop-up
  bool displaceZ = false;                          // in front of everything else on the same layer
  std::string uiGroup = {};

  // --- if something has to be paid
  std::vector<Currency> cost = {};
  std::string analyticsInfo = {};
  std::string iapPrice = {};  // in real money, shown instead of the cost
  int32_t amountInHand = -1;  // replaces the amount that the player has
  // When the thing that is paid for ends, such as a day or the goods of a stall. If this time has changed, OK
  // costs nothing and only closes the question.
  Query<int64_t()> until = {};
};
