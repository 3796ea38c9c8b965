#include "game/heroes/FindFrameHubParam.h"

#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/flow/FlowHelpers.h"

void FindFrameHubParam::Show() const {
  const std::string uri = Screens::Address(UIKey, UILayerEnums::FindFrameLayer, ToQuery());
  FlowHelpers::CreateHandleUiUriChain(App().GetUIManager(), "Show Find Hub " + findId, uri, true)->Commit();
}

Screens::Arguments FindFrameHubParam::ToQuery() const {
  return {{"findType", findType},
          {"findId", findId},
          {"findRank", std::to_string(findRank)},
          {"findAmount", std::to_string(findAmount)},
          {"findCharId", findCharId},
          {"findScrollIndex", std::to_string(findScrollIndex)},
          {"findMissingAmount", std::to_string(findMissingAmount)},
          {"showGameItemBuyButton", showGameItemBuyButton ? "True" : "False"}};
}

FindFrameHubParam FindFrameHubParam::FromQuery(const Json::Value& query) {
  const auto number = [&](const char* key, int32_t absent) {
    return query[key].IsNull() ? absent : query[key].AsInt();
  };
  return {.findType = query["findType"].Text(),
          .findId = query["findId"].Text(),
          .findRank = number("findRank", 1),
          .findAmount = number("findAmount", 1),
          .findCharId = query["findCharId"].Text(),
          .findScrollIndex = number("findScrollIndex", -1),
          .findMissingAmount = number("findMissingAmount", 0),
          .showGameItemBuyButton = query["showGameItemBuyButton"].AsBoolean()};
}
