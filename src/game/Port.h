#pragma once

namespace game {

// How a lower room calls one above it. The port is a small class of virtual operations that do nothing
// and answer nothing:
//     struct SnsPort : game::Port<SnsPort> { virtual void openTeam() {} };
// Who serves it derives a struct that forwards, and registers that at start (see app/Ports.cpp):
//     struct SnsAnswers : SnsPort { void openTeam() override { SnsUI::inst().openTeam(); } };
// so a window that is made on first use is made by the call. Until then, and in tests that do not care,
// calls have no effect.
template <class T>
class Port {
public:
    static T& inst() {
        static T none;
        return registered_ ? *registered_ : none;
    }
    // Null takes the registered one away again.
    static void set(T* port) { registered_ = port; }
    static bool served() { return registered_ != nullptr; }

protected:
    ~Port() = default;

private:
    static inline T* registered_ = nullptr;
};

}  // namespace game
