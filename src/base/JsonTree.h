#pragma once
// Puts a Json value together piece by piece, with the operations of JsonWriter: so that what can be written as text can
// also become a value.
#include "base/Json.h"

class JsonTree {
 public:
  Json root;

  void Open(char bracket) {
    Json* place = Place();
    *place = bracket == '{' ? Json(Json::Object{}) : Json(Json::Array{});
    open.push_back(place);
  }
  void Close(char) { open.pop_back(); }
  void Key(std::string_view name) { member = &(*open.back())[name]; }
  void Value(Json v) { *Place() = std::move(v); }
  size_t Depth() const { return open.size(); }

 private:
  Json* Place() {
    if (open.empty()) return &root;
    Json::Array* items = open.back()->As<Json::Array>();
    return items ? &items->emplace_back() : member;
  }
  std::vector<Json*> open;  // arrays and objects around the place that comes next
  Json* member = nullptr;   // of the innermost object
};
