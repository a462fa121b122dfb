// Stands in for the game where tests start it: VERSION 1 and 2 run, 3 fails.
#include "stage/module/ModuleType.h"

using namespace stage;

class Game : public ModuleRoot {
public:
    Value get(const std::string& name) override { return name == "version" ? Value(VERSION) : Value(); }
    Value call(const std::string& name, const std::vector<Value>&) override {
        if (name == "init" && VERSION == 3) throw Error("the game broke");
        return {};
    }
};
STAGE_MODULE_TYPE(Game, "Cloudmere");
