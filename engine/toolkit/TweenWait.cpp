#include "engine/toolkit/TweenWait.h"

static const Json::Registered<TweenWait> registered;
