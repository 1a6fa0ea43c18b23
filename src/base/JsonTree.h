#pragma once
// Builds a Json value piece by piece, with the operations of JsonWriter: so the same code can make a text or a value.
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
  std::vector<Json*> open;  // the arrays and objects around the next value
  Json* member = nullptr;   // of the innermost object
};
