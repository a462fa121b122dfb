#include "core/AccountInfo.h"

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
const Remembered remembered[] = {{"account", AccountInfo::account},
                                 {"password", AccountInfo::password},
                                 {"uid", AccountInfo::uid},
                                 {"areaID", AccountInfo::areaID},
                                 {"clientID", AccountInfo::clientID}};

// One is written after the other, so that the latest stays.
Loop::Ticket saving;
std::string unsaved;

void write() {
    auto error = std::make_shared<std::string>();
    saving = Loop::inst().work(
        [text = std::exchange(unsaved, {}), error] {
            try {
                SecretStore::set(item, bytesOf(text));
            } catch (const std::exception& thrown) {
                *error = thrown.what();
            }
        },
        [error] {
            saving = nullptr;
            if (!error->empty())
                game::Logger::print("the account was not saved: " + *error, game::Logger::TYPE_GENERAL,
                                    game::Logger::SEVERITY_ERROR);
            if (!unsaved.empty()) write();
        });
}
}  // namespace

void AccountInfo::load() {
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
    unsaved = game::JSONrev::encode(record);
    if (!saving) write();
}

}  // namespace core
