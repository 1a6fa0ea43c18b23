#pragma once
// Services that the whole game shares, one object for each class. A plain one is a `Singleton`, one that needs the
// callbacks of a component is a `SingletonBehaviour`; both are created on first access and end with the game, so that
// the next game of the same process starts without them.
//
//   class AuthManager : public Singleton<AuthManager> { void Init() override; };
//   class GameData : public SingletonBehaviour<GameData> { void OnLoad() override; };
//   AuthManager::Instance().SignIn();
//   if (GameData::IsValid()) ...          // does not create one: use it while the game ends
#include <utility>

#include "base/ClassName.h"
#include "base/Log.h"
#include "engine/Node.h"

// The base of all objects that SingletonSystem owns.
class ISingleton : public Referable {
 public:
  // `X::Instance().Active()` only makes sure that the object exists.
  virtual void Active() {}
  virtual void Release() = 0;

 private:
  friend class SingletonSystem;
};

// Ends all shared services, the plain singletons in the reverse order of their making. Releasing one ends its
// references, tasks and listeners at once; its memory lives until the frame ends, since the call may come from one of
// its own methods.
class SingletonSystem {
 public:
  static void Retain(std::unique_ptr<ISingleton> singleton);
  static void Release(ISingleton& singleton);
  // Root nodes that survive changes of the scene, one for each name.
  static void Retain(Node& root);
  static void Release(Node& root);
  static Node* GetKeptObject(std::string_view name);  // null when there is none
  static bool ContainsKey(std::string_view name) { return GetKeptObject(name); }
  // The kept node of that name; else the root of that name in the scene, or a new one, which is kept from now on.
  static Node& GetOrKeep(const std::string& name);

  static ISingleton* GetSingleton(std::string_view name);  // the plain one of that class, or null

  static void Release();  // first the kept nodes, then the plain singletons
  static void Restart();  // ends the game after this frame, and starts it again
};

template <class T, class Base = ISingleton>
class Singleton : public Base {
 public:
  static T& Instance() {
    if (instance) return *instance;
    auto made = std::make_unique<T>();
    instance = made.get();
    Guarded(ClassName(typeid(T)), [&] { instance->Init(); });
    SingletonSystem::Retain(std::move(made));  // after what Init has asked for, which must outlive it
    return *instance;
  }
  static bool IsValid() { return instance; }

  virtual void Init() {}  // once, when `Instance` already finds the object
  // The next `Instance` makes a new object.
  void Release() override {
    if (instance) SingletonSystem::Release(*std::exchange(instance, nullptr));
  }

 private:
  static inline T* instance = nullptr;
};

// A component on a root node of its own, which bears the name of the class and survives changes of the scene. Content
// may bring that node; any second one destroys itself.
template <class T>
class SingletonBehaviour : public Component {
 public:
  static T& Instance() {
    if (T* live = instance.Get()) return *live;
    Node& node = SingletonSystem::GetOrKeep(ClassName(typeid(T)));
    T* component = node.GetOrAdd<T>();  // asks for `Instance` itself while it is created
    instance = component;
    return *component;
  }
  static bool IsValid() { return bool(instance); }
  static T& Active() { return Instance(); }
  static void Release() {
    if (instance) SingletonSystem::Release(instance->GetNode());
  }

  virtual void OnLoad() {}  // once, when the component is the instance
  void Created() final {
    if (&Instance() == this) return OnLoad();
    this->GetNode().Destroy();
  }

 private:
  static inline Ref<T> instance;
};
