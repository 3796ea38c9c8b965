#pragma once

#include "json/Standard.h"

// A ring of nodes, which can be followed in both directions.
template <class T, class Equal = std::equal_to<T>>
class CircularList {
 public:
  struct Node {
    T Value;
    Node* Previous;
    Node* Next;
  };

  explicit CircularList(Equal equal = {}) : _equal(std::move(equal)) {}

  int32_t Count() const { return static_cast<int32_t>(_nodes.size()); }
  void Clear() { _nodes.clear(); }

  void Add(T item) {
    _nodes.push_back(std::make_unique<Node>(Node{std::move(item), nullptr, nullptr}));
    Node* node = _nodes.back().get();
    Join(_nodes[_nodes.size() > 1 ? _nodes.size() - 2 : 0].get(), node);
    Join(node, _nodes.front().get());
  }

  Node* Find(const T& item) const {
    const auto found = Place(item);
    return found == _nodes.end() ? nullptr : found->get();
  }
  bool Contains(const T& item) const { return Find(item); }

  // Throws std::out_of_range if it is not there.
  void Remove(const T& item) {
    const auto found = Place(item);
    if (found == _nodes.end()) throw std::out_of_range("The list does not hold the item");
    Join((*found)->Previous, (*found)->Next);
    _nodes.erase(found);
  }

  Node& operator[](int32_t index) const { return *_nodes.at(index); }

 private:
  static void Join(Node* first, Node* second) {
    first->Next = second;
    second->Previous = first;
  }
  auto Place(const T& item) const {
    return std::ranges::find_if(_nodes, [&](const auto& node) { return _equal(node->Value, item); });
  }

  std::vector<std::unique_ptr<Node>> _nodes;  // from the head to the tail
  Equal _equal;
};
