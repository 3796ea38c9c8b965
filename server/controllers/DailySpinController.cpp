#include "server/Controller.h"
#include "server/DailySpin.h"

namespace {

Json::Value GetDailySpinInfo(Call& call) {
  return DailySpin::Info(call.content, call.player, call.now);
}

Json::Value SpinRewards(Call& call) {
  call.Pay(DailySpin::Price(call.content, call.player, call.now));
  call.player.Did({"WheelSpun", Json::Value::Object()});
  return DailySpin::Spin(call.content, call.player, call.now);
}

const Controller controller("DailySpinController", {{"GetDailySpinInfo", GetDailySpinInfo, Reply::Plain},
                                                    {"SpinRewards", SpinRewards}});

}  // namespace
