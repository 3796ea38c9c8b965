#include "game/app/phases/PhaseAfterUserInit.h"

static const Json::Registered<PhaseAfterUserInit> registered;
