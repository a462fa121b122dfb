#pragma once
#include <cstring>
#include <functional>
#include <memory>
#include <type_traits>

#include "stage/base/Name.h"
#include "stage/base/Object.h"

namespace stage {

template <class Signature>
class Delegate;

// What makes two callbacks the same one: the object's serial number with the method or the key. Lists
// of callbacks are asked by it, in the words in which the callback was made: {this, &Panel::onPress}.
struct DelegateId {
    uint64_t object = 0;
    uint64_t method[2] = {0, 0};

    DelegateId() = default;
    template <class R, class C, class... B>
    DelegateId(const Object* owner, R (C::*called)(B...)) : object(owner->serial()) {
        static_assert(sizeof called <= sizeof method);
        std::memcpy(method, &called, sizeof called);
    }
    DelegateId(const Object* owner, Name key)
        : object(owner->serial()), method{reinterpret_cast<uintptr_t>(key.address()), ~0ull} {}
    template <class R, class... A>
    DelegateId(R (*function)(A...)) : method{reinterpret_cast<uintptr_t>(function), 0} {}
    template <class Signature>
    DelegateId(const Delegate<Signature>& callback) : DelegateId(callback.id()) {}

    friend bool operator==(const DelegateId& a, const DelegateId& b) {
        return a.object == b.object && a.method[0] == b.method[0] && a.method[1] == b.method[1];
    }
};

// A callback with an identity. Made of an object and a method, an object, a key and a lambda, or a
// static function; lists of callbacks find it again by that. It does not keep its object alive:
// who holds something pending also holds keeper().
//
// A method may take fewer arguments than the callback gives (none), and may name the event class it
// expects: {this, &Panel::onPress} serves for void onPress() and for void onPress(PointerEvent&).
template <class R, class... A>
class Delegate<R(A...)> {
public:
    Delegate() = default;
    Delegate(std::nullptr_t) {}

    template <class T, class C, class... B>
    Delegate(T* object, R (C::*method)(B...)) : target_(object), id_(object, method) {
        static_assert(std::is_base_of_v<Object, T>, "callbacks belong to shared objects");
        call_ = [](const Delegate& self, A... arguments) -> R {
            R (C::*stored)(B...);
            std::memcpy(&stored, self.id_.method, sizeof stored);
            C* target = static_cast<C*>(static_cast<T*>(self.target_.get()));
            return invoke(
                [&](auto&&... given) -> R { return (target->*stored)(std::forward<decltype(given)>(given)...); },
                static_cast<Taken<B...>*>(nullptr), arguments...);
        };
    }

    template <class F>
    Delegate(Object* object, Name key, F function)
        : target_(object), id_(object, key), function_(std::make_shared<std::function<R(A...)>>(std::move(function))) {
        call_ = [](const Delegate& self, A... arguments) -> R {
            auto held = self.function_;
            return (*held)(std::forward<A>(arguments)...);
        };
    }

    Delegate(R (*function)(A...)) : id_(function) {
        call_ = [](const Delegate& self, A... arguments) -> R {
            return reinterpret_cast<R (*)(A...)>(self.id_.method[0])(std::forward<A>(arguments)...);
        };
    }

    const DelegateId& id() const { return id_; }
    Object* object() const { return target_.get(); }
    // Holds the object alive while the callback is pending.
    Ref<Object> keeper() const { return Ref<Object>(target_.get()); }
    // False when empty or when its object is gone; calling it then does nothing.
    explicit operator bool() const { return call_ && !target_.expired(); }
    friend bool operator==(const Delegate& a, const Delegate& b) { return a.id_ == b.id_; }

    R operator()(A... arguments) const {
        if (!*this) return R();
        Ref<Object> alive = keeper();
        return call_(*this, std::forward<A>(arguments)...);
    }

private:
    template <class...>
    struct Taken {};

    template <class F, class... G>
    static R invoke(F&& function, Taken<>*, G&&...) {
        return function();
    }
    template <class F, class B, class... Rest, class G, class... More>
    static R invoke(F&& function, Taken<B, Rest...>*, G&& given, More&&... more) {
        if constexpr (std::is_convertible_v<G, B>) {
            return function(std::forward<G>(given), std::forward<More>(more)...);
        } else {
            auto* expected = dynamic_cast<std::remove_reference_t<B>*>(&given);
            if (!expected) throw Error("a callback was given an event of another kind");
            return function(*expected, std::forward<More>(more)...);
        }
    }

    Weak<Object> target_;
    DelegateId id_;
    std::shared_ptr<std::function<R(A...)>> function_;
    R (*call_)(const Delegate&, A...) = nullptr;
};

}  // namespace stage

template <>
struct std::hash<stage::DelegateId> {
    size_t operator()(const stage::DelegateId& id) const {
        return (id.object * 0x9e3779b97f4a7c15ull) ^ id.method[0] ^ (id.method[1] << 7);
    }
};
