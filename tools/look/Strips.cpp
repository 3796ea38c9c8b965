#include "tools/look/Strips.h"

#include <filesystem>

#include "engine/drawing/Camera.h"
#include "engine/drawing/Graphics.h"
#include "engine/drawing/Image.h"
#include "engine/objects/Layers.h"
#include "engine/objects/World.h"
#include "game/combat/rules/MoveModel.h"
#include "game/combat/sim/BattleModel.h"
#include "game/combat/view/BattleManager.h"
#include "game/combat/view/choreography/IChoreographySequencer.h"
#include "game/common/OstrelApp.h"
#include "tools/look/PrivateGame.h"
#include "tools/look/Rehearsal.h"

namespace {

class Photographer {
 public:
  explicit Photographer(const Strips& wishes) : _wishes(wishes), _rehearsal(&PrivateGame::Step) {}

  void Shoot(const std::string& wish) {
    Rehearsal::Cast cast = Rehearsal::CastFor(wish);
    cast.battle = _wishes.battle;
    _rehearsal.Begin(cast);
    const std::string person = wish.substr(0, wish.find('_'));
    for (const bool attackers : {true, false}) {
      const CombatantInstance& first = *Rehearsal::Team(attackers).front();
      if (first.ProtoId() == person) _owner = first.Id();
    }
    for (const std::string& move : wish == person ? MovesToChoose() : std::vector{wish}) ShootMove(move);
  }

 private:
  std::vector<std::string> MovesToChoose() const {
    std::vector<std::string> ids;
    for (const auto& move : Rehearsal::Model().GetCombatantInstance(_owner)->MoveList()) {
      if (move->MoveData()->ExecutionType == MoveExecutionType::Selected) ids.push_back(move->MoveData()->Id);
    }
    return ids;
  }

  void Cue(const std::string& move, bool deadly) {
    if (!move.ends_with("_entrance")) return _rehearsal.Cue(move, _wishes.place, deadly);
    auto& view = dynamic_cast<IChoreographySequencer&>(*OstrelApp::Instance()->GetBattleManager().View());
    view.BeginBulkExecuteChoreography();
    view.AddBulkExecuteChoreography(move, _owner, {}, true);
    view.EndBulkExecuteChoreography(true);
  }

  // Plays the move twice. The first time only shows how long it is.
  void ShootMove(const std::string& move) {
    constexpr int32_t columns = 4, pause = 90;
    Cue(move, false);
    const int32_t length = _rehearsal.AwaitRest();
    for (int32_t frame = 0; frame < pause; ++frame) PrivateGame::Step();

    Cue(move, _wishes.deadly);
    Image strip(std::min(_wishes.frames, columns) * _wishes.width,
                (_wishes.frames + columns - 1) / columns * _wishes.height, {0, 0, 0, 1});
    for (int32_t taken = 0, frame = 0; taken < _wishes.frames; ++taken) {
      for (; frame < length * (taken + 1) / (_wishes.frames + 1); ++frame) PrivateGame::Step();
      Paste(Picture(), strip, taken % columns * _wishes.width,
            strip.height - (taken / columns + 1) * _wishes.height);
    }
    _rehearsal.AwaitRest();
    const std::string file = _wishes.folder + "/" + move + ".png";
    if (!strip.SavePng(file, false)) throw std::runtime_error(file + " cannot be written");
  }

  Image Picture() const {
    for (Camera* camera : Camera::All()) {
      if (camera->Sees(Layers::UI) && !_wishes.screens) camera->cullingMask = LayerMask(0);
    }
    Graphics::Open({});
    World::Frame(0);
    Graphics::Rest();
    return Graphics::Read(0, 0, 0, _wishes.width, _wishes.height);
  }

  static void Paste(const Image& picture, Image& strip, int32_t left, int32_t bottom) {
    for (int32_t y = 1; y < picture.height; ++y) {
      for (int32_t x = 1; x < picture.width; ++x) strip.Set(left + x, bottom + y, picture.At(x, y));
    }
  }

  const Strips& _wishes;
  PrivateGame _game;
  Rehearsal _rehearsal;
  std::string _owner;  // the combatant
};

}  // namespace

Strips::Strips(const std::vector<std::string>& arguments) : folder(arguments.at(0)) {
  for (size_t i = 1; i < arguments.size(); ++i) {
    const std::string& word = arguments[i];
    if (word == "--deadly" || word == "--screens") {
      (word == "--deadly" ? deadly : screens) = true;
    } else if (word == "--frames" || word == "--at") {
      (word == "--frames" ? frames : place) = std::stoi(arguments.at(++i));
    } else if (word == "--battle") {
      battle = arguments.at(++i);
    } else if (word == "--size") {
      const std::string& size = arguments.at(++i);
      width = std::stoi(size);
      height = std::stoi(size.substr(size.find('x') + 1));
    } else {
      moves.push_back(word);
    }
  }
  if (moves.empty() || frames < 1 || width < 1 || height < 1)
    throw std::invalid_argument("there is nothing to take");
}

void Strips::Take() const {
  if (!Graphics::Open({.width = width, .height = height}))
    throw std::runtime_error("there is nothing to draw with");
  Graphics::Rest();
  std::filesystem::create_directories(folder);
  Photographer photographer(*this);
  for (const std::string& move : moves) photographer.Shoot(move);
}
