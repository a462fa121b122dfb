#pragma once
#include <any>
#include <functional>
#include <map>
#include <optional>
#include <string>

namespace coe {

// The options that a screen sets on a control for the rows in it: colours, flags, functions to call.
// All numbers are alike, texts are read as std::string and lambdas as the std::function of their signature
// (a Delegate, which has an id, stays one);
// anything else is read as the type that was set.
class UserData {
public:
    template <class T>
    void set(const std::string& key, T value) {
        if constexpr (std::is_arithmetic_v<T>)
            values_[key] = static_cast<double>(value);
        else if constexpr (std::is_convertible_v<T, std::string_view>)
            values_[key] = std::string(std::string_view(value));
        else if constexpr (
            requires { std::function(value); } && !requires { value.id(); })
            values_[key] = std::function(std::move(value));
        else
            values_[key] = std::move(value);
    }
    // None when it is not set, or is something else.
    template <class T>
    std::optional<T> get(const std::string& key) const {
        auto found = values_.find(key);
        if (found == values_.end()) return {};
        using Stored = std::conditional_t<std::is_arithmetic_v<T>, double, T>;
        const auto* value = std::any_cast<Stored>(&found->second);
        return value ? std::optional<T>(static_cast<T>(*value)) : std::nullopt;
    }
    // Gives what was set.
    std::any remove(const std::string& key) {
        auto node = values_.extract(key);
        return node ? std::move(node.mapped()) : std::any();
    }

private:
    std::map<std::string, std::any> values_;
};

}  // namespace coe
