#pragma once
#include <functional>

namespace practice {

// Lives while a server works. The servers share the client's thread, so who measures the client listens here to leave
// them out.
class Serving {
public:
    static inline std::function<void(bool begins)> heard;

    Serving() { tell(true); }
    ~Serving() { tell(false); }
    Serving(const Serving&) = delete;

private:
    static void tell(bool begins) {
        if (heard) heard(begins);
    }
};

}  // namespace practice
