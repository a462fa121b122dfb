#pragma once
#include <cstddef>
#include <cstdint>
#include <functional>
#include <type_traits>
#include <utility>

#include "stage/base/Error.h"

namespace stage {

class Object;
template <class T>
class Ref;
template <class T, class... A>
Ref<T> make(A&&... arguments);

namespace detail {
// Outlives its object for as long as a Weak looks at it; the object itself counts as one watcher.
struct Life {
    Object* object;
    uint32_t watchers;
};
}  // namespace detail

// Base of all shared objects. Made with make<T>(), held by Ref<T>, watched by Weak<T>.
// The count belongs to the loop's thread: worker jobs carry bytes, never a Ref.
class Object {
public:
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;

    // Never reused, so it identifies the object even after its death.
    uint64_t serial() const;

    // How many shared objects exist, for tests of leaks.
    static size_t living();

protected:
    Object();
    virtual ~Object();

    // Runs once after construction, with a Ref held: the place to build, register and call
    // overridable hooks. The constructor itself only stores arguments.
    virtual void onMade() {}

private:
    template <class T>
    friend class Ref;
    template <class T>
    friend class Weak;
    template <class T>
    friend class Single;
    template <class T, class... A>
    friend Ref<T> make(A&&... arguments);

    friend class SystemTimer;
    void retain() const { ++count_; }
    void release() const {
        if (--count_ == 0) destroy();
    }
    void destroy() const;
    detail::Life* life() const;

    mutable uint64_t serial_ = 0;
    mutable detail::Life* life_ = nullptr;
    mutable uint32_t count_ = 0;
};

[[noreturn]] void throwEmptyRef();

// An owning reference. "->" on an empty one raises the common error.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* object) : object_(object) { hold(); }
    Ref(const Ref& other) : object_(other.object_) { hold(); }
    Ref(Ref&& other) noexcept : object_(std::exchange(other.object_, nullptr)) {}
    template <class U, class = std::enable_if_t<std::is_convertible_v<U*, T*>>>
    Ref(const Ref<U>& other) : object_(other.get()) {
        hold();
    }
    ~Ref() { drop(); }

    Ref& operator=(Ref other) noexcept {
        std::swap(object_, other.object_);
        return *this;
    }

    T* get() const { return object_; }
    T* operator->() const {
        if (!object_) throwEmptyRef();
        return object_;
    }
    T& operator*() const {
        if (!object_) throwEmptyRef();
        return *object_;
    }
    explicit operator bool() const { return object_ != nullptr; }

    template <class U>
    friend bool operator==(const Ref& a, const Ref<U>& b) {
        return a.get() == b.get();
    }
    friend bool operator==(const Ref& a, const T* b) { return a.object_ == b; }
    friend bool operator==(const Ref& a, std::nullptr_t) { return !a.object_; }

private:
    friend class Value;
    static void hold(const Object* object) { object->retain(); }
    static void drop(const Object* object) { object->release(); }
    void hold() const {
        if (object_) hold(object_);
    }
    void drop() const {
        if (object_) drop(object_);
    }
    T* object_ = nullptr;
};

// Looks at an object without keeping it alive; reads as null once the object is gone.
template <class T>
class Weak {
public:
    Weak() = default;
    Weak(std::nullptr_t) {}
    Weak(T* object) : life_(object ? static_cast<const Object*>(object)->life() : nullptr) { hold(); }
    Weak(const Ref<T>& object) : Weak(object.get()) {}
    Weak(const Weak& other) : life_(other.life_) { hold(); }
    Weak(Weak&& other) noexcept : life_(std::exchange(other.life_, nullptr)) {}
    ~Weak() { drop(); }
    Weak& operator=(Weak other) noexcept {
        std::swap(life_, other.life_);
        return *this;
    }

    T* get() const { return life_ && life_->object ? static_cast<T*>(life_->object) : nullptr; }
    T* operator->() const {
        T* object = get();
        if (!object) throwEmptyRef();
        return object;
    }
    explicit operator bool() const { return get() != nullptr; }
    // True when something was watched and has died since.
    bool expired() const { return life_ && !life_->object; }

private:
    void hold() {
        if (life_) ++life_->watchers;
    }
    void drop() {
        if (life_ && --life_->watchers == 0) delete life_;
    }
    detail::Life* life_ = nullptr;
};

template <class T, class... A>
Ref<T> make(A&&... arguments) {
    Ref<T> made(new T(std::forward<A>(arguments)...));
    static_cast<Object*>(made.get())->onMade();
    return made;
}

}  // namespace stage
