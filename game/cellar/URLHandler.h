#pragma once

#include "engine/base/Action.h"

// Routes every URL: "ui://show?...", deep links, web links. It knows no protocol itself; owners register
// theirs.
class URLHandler : public Tracked {
 public:
  static constexpr std::string_view ALL_RESOURCES = "ALL";

  // The query's pairs as they stand in the URL, nothing decoded; a key without "=" has no value.
  using Arguments = std::vector<std::pair<std::string, std::optional<std::string>>>;
  // Setting the flag ends the dispatch.
  using URLHandlerCallback = Action<const std::string&, const Arguments&, bool&>;

  struct URLConfigHandle {
    std::string protocol;
    int32_t value = 0;  // 0: nothing is registered
  };

  static std::string FirstValue(const Arguments& query, std::string_view key);  // "" without one

  void Setup() { _routes.clear(); }
  void Teardown() { _routes.clear(); }

  URLConfigHandle AddURLConfig(const std::string& protocol, std::string_view resource,
                               URLHandlerCallback callback);
  void RemoveURLConfig(URLConfigHandle& handle);

  // True when some callback was called.
  bool HandleURL(const std::string& url);

 private:
  struct ResourceMapping {
    int32_t hash;
    std::string resourceName;
    URLHandlerCallback callback;
  };

  std::map<std::string, std::vector<ResourceMapping>> _routes;  // by protocol, in small letters
  int32_t _lastHash = 0;
};
