/*
 * Hands each pack's path to the extension and listens before it asks for the unpacking, so that no
 * status is missed. A status ends the run or corrects the progress.
 */
#include "game/zip/UnzipProxy.h"

#include "stage/base/Numbers.h"
#include "stage/files/Files.h"

namespace game {

void UnzipProxy::begin() {
    int64_t size = 0;
    for (const auto& pack : packs_) {
        extension_->call("PUSHFILE", {pack->file()});
        size += files::size(pack->file());
    }
    startSmoothProgress(size);
    extension_->listen(StatusEvent::STATUS, {this, &UnzipProxy::onStatus});
    extension_->call("UNZIP", {target_, false});
}

void UnzipProxy::end() { extension_->unlisten(StatusEvent::STATUS, {this, &UnzipProxy::onStatus}); }

void UnzipProxy::onStatus(StatusEvent& status) {
    if (status.level == "SUCCESS") return complete();
    if (status.level == "FAILURE") return fail({.text = status.code});
    // Anything else tells how far it is: "done:total".
    std::string_view code = status.code;
    // Without a colon the whole text counts as done; the second min keeps substr() from starting
    // past the end, where it would throw.
    size_t colon = std::min(code.find(':'), code.size());
    adjustProgress(leadingWhole(code.substr(0, colon)), leadingWhole(code.substr(std::min(colon + 1, code.size()))));
}

}  // namespace game
