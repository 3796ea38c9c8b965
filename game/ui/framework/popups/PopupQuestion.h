#pragma once

#include "engine/base/Query.h"
#include "game/data/records/Currency.h"
#include "game/ui/framework/tendrils/PopupBehaviour.h"

// What a pop-up with buttons asks; all texts are ready to show:
//
//   Helpers::QueueConfirmPopup({.title = T("leave_title"), .body = T("leave_text"), .onOk = leave});
struct PopupQuestion {
  using Answer = Action<PopupBehaviour&>;  // the pop-up stays open until it closes it

  std::string title;
  std::string body;
  std::string okButton = {};  // "" keeps the layout's own caption, as below
  Answer onOk = [](PopupBehaviour& popup) { popup.Close(); };
  std::string cancelButton = {};
  Answer onCancel = {};    // also for the X button and the back key; onOk runs in its place if there is none
  Action<> onClosed = {};  // in whatever way
  bool hasXButton = true;
  bool hasCancelButton = true;
  LayerIndex layer = UILayerEnums::ConfirmationLayer;
  std::optional<PopupImportance> importance = {};  // each way of asking has its usual one
  bool displaceZ = false;                          // in front of what lies on the same layer
  std::string uiGroup = {};

  // --- where something is paid
  std::vector<Currency> cost = {};
  std::string analyticsInfo = {};
  std::string iapPrice = {};  // in real money, shown in place of the cost
  int32_t amountInHand = -1;  // counts in place of what the player has
  // When that ends which is paid for, such as a day or a stall's goods. Once something else has begun, OK
  // takes nothing and only closes the question.
  Query<int64_t()> until = {};
};
