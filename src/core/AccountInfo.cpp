/*
 * Keeps the login fields in static strings and five of them in the secret store, as one JSON
 * record. The table remembered ties each key to its field and serves both load and save. load
 * reads the store directly, while save encodes the fields first and gives a worker the finished
 * text, so later changes to them can't mix into it.
 */
#include "core/AccountInfo.h"

#include <atomic>
#include <mutex>

#include "game/Logger.h"
#include "game/json/JSONrev.h"
#include "stage/files/SecretStore.h"
#include "stage/loop/Loop.h"

namespace core {

using namespace stage;

std::string AccountInfo::clientID, AccountInfo::account, AccountInfo::password, AccountInfo::uid, AccountInfo::areaID,
    AccountInfo::key, AccountInfo::token, AccountInfo::dkey, AccountInfo::ext, AccountInfo::chargeURL;
int64_t AccountInfo::time = 0;
std::string AccountInfo::ENTRY_KEY = ENTRY_KEY_SETTING;

namespace {
constexpr const char* item = "accountInfo";

struct Remembered {
    const char* key;
    std::string& field;
};
// The keys are part of the stored form: if one is renamed, load no longer finds the value in an
// older record.
const Remembered remembered[] = {{"account", AccountInfo::account},
                                 {"password", AccountInfo::password},
                                 {"uid", AccountInfo::uid},
                                 {"areaID", AccountInfo::areaID},
                                 {"clientID", AccountInfo::clientID}};

// Each save is with the workers at once, since the loop may end before another one is done. They write in turn, and
// none after a later one.
std::mutex writing;
std::atomic<int> saves = 0;
Loop::Ticket saving;

void write(std::string text) {
    auto error = std::make_shared<std::string>();
    // With saves 1 and 2 under way, the first finds the counter at 2 and writes nothing. The check
    // stands under the lock, so no older text can slip in after a newer one.
    saving = Loop::inst().work(
        [text = std::move(text), number = ++saves, error] {
            try {
                const std::lock_guard turn(writing);
                if (number == saves) SecretStore::set(item, bytesOf(text));
            } catch (const std::exception& thrown) {
                *error = thrown.what();
            }
        },
        [error] {
            if (!error->empty())
                game::Logger::print("the account was not saved: " + *error, game::Logger::TYPE_GENERAL,
                                    game::Logger::SEVERITY_ERROR);
        });
}
}  // namespace

void AccountInfo::load() {
    // The record holds no token, dkey, chargeURL or ext, so these stay empty after loading.
    for (std::string* field : {&account, &password, &uid, &token, &dkey, &areaID, &chargeURL, &ext}) field->clear();
    try {
        auto stored = SecretStore::get(item);
        if (!stored) return;
        Value record = game::JSONrev::decode(textOf(*stored));
        for (const auto& [key, field] : remembered)
            if (record[key].truthy()) field = record[key].str();
    } catch (const std::exception&) {
        // Whoever can't be remembered logs in by hand.
    }
}

void AccountInfo::save() {
    auto record = make<Record>();
    for (const auto& [key, field] : remembered) record->set(key, field);
    write(game::JSONrev::encode(record));
}

}  // namespace core
