#include "game/update/Signature.h"

#include <openssl/evp.h>

#include <memory>

#include "stage/files/Files.h"
#include "stage/module/Module.h"
#include "update_key.h"

namespace game {

using namespace stage;

bool isSigned(ByteView bytes, ByteView signature) {
    static const Bytes key = [] {
        Bytes raw;
        constexpr std::string_view digits = UPDATE_KEY;
        for (size_t at = 0; at + 1 < digits.size(); at += 2)
            raw.push_back(static_cast<uint8_t>(std::stoi(std::string(digits.substr(at, 2)), nullptr, 16)));
        return raw;
    }();
    std::unique_ptr<EVP_PKEY, void (*)(EVP_PKEY*)> maker(
        EVP_PKEY_new_raw_public_key(EVP_PKEY_ED25519, nullptr, key.data(), key.size()), EVP_PKEY_free);
    std::unique_ptr<EVP_MD_CTX, void (*)(EVP_MD_CTX*)> check(EVP_MD_CTX_new(), EVP_MD_CTX_free);
    return maker && check && EVP_DigestVerifyInit(check.get(), nullptr, nullptr, nullptr, maker.get()) == 1 &&
           EVP_DigestVerify(check.get(), signature.data(), signature.size(), bytes.data(), bytes.size()) == 1;
}

Bytes readCode(const std::string& path) {
    Bytes code = files::read(path);
    if (!isSigned(code, files::read(path + ".sig"))) throw Error(path + " is not signed by the maker");
    if (!Module::suits(code)) throw Error(path + " was built for another version of the app");
    return code;
}

}  // namespace game
