#pragma once

#include <memory>
#include <type_traits>
#include <typeinfo>

namespace engine {

/// The one pattern for process-wide objects, engine modules and game managers alike:
///
///     the<UIMgr>().open(...)
///
/// The object is made at its first use and lives until `Services::clear`, which ends all of them,
/// the youngest first. Nothing is built before `main`, so there is no order of construction to get
/// wrong, and a test that clears leaves nothing to the next one. An interface has to be provided
/// before it is used; a test provides its own implementation in the same way.
class Services {
public:
    /// Puts `object` in the place of T, ending the one that stood there.
    template <class T>
    static T& provide(std::unique_ptr<T> object) {
        T* made = object.release();
        adopt(slot<T>, made, [](void* old) { delete static_cast<T*>(old); });
        return *made;
    }

    /// Lets an object that stands already serve as T too: how an upper floor implements an
    /// interface that a lower floor declares. Lend it after its owner was made, so that it ends
    /// first.
    template <class T>
    static void lend(T& object) {
        adopt(slot<T>, &object, [](void*) {});
    }

    /// Whether T stands already. Asking does not make it.
    template <class T>
    static bool has() {
        return slot<T> != nullptr;
    }

    /// Ends T alone, as `clear` would.
    template <class T>
    static void end() {
        drop(slot<T>);
    }

    /// Ends everything, the youngest first. What is asked for meanwhile is made anew and ended too.
    static void clear();

    template <class T>
    static T& get() {
        if (slot<T> == nullptr) {
            if constexpr (std::is_abstract_v<T> || !std::is_default_constructible_v<T>) {
                missing(typeid(T).name());
            } else {
                provide<T>(std::make_unique<T>());
            }
        }
        return *static_cast<T*>(slot<T>);
    }

private:
    template <class T>
    static inline void* slot = nullptr;

    static void adopt(void*& slot, void* object, void (*end)(void*));
    static void drop(void*& slot);
    [[noreturn]] static void missing(const char* type);
};

/// The process-wide object of type T.
template <class T>
T& the() {
    return Services::get<T>();
}

}  // namespace engine
