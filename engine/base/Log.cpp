#include "engine/base/Log.h"

#include <cstdio>

#include "json/Type.h"

namespace {

bool printing = true;

std::vector<Log::Listener>& Listeners() {
  static std::vector<Log::Listener> listeners;
  return listeners;
}

}  // namespace

void Log::Add(LogKind kind, const std::string& text, const std::string& stack) {
  if (printing) {
    constexpr const char* marks[] = {"", "warning: ", "error: ", "exception: "};
    std::fprintf(stderr, "%s%s\n", marks[static_cast<int>(kind)], text.c_str());
    if (!stack.empty()) std::fprintf(stderr, "  at %s\n", stack.c_str());
  }
  const std::vector<Listener> listeners = Listeners();
  for (const Listener& listener : listeners) listener(text, stack, kind);
}

void Log::CurrentException(const std::string& where) {
  try {
    throw;
  } catch (const std::exception& exception) {
    Add(LogKind::Exception, Json::ClassName(typeid(exception)) + ": " + exception.what(), where);
  } catch (...) {
    Add(LogKind::Exception, "Something that is no exception was thrown", where);
  }
}

void Log::Listen(Listener listener) {
  Listeners().push_back(std::move(listener));
}

void Log::Unlisten(const Listener& listener) {
  std::erase(Listeners(), listener);
}

void Log::SetPrinted(bool printed) {
  printing = printed;
}
