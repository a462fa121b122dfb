/*
 * Keeps each secret in a file of its own, encrypted with one key that all entries share. set reads
 * that key or makes one, encrypts under a new nonce and writes the entry; get goes the same way
 * back and answers nothing when a step fails with an Error or the tag does not match. crypt does
 * both directions, and the file layout follows from the size constants.
 */
#include "stage/files/SecretStore.h"

#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/rand.h>
#include <sys/stat.h>

#include <algorithm>
#include <array>
#include <cerrno>
#include <memory>

#include "stage/files/Files.h"
#include "stage/files/Percent.h"

namespace stage {

namespace {

// An entry's file: the nonce, the tag, then the secret under AES-256-GCM with the name as associated
// data, so that entries cannot be exchanged for one another either.
constexpr size_t keySize = 32, nonceSize = 12, tagSize = 16;

// Wiped when it goes out of scope, also by an exception. OPENSSL_cleanse is not optimized away as
// a plain memset could be.
struct Key {
    std::array<uint8_t, keySize> bytes;
    ~Key() { OPENSSL_cleanse(bytes.data(), bytes.size()); }
};

std::string folder() { return files::documentsFolder() + "/secrets"; }
std::string keyPath() { return folder() + "/key"; }
// Encoding turns "a/b" into "a%2Fb.secret", so a name makes no subfolder. The ending keeps an
// entry called "key" apart from the key file.
std::string pathOf(const std::string& name) { return folder() + "/" + percentEncode(name) + ".secret"; }

void makeRandom(std::span<uint8_t> bytes) {
    if (RAND_bytes(bytes.data(), static_cast<int>(bytes.size())) != 1) throw Error("no random bytes for a secret");
}

// A missing file has size 0 and so counts as no key, like one of any other wrong size. The copy in
// `bytes` is wiped, as Bytes does not have Key's destructor.
bool readKey(Key& key) {
    if (files::size(keyPath()) != keySize) return false;
    Bytes bytes = files::read(keyPath(), 0, keySize);
    std::copy(bytes.begin(), bytes.end(), key.bytes.begin());
    OPENSSL_cleanse(bytes.data(), bytes.size());
    return true;
}

// The key has reached the disk when this returns, before set writes an entry that depends on it.
// Entries made under an earlier key read as none afterwards.
void makeKey(Key& key) {
    files::makeFolder(folder());
    if (::chmod(folder().c_str(), 0700) != 0) throw Error("cannot protect " + folder(), errno);
    makeRandom(key.bytes);
    files::writeStore(keyPath(), key.bytes);
}

// Encrypts or decrypts `from` into `to`, which has the same size; the tag is written or checked.
bool crypt(bool encrypt, const Key& key, const std::string& name, const uint8_t* nonce, uint8_t* tag, ByteView from,
           uint8_t* to) {
    std::unique_ptr<EVP_CIPHER_CTX, void (*)(EVP_CIPHER_CTX*)> context(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    EVP_CIPHER_CTX* c = context.get();
    int size = 0;
    uint8_t nothingMore[EVP_MAX_BLOCK_LENGTH];
    auto* associated = reinterpret_cast<const uint8_t*>(name.data());
    // The order matters to GCM: key and nonce, the expected tag when decrypting, the name as
    // associated data (no output buffer), then the text. The final call checks the tag when
    // decrypting, and only after it can a new tag be fetched. The chain stops at the first
    // failure.
    return c && EVP_CipherInit_ex(c, EVP_aes_256_gcm(), nullptr, key.bytes.data(), nonce, encrypt) == 1 &&
           (encrypt || EVP_CIPHER_CTX_ctrl(c, EVP_CTRL_GCM_SET_TAG, tagSize, tag) == 1) &&
           EVP_CipherUpdate(c, nullptr, &size, associated, static_cast<int>(name.size())) == 1 &&
           (from.empty() || EVP_CipherUpdate(c, to, &size, from.data(), static_cast<int>(from.size())) == 1) &&
           EVP_CipherFinal_ex(c, nothingMore, &size) == 1 &&
           (!encrypt || EVP_CIPHER_CTX_ctrl(c, EVP_CTRL_GCM_GET_TAG, tagSize, tag) == 1);
}

}  // namespace

std::optional<Bytes> SecretStore::get(const std::string& name) {
    try {
        Key key;
        Bytes file = files::read(pathOf(name));
        // Nonce and tag take 12 + 16 = 28 bytes, so a file of 28 holds an empty secret and a
        // shorter one is no entry.
        if (file.size() < nonceSize + tagSize || !readKey(key)) return std::nullopt;
        ByteView hidden = ByteView(file).subspan(nonceSize + tagSize);
        Bytes secret(hidden.size());
        // The decrypted bytes are in `secret` before the tag has been checked, so they must not be
        // used when crypt returns false.
        if (!crypt(false, key, name, file.data(), file.data() + nonceSize, hidden, secret.data())) return std::nullopt;
        return secret;
    } catch (const Error&) {
        return std::nullopt;
    }
}

void SecretStore::set(const std::string& name, ByteView secret) {
    // OpenSSL takes lengths as int, and crypt casts to it.
    if (secret.size() > INT32_MAX) throw Error("a secret is too large");
    Key key;
    if (!readKey(key)) makeKey(key);
    Bytes file(nonceSize + tagSize + secret.size());
    // Each write needs a new nonce: GCM loses its protection when one key meets the same nonce
    // twice.
    makeRandom(std::span(file).first(nonceSize));
    if (!crypt(true, key, name, file.data(), file.data() + nonceSize, secret, file.data() + nonceSize + tagSize))
        throw Error("a secret could not be encrypted");
    files::writeStore(pathOf(name), file);
}

void SecretStore::remove(const std::string& name) { files::remove(pathOf(name)); }

}  // namespace stage
