#pragma once

#include "json/Standard.h"

// Reads the parameter of a screen, a state, a room or a listener. It is null if there is none, or only the
// empty object of a "ui://" address without data. It is also null if it has another type than expected; then
// this logs an error with both types and the caller's file.
//
//   if (const std::shared_ptr<ShopParams> shop = Parameter::Record<ShopParams>(param)) ...
// If it may have one of several types, use If for all but the last one:
//   if (const Json::Value* query = Parameter::If<Json::Value>(param)) ...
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

  // For code that needs the parameter: throws if it is missing. If a screen throws as it opens, it closes.
  template <class T>
  static const T& Require(const std::any& param, const char* reader = __builtin_FILE()) {
    if (const T* value = If<T>(param)) return *value;
    throw std::invalid_argument(Complaint(param, typeid(T), reader));
  }

  // Only tests the type, and logs nothing.
  template <class T>
  static const T* If(const std::any& param) {
    return std::any_cast<T>(&param);
  }

 private:
  static bool IsNothing(const std::any& param);
  static std::string Complaint(const std::any& param, const std::type_info& wanted, const char* reader);
  static void Report(const std::any& param, const std::type_info& wanted, const char* reader);
};
