#pragma once
#include <exception>

namespace stage {

// Tells many listeners of one change. All are told, then the first error goes through to who made
// the change.
class Telling {
public:
    template <class F>
    void operator()(F&& tell) {
        try {
            tell();
        } catch (...) {
            if (!error_) error_ = std::current_exception();
        }
    }
    void finish() {
        if (error_) std::rethrow_exception(error_);
    }

private:
    std::exception_ptr error_;
};

}  // namespace stage
