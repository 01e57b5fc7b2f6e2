#pragma once

#include <concepts>
#include <functional>
#include <memory>
#include <utility>

namespace engine {

/// Base of everything that gives out callbacks: nodes, managers, caches. A callback made from an
/// owner falls silent when the owner ends, so an answer, a timer or a touch that comes too late
/// reaches nobody instead of something that is gone.
class Owner {
public:
    Owner() : mLife(std::make_shared<char>()) {}
    Owner(const Owner&) : Owner() {}
    Owner& operator=(const Owner&) { return *this; }
    virtual ~Owner() = default;

    std::weak_ptr<void> life() const { return mLife; }

private:
    std::shared_ptr<void> mLife;
};

/// An object and one of its operations. Two callbacks are equal when both are the same; the request
/// registry and the event bus rely on that, which is why this is not a std::function.
template <class... Args>
class Callback {
public:
    using Call = void (*)(void*, Args...);

    Callback() = default;
    Callback(std::nullptr_t) {}
    Callback(const Owner* owner, void* object, Call call)
        : mOwner(owner), mObject(object), mCall(call) {
        if (owner != nullptr) mLife = owner->life();
    }
    /// An operation without parameters fits everywhere: it hears that something has happened, but
    /// not what.
    template <std::same_as<Callback<>> Plain>
    Callback(const Plain& plain)
        : mOwner(plain.mOwner),
          mObject(plain.mObject),
          mPlainCall(plain.mCall),
          mLife(plain.mLife) {}

    /// Calls the operation; does nothing when there is none or when its owner has ended.
    void operator()(Args... args) const {
        if (!*this) return;
        if (mPlainCall) return mPlainCall(mObject);
        mCall(mObject, std::forward<Args>(args)...);
    }

    explicit operator bool() const { return (mCall || mPlainCall) && !(mOwner && mLife.expired()); }
    bool operator==(const Callback& o) const {
        return mObject == o.mObject && mCall == o.mCall && mPlainCall == o.mPlainCall;
    }

    /// Whose operation it is; none for a free function.
    const Owner* owner() const { return mOwner; }

private:
    template <class...>
    friend class Callback;

    const Owner* mOwner = nullptr;
    void* mObject = nullptr;
    Call mCall = nullptr;
    void (*mPlainCall)(void*) = nullptr;
    std::weak_ptr<void> mLife;
};

namespace detail {

template <auto Operation>
struct Bound;

template <class T, class... Args, void (T::*Operation)(Args...)>
struct Bound<Operation> {
    static Callback<Args...> with(T* object) {
        return {object, object, [](void* self, Args... args) {
                    (static_cast<T*>(self)->*Operation)(std::forward<Args>(args)...);
                }};
    }
};

template <class... Args, void (*Function)(Args...)>
struct Bound<Function> {
    static Callback<Args...> with() {
        return {nullptr, nullptr,
                [](void*, Args... args) { Function(std::forward<Args>(args)...); }};
    }
};

}  // namespace detail

/// `callback<&UIBag::onWorn>(this)`: that operation of that object.
template <auto Operation, class... Object>
auto callback(Object*... object) {
    return detail::Bound<Operation>::with(object...);
}

/// A function that does nothing once `owner` has ended; for lambdas given to timers, answers and
/// background loads.
template <class F>
auto whileAlive(const Owner* owner, F function) {
    return [life = owner->life(), function = std::move(function)](auto&&... args) mutable {
        if (!life.expired()) function(std::forward<decltype(args)>(args)...);
    };
}

}  // namespace engine
