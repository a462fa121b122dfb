/*
 * Sends a question as a GET-style query and hands the decoded answer to its handler. Success and
 * failure both end in answer(), which clears the handler before calling it, so a question gets one
 * reply at most.
 */
#include "partner/WebQuery.h"

#include "core/Texts.h"
#include "game/json/JSONrev.h"
#include "game/zip/Zlib.h"

namespace partner {

// 16 MiB, or 16,777,216 bytes. It limits the download and, separately, the unpacked text.
constexpr int64_t largestAnswer = 16 << 20;

std::string WebAnswer::refusal() const {
    const std::string reason = data["msg"].str();
    return reason.empty() ? core::Texts::text("server_error") : reason;
}

void WebQuery::onMade() {
    request_->listen(Event::COMPLETE, {this, &WebQuery::onComplete});
    request_->listen(Event::ERROR, {this, &WebQuery::onError});
}

void WebQuery::ask(const std::string& address, const Variables& variables, const Handler& handler) {
    // Closes the request before, so that its answer can't reach the new handler.
    drop();
    handler_ = handler;
    waiting_ = handler.keeper();
    std::string full = address;
    // An address that has a query already is continued: "a?b=1" goes on with "&".
    char separator = address.find('?') == std::string::npos ? '?' : '&';
    for (const auto& [name, value] : variables) {
        full += separator + encodeQuery(name) + "=" + encodeQuery(value);
        separator = '&';
    }
    request_->load(full, {.fresh = true, .sizeLimit = largestAnswer});
}

void WebQuery::drop() {
    request_->close();
    handler_ = {};
    waiting_ = nullptr;
}

void WebQuery::onComplete() {
    WebAnswer answer{.arrived = true};
    // Broken packing or JSON becomes an error text for the handler instead of an exception in the
    // event.
    try {
        Bytes body = request_->bytes();
        if (form_ == Form::packed) body = game::inflated(body, largestAnswer);
        Value data = game::JSONrev::decode(textOf(body));
        if (data.record()) answer.data = data;
    } catch (const std::exception& error) {
        answer.error = error.what();
    }
    this->answer(answer);
}

void WebQuery::onError(ErrorEvent& error) { answer({.error = error.text}); }

void WebQuery::answer(const WebAnswer& answer) {
    // Let go first: the handler may ask the next question.
    Ref<Object> alive = std::exchange(waiting_, nullptr);
    // The local alive holds the handler's owner until the call returns, even if the handler drops
    // its last other reference.
    std::exchange(handler_, {})(answer);
}

}  // namespace partner
