// Joins the texts of all screens into the one table: text_joiner OUTPUT INPUT... A key given twice is an error.
#include <fstream>
#include <iostream>
#include <map>
#include <nlohmann/json.hpp>

int main(int count, char** arguments) try {
    using Json = nlohmann::ordered_json;
    Json joined = Json::object();
    std::map<std::string, std::string> origins;
    for (int i = 2; i < count; ++i) {
        const std::string file = arguments[i];
        std::ifstream input(file);
        // The parser alone would keep the last of two texts with the same key.
        const Json::parser_callback_t once = [&](int depth, Json::parse_event_t event, Json& parsed) {
            if (event != Json::parse_event_t::key || depth != 1) return true;
            const auto [first, added] = origins.emplace(parsed.get<std::string>(), file);
            if (!added) throw std::runtime_error("\"" + first->first + "\" stands in " + first->second + " already");
            return true;
        };
        try {
            joined.update(Json::parse(input, once));
        } catch (const std::exception& error) {
            throw std::runtime_error(file + ": " + error.what());
        }
    }
    std::ofstream output(arguments[1]);
    output << joined.dump();
    output.close();
    return output ? 0 : 1;
} catch (const std::exception& error) {
    std::cerr << error.what() << '\n';
    return 1;
}
