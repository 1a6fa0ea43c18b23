#pragma once
// Game events connect subsystems that do not know each other. An event is one global channel with a typed payload; an
// event with two kinds of payload needs two channels. A request ("go to battle") is an event with one listener, the
// procedure that handles it.
//
//   extern Event<Tire> OnUITireChange;                          // in a header of the sender's layer
//   Event<Tire> OnUITireChange{"OnUITireChange"};               // in its .cpp file
//   OnUITireChange.Add<&EquipPanel::ShowTire>(this);            // until the panel dies
//   OnUITireChange.Send(Tire::Rare);
//
// Send returns after all listeners have run, in the order in which they were added; they may send too. The sender may
// be hidden or destroyed by then.
#include "base/CallbackList.h"

// Registry of all events, so that a new game starts without listeners.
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
  // A method can be added once per owner.
  template <auto Method, class T>
  void Add(T* owner) {
    if (this->template Has<Method>(owner)) return Log::Fatal("Repeated Add Handler");
    CallbackList<A...>::template Add<Method>(owner);
  }

 private:
  void Clear() override { CallbackList<A...>::Clear(); }
};
