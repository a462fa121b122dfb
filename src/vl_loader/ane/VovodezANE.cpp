#include "vl_loader/ane/VovodezANE.h"

namespace vl_loader {

Value VovodezProxy::call(const std::string& operation, const std::vector<Value>& arguments) {
    struct Operation {
        const char *name, *function;
        size_t arguments;
    };
    constexpr Operation all[] = {{"vzInit", "VZINIT", 2},     {"login", "LOGIN", 0},
                                 {"userInfo", "USERINFO", 0}, {"logout", "LOGOUT", 0},
                                 {"payment", "PAYMENT", 3},   {"memberCenter", "MEMBERCENTER", 0}};
    for (const Operation& known : all) {
        if (operation != known.name) continue;
        const size_t count = std::min(known.arguments, arguments.size());
        extension().call(known.function, {arguments.begin(), arguments.begin() + static_cast<ptrdiff_t>(count)});
        return {};
    }
    return {};
}

}  // namespace vl_loader
