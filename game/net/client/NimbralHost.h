#pragma once

#include "json/Standard.h"

// The address of a service.
struct NimbralHost {
  std::string protocol;  // "https"; may be empty
  std::string url;       // the host's name
  int32_t port = 0;
  std::string path;  // without the leading "/"; may be empty

  std::string GetBaseURI() const { return protocol.empty() ? url : protocol + "://" + url; }
  std::string GetBaseURL() const { return GetBaseURI() + ":" + std::to_string(port); }
  std::string GetPath() const { return "/" + path; }
  std::string ToString() const { return path.empty() ? GetBaseURL() : GetBaseURL() + GetPath(); }
};

struct NimbralServices {
  static constexpr std::string_view Auth = "auth";
  static constexpr std::string_view Transaction = "transaction";
  static constexpr std::string_view TransactionPath = "transaction";
  static constexpr std::string_view Chat = "chat";
  static constexpr std::string_view ChatBroadcast = "chat_broadcast";
};
