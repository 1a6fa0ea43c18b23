#pragma once
// A list whose objects keep their addresses while others are added and erased, so that a Ref or a pointer to one is
// valid until that one is erased. For objects with an identity, such as owned items; plain values fit a vector.
#include <algorithm>
#include <memory>
#include <vector>

template <class T>
class OwnedList {
  template <class U, class Place>
  struct Iterator {
    Place place;
    U& operator*() const { return **place; }
    U* operator->() const { return place->get(); }
    Iterator& operator++() {
      ++place;
      return *this;
    }
    bool operator==(const Iterator&) const = default;
  };

 public:
  using value_type = T;
  OwnedList() = default;
  OwnedList(OwnedList&&) noexcept = default;
  OwnedList(const OwnedList& o) {
    for (const T& object : o) Add(object);
  }
  OwnedList& operator=(OwnedList o) noexcept {
    objects.swap(o.objects);
    return *this;
  }

  auto begin() { return Iterator<T, decltype(objects.begin())>{objects.begin()}; }
  auto end() { return Iterator<T, decltype(objects.begin())>{objects.end()}; }
  auto begin() const { return Iterator<const T, decltype(objects.begin())>{objects.begin()}; }
  auto end() const { return Iterator<const T, decltype(objects.begin())>{objects.end()}; }
  size_t size() const { return objects.size(); }
  bool empty() const { return objects.empty(); }
  T& operator[](size_t i) { return *objects[i]; }
  const T& operator[](size_t i) const { return *objects[i]; }
  T& back() { return *objects.back(); }
  void clear() { objects.clear(); }

  T& Add(T object) { return *objects.emplace_back(std::make_unique<T>(std::move(object))); }
  T& Add(std::unique_ptr<T> object) { return *objects.emplace_back(std::move(object)); }  // references stay valid
  T& emplace_back() { return *objects.emplace_back(std::make_unique<T>()); }
  bool Erase(const T* object) {
    return std::erase_if(objects, [&](const auto& o) { return o.get() == object; }) > 0;
  }
  template <class F>
  size_t EraseIf(F&& f) {
    return std::erase_if(objects, [&](const auto& o) { return f(*o); });
  }
  template <class F>
  T* FindIf(F&& f) {  // the first that fits, or null
    for (const auto& object : objects)
      if (f(*object)) return object.get();
    return nullptr;
  }

 private:
  std::vector<std::unique_ptr<T>> objects;
};
