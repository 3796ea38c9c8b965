#include "game/render/vfx/SFXBase.h"

#include "engine/objects/References.h"
#include "game/assets/audio/SoundManager.h"
#include "game/common/OstrelApp.h"

static const Json::Registered<SFXBase> registered;

void SFXBase::Describe(Type<SFXBase>& type) {
  type.Base<Component>();
  JSON_FIELDS(SFXBase, type, clip, clipAssetName, looping, playOnStart, stopOnEnd, is3DSound, playOnSelf,
              useVFXTargetType, delay, volume);
  type.Operation("OnEffectStarted", &SFXBase::OnEffectStarted);
  type.Operation("OnEffectDestroyed", &SFXBase::OnEffectDestroyed);
  type.Operation("Stop", &SFXBase::Stop);
}

void SFXBase::OnFirstFrame() {
  if (playOnStart) is3DSound ? PlayOn(&Owner()) : Play();
}

void SFXBase::OnEffectStarted(Ref<VFXBase> effect) {
  if (playOnStart) return;
  if (!is3DSound) return Play();
  if (playOnSelf) return PlayOn(&Owner());
  switch (useVFXTargetType ? effect->type : type) {
    case VFXType::TargetedStart:
    case VFXType::ConnectedStartToEnd:
      return PlayOn(effect->StartAttachment());
    case VFXType::TargetedEnd:
    case VFXType::ConnectedEndToStart:
      return PlayOn(effect->EndAttachment());
    case VFXType::WorldStart:
    case VFXType::GroundStart:
      return PlayAt(effect->StartPosition());
    case VFXType::WorldEnd:
    case VFXType::GroundEnd:
      return PlayAt(effect->EndPosition());
    case VFXType::None:
      return Play();
  }
}

void SFXBase::OnEffectDestroyed() {
  if (stopOnEnd) Stop();
}

// --- playing

// `play` gets the sound manager and the clip, or else the clip's name and a callback for its channel.
template <class F>
void SFXBase::PlayBy(F play) {
  const Ref<OstrelApp> app = OstrelApp::Instance();
  if (!app || (!clip && clipAssetName.empty())) return;
  _playing =
      std::make_shared<Playing>(clip ? clip->Name() : clipAssetName, SoundManager::InvalidSoundChannel);
  if (clip) {
    _playing->channel = play(app->GetSoundManager(), clip);
    return;
  }
  const Action<int32_t> onSoundLoaded = [playing = _playing](int32_t channel) {
    playing->channel = channel;
    if (playing->stopped) playing->StopChannel();
  };
  play(app->GetSoundManager(), clipAssetName, onSoundLoaded);
}

void SFXBase::Play() {
  PlayBy([&](SoundManager& sounds, const auto& sound, const auto&... loaded) {
    return sounds.PlaySound(sound, loaded..., looping, volume, delay);
  });
}

void SFXBase::PlayOn(const Ref<Object>& target) {
  PlayBy([&](SoundManager& sounds, const auto& sound, const auto&... loaded) {
    return sounds.PlaySoundOn(sound, target, loaded..., looping, volume, delay);
  });
}

void SFXBase::PlayAt(Vec3 point) {
  PlayBy([&](SoundManager& sounds, const auto& sound, const auto&... loaded) {
    return sounds.PlaySoundAt(sound, point, loaded..., looping, volume, delay);
  });
}

void SFXBase::Stop() {
  if (!_playing) return;
  _playing->stopped = true;
  std::exchange(_playing, nullptr)->StopChannel();
}

// By now, the channel may be playing another sound.
void SFXBase::Playing::StopChannel() const {
  const Ref<OstrelApp> app = OstrelApp::Instance();
  if (!app || channel == SoundManager::InvalidSoundChannel) return;
  SoundManager& sounds = app->GetSoundManager();
  if (sounds.IsChannelPlayingSound(channel, name)) sounds.StopChannel(channel);
}
