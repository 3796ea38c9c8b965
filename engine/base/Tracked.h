#pragma once

#include "json/Standard.h"

// Whether an object still exists. Shared by the object and all references to it.
class Life {
 public:
  bool Gone() const { return _gone; }

 private:
  friend class Tracked;
  friend class LifeLink;
  // Not inline, because g++ 12 would wrongly warn that it is used after being freed.
  static void Free(Life* life);
  uint32_t _links = 1;
  bool _gone = false;
};

// A counted link to a Life. The object itself may be gone.
class LifeLink {
 public:
  LifeLink() = default;
  explicit LifeLink(Life* life) : _life(life) {
    if (_life) ++_life->_links;
  }
  LifeLink(const LifeLink& other) : LifeLink(other._life) {}
  LifeLink(LifeLink&& other) noexcept : _life(std::exchange(other._life, nullptr)) {}
  LifeLink& operator=(LifeLink other) noexcept {
    std::swap(_life, other._life);
    return *this;
  }
  ~LifeLink() {
    if (_life && --_life->_links == 0) Life::Free(_life);
  }

  bool Alive() const { return _life && !_life->_gone; }
  bool operator==(const LifeLink&) const = default;
  const void* Id() const { return _life; }

 private:
  Life* _life = nullptr;
};

// An object that others may refer to or call back. Once it is gone, references to it are null, and its
// callbacks do nothing. A copy is a new object with its own Life.
class Tracked {
 public:
  Tracked() = default;
  Tracked(const Tracked&) {}
  Tracked& operator=(const Tracked&) { return *this; }
  virtual ~Tracked() {
    MarkGone();
    if (_life && --_life->_links == 0) Life::Free(_life);
  }

  LifeLink Link() const {
    if (!_life) {
      _life = new Life;
      _life->_gone = _gone;
    }
    return LifeLink(_life);
  }
  bool Gone() const { return _gone; }

 protected:
  void MarkGone() {
    _gone = true;
    if (_life) _life->_gone = true;
  }

 private:
  mutable Life* _life = nullptr;  // made with the first link
  bool _gone = false;
};

// Thrown when an empty reference is used, or the empty result of a getter.
class EmptyReference : public std::runtime_error {
 public:
  explicit EmptyReference(const std::type_info& type);
};

// Refers to an object that somebody else owns, and is null once that object is gone.
template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  template <class U>
  requires std::is_convertible_v<U*, T*> Ref(U* object) : _object(object) {
    if (!object) return;
    if constexpr (std::is_base_of_v<Tracked, U>) {
      _life = object->Link();
    } else {
      _life = dynamic_cast<const Tracked&>(*object).Link();
    }
  }
  template <class U>
  requires(std::is_convertible_v<U*, T*> && !std::is_same_v<U, T>) Ref(const Ref<U>& other)
      : _life(other.LifeOf()), _object(other.Get()) {}

  T* Get() const { return _life.Alive() ? _object : nullptr; }
  explicit operator bool() const { return _life.Alive(); }
  T& operator*() const { return *operator->(); }
  T* operator->() const {
    if (!_life.Alive()) throw EmptyReference(typeid(T));
    return _object;
  }

  // References to different objects differ, even if both objects are gone.
  template <class U>
  bool operator==(const Ref<U>& other) const {
    return _life == other.LifeOf();
  }
  bool operator==(std::nullptr_t) const { return !_life.Alive(); }
  bool operator==(const T* object) const { return Get() == object; }

  const LifeLink& LifeOf() const { return _life; }

 private:
  LifeLink _life;
  T* _object = nullptr;
};

template <class T>
struct std::hash<Ref<T>> {
  size_t operator()(const Ref<T>& ref) const { return std::hash<const void*>()(ref.LifeOf().Id()); }
};

// Casts a reference to another class. Null if the object is not of that class.
template <class T, class U>
Ref<T> As(const Ref<U>& ref) {
  return Ref<T>(dynamic_cast<T*>(ref.Get()));
}

template <class T, class U>
bool IsExactly(const U& object) {
  return typeid(object) == typeid(T);
}
