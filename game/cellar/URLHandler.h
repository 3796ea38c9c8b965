#pragma once

#include "engine/base/Action.h"

// Sends every URL to its handlers: "ui://show?...", deep links, web links. It has no protocols of its own;
// other classes register theirs.
class URLHandler : public Tracked {
 public:
  static constexpr std::string_view ALL_RESOURCES = "ALL";

  // The pairs of the query exactly as in the URL, not decoded. A key without "=" has no value.
  using Arguments = std::vector<std::pair<std::string, std::optional<std::string>>>;
  // If the callback sets the flag, no other callback gets the URL.
  using URLHandlerCallback = Action<const std::string&, const Arguments&, bool&>;

  struct URLConfigHandle {
    std::string protocol;
    int32_t value = 0;  // 0: nothing is registered
  };

  static std::string FirstValue(const Arguments& query, std::string_view key);  // "" if there is none

  void Setup() { _routes.clear(); }
  void Teardown() { _routes.clear(); }

  URLConfigHandle AddURLConfig(const std::string& protocol, std::string_view resource,
                               URLHandlerCallback callback);
  void RemoveURLConfig(URLConfigHandle& handle);

  // True if any callback was called.
  bool HandleURL(const std::string& url);

 private:
  struct ResourceMapping {
    int32_t hash;
    std::string resourceName;
    URLHandlerCallback callback;
  };

  std::map<std::string, std::vector<ResourceMapping>> _routes;  // by protocol, in lower case
  int32_t _lastHash = 0;
};
