#pragma once
#include <initializer_list>
#include <string>
#include <type_traits>
#include <utility>
#include <variant>

#include "Colors.h"

namespace drawing {

using Field = std::variant<float*, std::string*, bool*, Vec*>;

// Takes what a drawing's description says of these; what it leaves out stays as it is, and flags are off.
inline void readFields(const stage::Record& source, std::initializer_list<std::pair<const char*, Field>> fields) {
    for (const auto& [name, field] : fields)
        std::visit(
            [&, key = name](auto* value) {
                using Kind = std::remove_pointer_t<decltype(value)>;
                if constexpr (std::is_same_v<Kind, float>)
                    *value = float(source.num(key, *value));
                else if constexpr (std::is_same_v<Kind, bool>)
                    *value = source.flag(key);
                else if constexpr (std::is_same_v<Kind, Vec>)
                    *value = readColor(source.get(key), *value);
                else
                    *value = source.str(key, *value);
            },
            field);
}

}  // namespace drawing
