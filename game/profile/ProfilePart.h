#pragma once

#include "game/profile/Profile.h"

class Profile::Parts {
 public:
  struct Entry {
    std::string name;
    std::function<std::shared_ptr<void>(Profile&)> make;
    std::function<void(void* part, Profile&)> setUp;
    std::function<void(void* part, Profile&, const Json::Value& user)> load;
    std::function<void(void* part, const Json::Value& reply)> hear;
    std::function<void(void* part)> tearDown;
  };

  static size_t Enlist(Entry entry);  // returns its place

  explicit Parts(Profile& profile);
  void* At(size_t place);
  void Setup();
  void Load(const Json::Value& user);
  void Hear(const Json::Value& reply);
  void Teardown();

 private:
  Profile& _profile;
  std::vector<std::shared_ptr<void>> _parts;
};

// Keeps a feature's part of the player in the profile. It needs one static object in the feature's .cpp, with
// the getter beside it. If other parts have to load after it, add it to the order in ProfilePart.cpp.
//
//   static const ProfilePart<Garden> part({.make = ..., .load = ..., .tearDown = ...});
//   Garden& Garden::Current() { return part.Of(App().GetProfile()); }
//
// The getters of the older parts are in Profile.h, which a fifth of the sources includes.
template <class T>
class ProfilePart {
 public:
  struct Steps {
    std::unique_ptr<T> (*make)(Profile&);  // once, when it is first needed
    void (*setUp)(T&, Profile&) = nullptr;
    // Called with every reply that contains the player.
    void (*load)(T&, Profile&, const Json::Value& user) = nullptr;
    void (*hear)(T&, const Json::Value& reply) = nullptr;  // with every reply, for its other contents
    void (T::*tearDown)() = nullptr;
  };

  explicit ProfilePart(const Steps& steps) {
    Profile::Parts::Entry entry{.name = Json::ClassName(typeid(T)), .make = steps.make};
    entry.setUp = [steps](void* part, Profile& profile) {
      if (steps.setUp) steps.setUp(*static_cast<T*>(part), profile);
    };
    entry.load = [steps](void* part, Profile& profile, const Json::Value& user) {
      if (steps.load) steps.load(*static_cast<T*>(part), profile, user);
    };
    entry.hear = [steps](void* part, const Json::Value& reply) {
      if (steps.hear) steps.hear(*static_cast<T*>(part), reply);
    };
    entry.tearDown = [steps](void* part) {
      if (steps.tearDown) (static_cast<T*>(part)->*steps.tearDown)();
    };
    _place = Profile::Parts::Enlist(std::move(entry));
  }

  T& Of(const Profile& profile) const { return *static_cast<T*>(profile.GetParts().At(_place)); }

 private:
  size_t _place;
};
