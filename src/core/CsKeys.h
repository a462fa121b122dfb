#pragma once
#include <unordered_map>

#include "core/Commands.h"
#include "stage/base/Name.h"

namespace core {

// The command numbers of the game-server protocol and their names. The names matter: a server message
// is an event under its ACMD_ name, the result of a request one under the request's QCMD_ name.
class CsKeys {
public:
    enum Client : int {
#define X(name, number) QCMD_##name = number,
        CLIENT_COMMANDS(X)
#undef X
    };
    enum Server : int {
#define X(name, number) ACMD_##name = number,
        SERVER_COMMANDS(X)
#undef X
    };

    // From number to name; the empty name for a number without a command.
    class Names {
    public:
        static constexpr int limit = 320;
        stage::Name operator[](int number) const {
            return number >= 0 && number < limit ? names_[number] : stage::Name();
        }
        size_t size() const { return size_; }

    private:
        friend class CsKeys;
        stage::Name names_[limit];
        size_t size_ = 0;
    };
    using Numbers = std::unordered_map<stage::Name, int>;

    static Names QCMD_NAMES, ACMD_NAMES;
    static Numbers QCMD_MAPPING, ACMD_MAPIING;

    // Fills the tables, which happens at the start of the program; once more does no harm.
    static void build();
};

}  // namespace core
