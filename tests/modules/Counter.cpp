// Built twice, with another VERSION each time, to be loaded by the tests.
#include "stage/base/Single.h"
#include "stage/module/ModuleType.h"

using namespace stage;

// The kinds of statics that a system likes to merge between libraries.
template <class T>
struct PerType {
    static inline int count = 0;
};

inline int& inFunction() {
    static int count = 0;
    return count;
}

class Shared : public Object, public Single<Shared> {
public:
    int count = 0;
};

class Counter : public ModuleRoot {
public:
    Value get(const std::string& name) override {
        if (name == "version") return VERSION;
        return {};
    }

    // What each of the statics has counted, or -1 when they differ.
    Value call(const std::string& name, const std::vector<Value>& arguments) override {
        if (name == "count") {
            int counts[] = {++PerType<Counter>::count, ++inFunction(), ++Shared::inst().count};
            return counts[0] == counts[1] && counts[1] == counts[2] ? counts[0] : -1;
        }
        if (name == "fail") throw Error("the counter broke", 7);
        if (name == "send") dispatch(make<ProgressEvent>(arguments.at(0).num(), 10));
        return {};
    }
};
STAGE_MODULE_TYPE(Counter, "tests.Counter");

class Other : public ModuleRoot {};
STAGE_MODULE_TYPE(Other, "tests.Other");
