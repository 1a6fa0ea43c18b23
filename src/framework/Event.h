#pragma once
// What happened in the game, told to whoever listens: subsystems that know nothing of each other meet here. An event is
// one global channel with a payload that the compiler checks; an event with two forms of payload is two channels. A
// request ("go to battle") is the same thing with one listener, the procedure that can answer.
//
//   extern Event<Tire> OnUITireChange;                          // in a header of the sender's layer
//   Event<Tire> OnUITireChange{"OnUITireChange"};               // in its .cpp file
//   OnUITireChange.Add<&EquipPanel::ShowTire>(this);            // until the panel dies
//   OnUITireChange.Send(Tire::Rare);
//
// A send returns after all listeners have run, in the order in which they joined; they may send in turn. The sender may
// be hidden or destroyed by then.
#include "base/CallbackList.h"

// All channels of the program, so that a new game starts with none listening.
class AnyEvent {
 public:
  static void ClearAll();

 protected:
  AnyEvent();
  ~AnyEvent();
  virtual void Clear() = 0;
};

template <class... A>
class Event : public CallbackList<A...>, private AnyEvent {
 public:
  explicit Event(const char* name) : CallbackList<A...>(name) {}
  void Send(const A&... a) { this->Call(a...); }

  using CallbackList<A...>::Add;
  // A method listens once for each object.
  template <auto Method, class T>
  void Add(T* owner) {
    if (this->template Has<Method>(owner)) return Log::Fatal("Repeated Add Handler");
    CallbackList<A...>::template Add<Method>(owner);
  }

 private:
  void Clear() override { CallbackList<A...>::Clear(); }
};
