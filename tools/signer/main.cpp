// Signs program code, so that installed apps run it; see README.md of this folder.
#include <openssl/evp.h>
#include <openssl/pem.h>

#include <cstdio>
#include <fstream>
#include <iterator>
#include <memory>
#include <stdexcept>
#include <string>
#include <vector>

namespace {

using Key = std::unique_ptr<EVP_PKEY, void (*)(EVP_PKEY*)>;
using File = std::unique_ptr<FILE, int (*)(FILE*)>;

// Never returns an empty File: a failure throws. Callers use it as a temporary, so the file is
// closed at the end of their statement.
File open(const std::string& path, const char* mode) {
    File file(std::fopen(path.c_str(), mode), std::fclose);
    if (!file) throw std::runtime_error("cannot open " + path);
    return file;
}

// An Ed25519 public key has 32 bytes, which become 64 lowercase digits; a byte of 10 gives "0a". A
// key of a type without raw bytes throws.
std::string publicDigits(const Key& key) {
    unsigned char raw[32];
    size_t size = sizeof raw;
    if (EVP_PKEY_get_raw_public_key(key.get(), raw, &size) != 1) throw std::runtime_error("this is no such key");
    std::string digits;
    for (unsigned char byte : raw) {
        char two[3];
        std::snprintf(two, sizeof two, "%02x", byte);
        digits += two;
    }
    return digits;
}

void makeKey(const std::string& path, const std::string& header) {
    Key key(EVP_PKEY_Q_keygen(nullptr, nullptr, "ED25519"), EVP_PKEY_free);
    // The x in the mode makes opening fail if the file exists, so an old key is never overwritten.
    // The key is stored without a passphrase.
    if (!key || PEM_write_PrivateKey(open(path, "wx").get(), key.get(), nullptr, nullptr, 0, nullptr, nullptr) != 1)
        throw std::runtime_error("no key could be written to " + path);
    const std::string digits = publicDigits(key);
    // Only the public half goes to the output or the header, and an existing header is replaced.
    if (header.empty())
        std::printf("%s\n", digits.c_str());
    else
        std::fprintf(open(header, "w").get(), "#define UPDATE_KEY \"%s\"\n", digits.c_str());
}

// Leaves the file as it is and puts the 64 raw bytes of the signature beside it, in path + ".sig".
void sign(const Key& key, const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    if (!file) throw std::runtime_error("cannot read " + path);
    const std::string bytes{std::istreambuf_iterator<char>(file), {}};
    std::unique_ptr<EVP_MD_CTX, void (*)(EVP_MD_CTX*)> work(EVP_MD_CTX_new(), EVP_MD_CTX_free);
    unsigned char signature[64];
    size_t size = sizeof signature;
    // Ed25519 does its own hashing, so no digest is named, and it takes the message in one call,
    // which is why the file is read whole.
    if (EVP_DigestSignInit(work.get(), nullptr, nullptr, nullptr, key.get()) != 1 ||
        EVP_DigestSign(work.get(), signature, &size, reinterpret_cast<const unsigned char*>(bytes.data()),
                       bytes.size()) != 1)
        throw std::runtime_error("cannot sign " + path);
    if (std::fwrite(signature, 1, size, open(path + ".sig", "wb").get()) != size)
        throw std::runtime_error("cannot write " + path + ".sig");
}

}  // namespace

// The try covers the whole of main: any exception ends in a message and 1, wrong usage gives 2.
// Signatures written before a failure stay.
int main(int count, char** words) try {
    const std::vector<std::string> arguments(words + 1, words + count);
    if (arguments.size() < 2) {
        std::fputs("signer --new KEY [HEADER]\nsigner KEY FILE...\n", stderr);
        return 2;
    }
    if (arguments[0] == "--new") {
        makeKey(arguments[1], arguments.size() > 2 ? arguments[2] : "");
        return 0;
    }
    const Key key(PEM_read_PrivateKey(open(arguments[0], "r").get(), nullptr, nullptr, nullptr), EVP_PKEY_free);
    if (!key) throw std::runtime_error(arguments[0] + " holds no key");
    for (size_t i = 1; i < arguments.size(); ++i) sign(key, arguments[i]);
} catch (const std::exception& error) {
    std::fprintf(stderr, "signer: %s\n", error.what());
    return 1;
}
