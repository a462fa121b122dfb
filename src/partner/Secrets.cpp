/*
 * Makes MD5 digests, signs requests with them and turns answers into log lines. For the log, a
 * masked copy is built first and then encoded, so the answer itself stays unchanged.
 */
#include "partner/Secrets.h"

#include <openssl/evp.h>

#include <algorithm>

#include "game/json/JSONrev.h"

namespace partner {

std::string md5(std::string_view text) {
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned size = 0;
    if (!EVP_Digest(text.data(), text.size(), digest, &size, EVP_md5(), nullptr)) throw Error("no MD5 digest");
    std::string digits;
    for (unsigned i = 0; i < size; ++i) {
        // The high half of the byte comes first: 0x3f gives "3f".
        digits += "0123456789abcdef"[digest[i] >> 4];
        digits += "0123456789abcdef"[digest[i] & 15];
    }
    return digits;
}

// The values are joined without separators and the key comes last, so another order of the same
// values gives another signature.
std::string ckey(std::initializer_list<std::string_view> values, std::string_view key) {
    std::string text;
    for (std::string_view value : values) text += value;
    return md5(text.append(key));
}

static Value masked(const Value& value) {
    static constexpr std::string_view secrets[] = {"token",   "sid",          "sessionId",         "session_id",
                                                   "session", "access_token", "AuthorizationCode", "params",
                                                   "pwd",     "charge_url"};
    if (const List* list = value.list()) {
        auto shown = make<List>();
        for (const Value& item : *list) shown->add(masked(item));
        return shown;
    }
    if (const Record* record = value.record()) {
        auto shown = make<Record>();
        // The names must match exactly, and a match hides the whole item, even a list or record;
        // other items are searched further down.
        for (const auto& [key, item] : *record)
            shown->set(key, std::count(std::begin(secrets), std::end(secrets), key.view()) ? "***" : masked(item));
        return shown;
    }
    return value;
}

std::string loggable(const Value& said) {
    std::string line = game::JSONrev::encode(masked(said));
    // Keeps the entry on one line of the log.
    std::erase_if(line, [](char c) { return c == '\r' || c == '\n'; });
    return line;
}

}  // namespace partner
