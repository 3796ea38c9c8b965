#include "game/ui/kit/tweens/TweenWait.h"

static const Json::Registered<TweenWait> registered;
