#pragma once

#include "engine/objects/Object.h"

// Stands beside a label whose layout gives it a text id, and puts the text itself there when the label first
// shows. A text that code has set by then stays.
class LocalizedText final : public Component {
 public:
  static void Describe(Type<LocalizedText>& type);

  bool colorText = false;  // the text names colors that stand for something in the game

  void OnCreated() override;
  void OnFirstFrame() override;

 private:
  std::string _key;
};
