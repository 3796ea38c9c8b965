#pragma once

#include "engine/toolkit/TextInput.h"
#include "game/profile/Profile.h"
#include "tests/game/hub/Fixtures.h"
#include "tests/server/ServerTalk.h"

// A player who can afford to found an alliance, and other players on the same server.
class AlliancesTest : public HubTest, protected ServerTalk {
 protected:
  explicit AlliancesTest(const std::string& changes = R"({"Name": "Ada"})") : HubTest("rich", changes) {}
  std::string ServerUrl() const override { return "http://127.0.0.1:" + std::to_string(server.Port()); }

  // Another player, who only sends requests.
  Session Other(const std::string& name) {
    const Session other = LogIn("device of " + name);
    Do(other, "UserController/RenameUser", R"("name": ")" + name + "\"");
    return other;
  }
  static std::string Me() { return App().GetProfile().GetID(); }

  static void Type(const std::string& input, const std::string& text) {
    Screen::Named(input).at(0)->Get<TextInput>()->SetValue(text);
  }
  void Found(const std::string& name) {
    Tap("Alliance");
    Tap("Tabs/Create");
    Type("Form/Name", name);
    Tap("Form/Create");
    Tap("Ok");
    Tap("Ok");
  }
};
