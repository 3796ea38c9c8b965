#pragma once

#include "json/Enum.h"

// What a figure can do. Each action except None is a state of "Figures/Hero.animator.json".
JSON_ENUM(AnimationAction, None, Idle, IdleHeroic, Move1, Move2, Move3, Move4, Move5, Move6, Move7, Move8,
          Move9, Move10, HitReact1, HitReact2, HitReact3, HitReactHeal, HitReactTwitch, HitReactBuff,
          HitReactDebuff, KnockbackEnd, GetUpB, Death, LeapStart, LeapMiddle, LeapEnd, DashStart, DashMiddle,
          DashEnd, Recall, BeamIn, BeamOut, Fly, Victory, MapIdleRight, MapIdleMiddle, MapIdleLeft,
          BruteConversationLoop01, BruteConversationLoop02, BruteConversationLoopCrossedArms,
          BruteConversationLoopChinRub, BaseMaleConversationLoop01, NoOp, SpawnerBeamIn, HitReact4, RankUp,
          EmoteCocky, EmoteDazed, EmoteDefiant, EmoteExcited, EmoteHandsOnHips, EmoteNegative, EmotePositive,
          EmoteShrug, EmoteThinking, EmoteVillainMonologue, EmoteWounded, CardCastStart, CardCastLoop,
          CardCastEnd, LevelUp, AscensionStart, AscensionEnd, EmoteIdle, DailySpin, HitReact5,
          HitReactVessaKorrinMV, HitFall, HitStand);
