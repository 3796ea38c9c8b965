#pragma once

#include "json/Standard.h"

// Reads what a screen, a state, a room or a listener is given. Nothing, or the empty object of a "ui://"
// address without data, reads as null; so does another type than the reader's, with an error in the log that
// names both and the reader's file.
//
//   if (const std::shared_ptr<ShopParams> shop = Parameter::Record<ShopParams>(param)) ...
//   if (const Json::Value* query = Parameter::If<Json::Value>(param)) ...  // one of several shapes; Read the
//   last
class Parameter {
 public:
  template <class T>
  static const T* Read(const std::any& param, const char* reader = __builtin_FILE()) {
    const T* value = If<T>(param);
    if (!value && !IsNothing(param)) Report(param, typeid(T), reader);
    return value;
  }

  // Records travel as a std::shared_ptr of exactly their class.
  template <class T>
  static std::shared_ptr<T> Record(const std::any& param, const char* reader = __builtin_FILE()) {
    const auto* record = Read<std::shared_ptr<T>>(param, reader);
    return record ? *record : nullptr;
  }

  // For who cannot do without: throws. A screen that throws on its way in is taken away again.
  template <class T>
  static const T& Require(const std::any& param, const char* reader = __builtin_FILE()) {
    if (const T* value = If<T>(param)) return *value;
    throw std::invalid_argument(Complaint(param, typeid(T), reader));
  }

  // Only asks, and says nothing.
  template <class T>
  static const T* If(const std::any& param) {
    return std::any_cast<T>(&param);
  }

 private:
  static bool IsNothing(const std::any& param);
  static std::string Complaint(const std::any& param, const std::type_info& wanted, const char* reader);
  static void Report(const std::any& param, const std::type_info& wanted, const char* reader);
};
