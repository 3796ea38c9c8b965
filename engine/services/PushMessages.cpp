#include "engine/services/PushMessages.h"

#include "engine/base/Crypto.h"
#include "engine/device/Device.h"
#include "engine/services/Outside.h"
#include "json/Value.h"
#include "json/Writer.h"

void PushMessages::Register(Action<const std::string&> answer) {
  Outside::Note("PushMessages.Register");
  Outside::Answer([answer = std::move(answer)] {
    const std::string token = Crypto::Sha1Text("push-" + Device::Identifier());
    answer(Json::Writer::Write(Json::Value::Object({{"success", "true"}, {"token", token}}), false));
  });
}

void PushMessages::ClearAll() {
  Outside::Note("PushMessages.ClearAll");
}
