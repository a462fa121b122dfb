#pragma once
#include <string>
#include <vector>

#include "game/utils/SimpleTcpRequest.h"
#include "stage/base/Value.h"
#include "stage/net/HttpRequest.h"

namespace game {

// Asks the update server what is new, over up to three routes, so that a blocked or slow one does not hold it up: by
// the server's number, over TCP, and by its name. Each starts five seconds after the one before, or at once when one
// fails. The first answer counts, whatever it is.
//
// Ends in one COMPLETE or one ERROR, the latter once all routes have failed or after half a minute, and in none after
// cancel().
class VersionCheck : public EventDispatcher {
public:
    void start(const Record& keys);
    void cancel();
    // An answer that is no JSON object reads as a refusal: a `code` of 10001 and the reason in `msg`.
    const Value& result() const { return result_; }

private:
    void startRoute();
    void ask(const std::string& name, const std::string& address);
    void askByTcp();
    void onAnswer(const std::string& route, const std::string& text);
    void onFailed(const std::string& route, const std::string& text);
    void onTooLong();
    void fail(const std::string& text);

    std::string query_;
    int nextRoute_ = 0;
    std::vector<Ref<HttpRequest>> requests_;
    Ref<SimpleTcpRequest> tcpRequest_;
    Value result_;
    Ref<Object> alive_;
};

}  // namespace game
