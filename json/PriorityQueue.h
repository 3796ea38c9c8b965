#pragma once

#include <sstream>

#include "json/Standard.h"

// A binary heap with the smallest item in front. Pointers are compared by a->CompareTo(*b), and records by
// a.CompareTo(b) if they have that, or else by a < b. Items of equal rank come out in no particular order.
template <class T>
class PriorityQueue {
 public:
  void Enqueue(T item) {
    _data.push_back(std::move(item));
    SiftUp(_data.size() - 1);
  }

  T Dequeue() {
    T front = std::move(_data.at(0));
    if (_data.size() > 1) _data.front() = std::move(_data.back());
    _data.pop_back();
    SiftDown(0);
    return front;
  }

  const T& Peek() const { return _data.at(0); }
  int32_t Count() const { return static_cast<int32_t>(_data.size()); }
  bool Empty() const { return _data.empty(); }
  void Clear() { _data.clear(); }

  // Puts the item in another's place and restores the order.
  void Replace(int32_t index, T item) {
    _data.at(index) = std::move(item);
    SiftDown(index);
    SiftUp(index);
  }

  // Call this after the rank of the front item has changed.
  void Sort() { SiftDown(0); }

  // The heap itself, for finding items and their index for Replace.
  const std::vector<T>& GetRawData() const { return _data; }

  // All items, front first; the queue stays as it is.
  std::vector<T> InOrder() const {
    PriorityQueue copy = *this;
    std::vector<T> items;
    while (!copy.Empty()) items.push_back(copy.Dequeue());
    return items;
  }

  // "4 7 5 count = 3", in the order of the heap; for items that can be written to a stream.
  std::string ToString() const {
    std::ostringstream text;
    for (const T& item : _data) text << item << ' ';
    text << "count = " << Count();
    return text.str();
  }

  bool IsConsistent() const {
    for (size_t i = 1; i < _data.size(); ++i) {
      if (Compare(_data[i], _data[(i - 1) / 2]) < 0) return false;
    }
    return true;
  }

 private:
  static int Compare(const T& a, const T& b) {
    if constexpr (requires { a->CompareTo(*b); }) {
      return a->CompareTo(*b);
    } else if constexpr (requires { a.CompareTo(b); }) {
      return a.CompareTo(b);
    } else {
      return a < b ? -1 : b < a ? 1 : 0;
    }
  }

  void SiftUp(size_t child) {
    while (child > 0) {
      const size_t parent = (child - 1) / 2;
      if (Compare(_data[child], _data[parent]) >= 0) return;
      std::swap(_data[child], _data[parent]);
      child = parent;
    }
  }

  void SiftDown(size_t parent) {
    for (size_t child; (child = 2 * parent + 1) < _data.size(); parent = child) {
      if (child + 1 < _data.size() && Compare(_data[child + 1], _data[child]) < 0) ++child;
      if (Compare(_data[parent], _data[child]) <= 0) return;
      std::swap(_data[parent], _data[child]);
    }
  }

  std::vector<T> _data;
};
