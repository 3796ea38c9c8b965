#include "engine/services/CrashReporter.h"

#include "engine/services/Outside.h"

void CrashReporter::SetUser(const std::string&) {
  Outside::Note("CrashReporter.SetUser");
}
