#pragma once
#include <string>
#include <utility>
#include <vector>

#include "stage/base/Bytes.h"
#include "stage/event/EventDispatcher.h"

namespace stage {

// One HTTP exchange at a time, also for local files by their address ("file:", "app:"). Ends in
// exactly one COMPLETE or ERROR (an ErrorEvent; its code is the status where there was one), and in
// none after close(). A status of 400 and above is an ERROR, too, with the body still to be read.
// PROGRESS comes with the status, so that a size is known early, and then as the body arrives.
// While it is busy the request keeps itself alive.
class HttpRequest : public EventDispatcher {
public:
    struct Options {
        // GET or POST.
        std::string method = "GET";
        std::vector<std::pair<std::string, std::string>> headers = {};
        Bytes body = {};
        // Asks servers and proxies on the way for a fresh answer.
        bool fresh = false;
        // A larger body is an error.
        int64_t sizeLimit = 1ll << 30;
        // Without a byte for so long the exchange fails, in milliseconds.
        double stallLimit = 30000;
    };

    static const Name STATUS;  // the status is known, before the body

    HttpRequest();
    ~HttpRequest() override;

    void load(const std::string& address);
    void load(const std::string& address, Options options);
    void close();
    bool busy() const;

    // 0 until the server has answered, and for files.
    int status() const;
    std::string header(const std::string& name) const;
    Bytes& bytes();
    std::string text();

private:
    class Exchange;
    Ref<Exchange> exchange_;
    Bytes noBytes_;
};

// Percent-encoding of a text as a part of a query, and the reverse.
std::string encodeQuery(std::string_view text);
std::string decodeQuery(std::string_view text);

}  // namespace stage
