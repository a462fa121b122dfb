#pragma once

namespace game {

// How a lower room calls one above it. The port is a small class of virtual operations that do nothing
// and answer nothing; the class above derives from it and registers itself at start:
//     struct ChatPort : game::Port<ChatPort> { virtual void addChatMsg(const Value&) {} };
// Until then, and in tests that do not care, calls have no effect.
template <class T> class Port {
public:
    static T& inst() {
        static T none;
        return registered_ ? *registered_ : none;
    }
    // Null takes the registered one away again.
    static void set(T* port) { registered_ = port; }

protected:
    ~Port() = default;

private:
    static inline T* registered_ = nullptr;
};

}  // namespace game
