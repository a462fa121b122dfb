#pragma once
#include <string>
#include <utility>
#include <vector>

#include "stage/base/Value.h"
#include "stage/net/HttpRequest.h"

namespace partner {

using namespace stage;

// Names and values of a request's query.
using Variables = std::vector<std::pair<std::string, std::string>>;

// What a web server answered: a record. Without one the error tells why: the request did not get through, or the
// answer is none.
struct WebAnswer {
    bool arrived = false;
    Value data = {};
    std::string error = {};

    // Why the server said no, in its own words if it has any.
    std::string refusal() const;
};

// Asks the web servers that stand before the game server, one question at a time.
class WebQuery : public Object {
public:
    using Handler = Delegate<void(const WebAnswer&)>;

    enum class Form { text, packed };
    explicit WebQuery(Form form = Form::text) : form_(form) {}

    // Drops the question before, whose answer does not matter any more.
    void ask(const std::string& address, const Variables& variables, const Handler& handler);
    void drop();

protected:
    void onMade() override;

private:
    void onComplete();
    void onError(ErrorEvent& error);
    void answer(const WebAnswer& answer);

    const Form form_;
    const Ref<HttpRequest> request_ = make<HttpRequest>();
    Handler handler_;
    Ref<Object> waiting_;  // whose answer is to come
};

}  // namespace partner
