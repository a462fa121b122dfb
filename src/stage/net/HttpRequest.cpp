/*
 * Loads an address through libcurl or, for a local file, on a worker thread, and tells listeners
 * of it by events. Each load() makes an exchange. The libcurl callbacks store bytes and set flags,
 * and reportLater() queues one report(), which turns the flags into events in a fixed order:
 * status, progress, then completion or error. An end with an event goes through finish(), while
 * close() ends an exchange silently. A running exchange keeps its request alive; after completion
 * or an error the results stay readable until the next load().
 */
#include "stage/net/HttpRequest.h"

#include <algorithm>

#include "stage/base/Utf.h"
#include "stage/files/Files.h"
#include "stage/files/Percent.h"
#include "stage/loop/Clock.h"
#include "stage/loop/Loop.h"
#include "stage/loop/SystemTimer.h"
#include "stage/net/Transfers.h"

namespace stage {

const Name HttpRequest::STATUS = "status";

namespace {
constexpr double mostReserved = 4 << 20;  // on the word of a server
constexpr double checkInterval = 1000, longestFrame = 5000;
}  // namespace

// One exchange, from load() to its end. What libcurl and the workers bring is only noted down; the
// events follow from a call of the loop's own, where listeners may do what they like.
class HttpRequest::Exchange : public Object {
public:
    Exchange(HttpRequest* request, std::string address, Options options)
        : request_(request), address_(std::move(address)), options_(std::move(options)) {}
    ~Exchange() override;

    void end();
    bool busy() const { return request_ != nullptr; }
    std::string header(const std::string& name) const;
    double total() const;

    int status = 0;
    Bytes bytes;

protected:
    void onMade() override;

private:
    void readFile(const std::string& path);
    void startTransfer();
    void addHeader(const std::string& name, const std::string& value);
    template <class T>
    void set(CURLoption option, T value) {
        curl_easy_setopt(transfer_, option, value);
    }

    static size_t onHeader(char* line, size_t, size_t size, void* self);
    static size_t onBody(char* part, size_t, size_t size, void* self);
    static int onUpload(void* self, curl_off_t, curl_off_t, curl_off_t, curl_off_t sent);
    void noteHeadersEnd();
    void checkWithin(double limit);
    void onStallCheck();
    void stop();
    void finish(const std::string& error = {}, int code = 0);

    // Has the news told after the events in hand.
    void reportLater();
    void report();
    void tell(const Ref<Event>& event);

    Ref<HttpRequest> request_;  // none once it is over
    std::string address_;
    Options options_;
    Loop::Ticket reading_;
    CURL* transfer_ = nullptr;
    curl_slist* headers_ = nullptr;
    Ref<SystemTimer> stallCheck_;
    double lastSign_ = 0, checkDue_ = 0;
    curl_off_t sent_ = 0;
    bool tooLarge_ = false;
    bool reporting_ = false, newStatus_ = false, newBytes_ = false, over_ = false;
    std::string error_;
    int errorCode_ = 0;
};

HttpRequest::Exchange::~Exchange() {
    // Comes first, because a handle has to leave Transfers before it is cleaned up. The header
    // list is freed last, since the handle points to it.
    end();
    curl_easy_cleanup(transfer_);
    curl_slist_free_all(headers_);
}

// An Error met here is not thrown at the caller of load() but goes through finish(), so even an
// unsupported address is told by a later event.
void HttpRequest::Exchange::onMade() {
    std::string path = files::localPath(address_);
    if (!path.empty()) return readFile(path);
    const std::string scheme = utf::lower(address_.substr(0, address_.find("://")));
    if (scheme != "http" && scheme != "https") return finish("this kind of address is not supported");
    try {
        startTransfer();
    } catch (const Error& error) {
        finish(error.what());
    }
}

void HttpRequest::Exchange::readFile(const std::string& path) {
    struct Outcome {
        Bytes bytes;
        std::string error;
        int code = 0;
    };
    // Shared by both threads, but not at once: the job fills it, then `done` empties it on the
    // loop's thread. Errors travel in it as text and code.
    auto outcome = std::make_shared<Outcome>();
    reading_ = Loop::inst().work(
        [path, limit = options_.sizeLimit, outcome] {
            try {
                if (files::size(path) > limit) throw Error("the file is too large");
                outcome->bytes = files::read(path);
            } catch (const Error& error) {
                outcome->error = error.what();
                outcome->code = error.code();
            } catch (const std::exception& error) {
                outcome->error = error.what();
            }
        },
        [self = Ref<Exchange>(this), outcome] {
            self->bytes = std::move(outcome->bytes);
            self->newBytes_ = outcome->error.empty();
            self->finish(outcome->error, outcome->code);
        });
}

void HttpRequest::Exchange::addHeader(const std::string& name, const std::string& value) {
    // To libcurl "name:" means to leave a header out, while "name;" sends it without a value.
    std::string line = value.empty() ? name + ";" : name + ": " + value;
    // The length of 3 takes in the zero byte, which would cut the line short. A line break would
    // let a value add headers of its own.
    if (line.find_first_of(std::string_view("\r\n\0", 3)) != line.npos) throw Error("a header holds a line break");
    if (curl_slist* longer = curl_slist_append(headers_, line.c_str())) headers_ = longer;
}

// libcurl copies neither the body nor the header list, so options_ and headers_ must stay as they
// are while the handle uses them. An Error on the way is caught in onMade(), and the destructor
// frees what was made so far.
void HttpRequest::Exchange::startTransfer() {
    Transfers& transfers = Transfers::inst();
    transfer_ = curl_easy_init();
    if (!transfer_) throw Error("no memory for a request");
    for (const auto& [name, value] : options_.headers) addHeader(name, value);
    if (options_.fresh) {
        addHeader("Cache-Control", "no-cache");
        addHeader("Pragma", "no-cache");
    }
    if (options_.method == "POST") {
        set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(options_.body.size()));
        set(CURLOPT_POSTFIELDS, options_.body.empty() ? "" : reinterpret_cast<const char*>(options_.body.data()));
        // Else large bodies would wait for a word that many servers never say.
        headers_ = curl_slist_append(headers_, "Expect:");
    } else if (options_.method != "GET")
        throw Error("unknown method " + options_.method);

    // People's texts get into addresses: what may not stand there is encoded, the rest left alone.
    set(CURLOPT_URL, percentEncode(address_, "%:/?#[]@!$&'()*+,;=").c_str());
    set(CURLOPT_HTTPHEADER, headers_);
    set(CURLOPT_PROTOCOLS_STR, "http,https");
    set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
    set(CURLOPT_FOLLOWLOCATION, 1L);
    set(CURLOPT_MAXREDIRS, 10L);
    set(CURLOPT_SSL_VERIFYPEER, 1L);
    set(CURLOPT_SSL_VERIFYHOST, 2L);
    set(CURLOPT_NOSIGNAL, 1L);
    set(CURLOPT_PROXY, "");  // the way to the game servers is a direct one as well
    set(CURLOPT_HEADERFUNCTION, &Exchange::onHeader);
    set(CURLOPT_HEADERDATA, this);
    set(CURLOPT_WRITEFUNCTION, &Exchange::onBody);
    set(CURLOPT_WRITEDATA, this);
    set(CURLOPT_NOPROGRESS, 0L);
    set(CURLOPT_XFERINFOFUNCTION, &Exchange::onUpload);
    set(CURLOPT_XFERINFODATA, this);

    // Silence counts from here, so connecting falls under the stall limit too.
    lastSign_ = Clock::running();
    stallCheck_ = make<SystemTimer>(0, Delegate<void()>(this, &Exchange::onStallCheck));
    checkWithin(options_.stallLimit);
    // The callback holds a bare pointer; the destructor takes the transfer out through end()
    // before the exchange goes. A refused part comes back as a plain write error, hence the look
    // at tooLarge_.
    transfers.add(transfer_, [this](CURLcode result) {
        if (result == CURLE_OK)
            finish(status == 0 ? "the answer ended in its headers" : "");
        else
            finish(tooLarge_ ? "the answer is too large" : curl_easy_strerror(result));
    });
}

// Header lines come one by one, and an empty one closes a block; redirects and interim answers
// bring blocks of their own. The full size is returned even after an error, so the transfer goes
// on.
size_t HttpRequest::Exchange::onHeader(char* line, size_t, size_t size, void* self) {
    auto* exchange = static_cast<Exchange*>(self);
    exchange->lastSign_ = Clock::running();
    if (std::string_view(line, size) == "\r\n" || std::string_view(line, size) == "\n")
        Loop::inst().guard([&] { exchange->noteHeadersEnd(); });
    return size;
}

void HttpRequest::Exchange::noteHeadersEnd() {
    long code = 0;
    curl_easy_getinfo(transfer_, CURLINFO_RESPONSE_CODE, &code);
    // A 301 with a Location leaves the status at 0, and the 200 of the next block sets it. A 3xx
    // without a Location is itself the answer.
    bool moved = code >= 300 && code < 400 && !header("Location").empty();
    if (status != 0 || code < 200 || moved) return;  // the answer proper is known or still to come
    status = static_cast<int>(code);
    newStatus_ = newBytes_ = true;
    reportLater();
}

size_t HttpRequest::Exchange::onBody(char* part, size_t, size_t size, void* self) {
    auto* exchange = static_cast<Exchange*>(self);
    size_t taken = 0;  // less than `size` ends the transfer
    exchange->lastSign_ = Clock::running();
    Loop::inst().guard([&] {
        // The larger of what came and what was announced: with a limit of 1000, an announced 5000
        // is refused at the first part, even if that has only 100 bytes.
        double whole = std::max(static_cast<double>(exchange->bytes.size() + size), exchange->total());
        exchange->tooLarge_ = whole > static_cast<double>(exchange->options_.sizeLimit);
        if (exchange->tooLarge_) return;
        if (exchange->bytes.empty()) exchange->bytes.reserve(static_cast<size_t>(std::min(whole, mostReserved)));
        const ByteView news = bytesOf({part, size});
        exchange->bytes.insert(exchange->bytes.end(), news.begin(), news.end());
        exchange->newBytes_ = true;
        exchange->reportLater();
        // Reached only once the part is stored, so an error above ends the transfer as well.
        taken = size;
    });
    return taken;
}

int HttpRequest::Exchange::onUpload(void* self, curl_off_t, curl_off_t, curl_off_t, curl_off_t sent) {
    auto* exchange = static_cast<Exchange*>(self);
    // libcurl calls this even while nothing moves, so only a changed count is a sign of life.
    if (sent != exchange->sent_) exchange->lastSign_ = Clock::running();
    exchange->sent_ = sent;
    return 0;
}

void HttpRequest::Exchange::checkWithin(double limit) {
    const double wait = std::min(limit, checkInterval);
    checkDue_ = Clock::running() + wait;
    // start() does nothing on a running timer, so it is stopped first to get a new due time.
    stallCheck_->stop();
    stallCheck_->setPeriod(wait);
    stallCheck_->start();
}

void HttpRequest::Exchange::onStallCheck() {
    const double now = Clock::running();
    // The app was asleep, as in a pocket: it was not the server that kept silent.
    if (now - checkDue_ > longestFrame) lastSign_ = now;
    // With a limit of 20000 and the last sign 19600 ago, 400 are left and the next check comes
    // after these. A check that came more than 5 seconds late has just reset lastSign_, so the
    // full limit is left.
    const double left = lastSign_ + options_.stallLimit - now;
    left > 0 ? checkWithin(left) : finish("the server stopped answering");
}

// Reads the first field of that name in the last answer of a chain of redirects. For a file or a
// missing field the text is empty.
std::string HttpRequest::Exchange::header(const std::string& name) const {
    curl_header* found = nullptr;
    if (!transfer_ || curl_easy_header(transfer_, name.c_str(), 0, CURLH_HEADER, -1, &found) != CURLHE_OK) return "";
    return found->value;
}

double HttpRequest::Exchange::total() const {
    if (!transfer_) return static_cast<double>(bytes.size());
    curl_off_t announced = 0;
    curl_easy_getinfo(transfer_, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &announced);
    // libcurl gives -1 for an unknown length, which becomes 0.
    return static_cast<double>(std::max<curl_off_t>(announced, 0));
}

// Only the first end counts. The work stops at once, while the event waits for report() and comes
// after news still untold.
void HttpRequest::Exchange::finish(const std::string& error, int code) {
    if (over_) return;
    over_ = true;
    error_ = error;
    errorCode_ = code;
    stop();
    reportLater();
}

void HttpRequest::Exchange::stop() {
    // Dropping the ticket keeps `done` from being called; a job already begun may still run to its
    // end.
    reading_ = nullptr;
    if (stallCheck_) stallCheck_->stop();
    if (transfer_) Transfers::inst().remove(transfer_);
}

// Without a request, a report() that is already queued tells nothing.
void HttpRequest::Exchange::end() {
    stop();
    request_ = nullptr;
}

void HttpRequest::Exchange::reportLater() {
    // Parts that arrive before the queued call share one progress event.
    if (std::exchange(reporting_, true)) return;
    Loop::inst().later([self = Ref<Exchange>(this)] { self->report(); });
}

void HttpRequest::Exchange::report() {
    // Cleared first, so that news arriving while listeners run asks for another report.
    reporting_ = false;
    if (std::exchange(newStatus_, false)) tell(make<Event>(STATUS));
    if (std::exchange(newBytes_, false)) tell(make<ProgressEvent>(static_cast<double>(bytes.size()), total()));
    if (!over_ || !request_) return;
    if (error_.empty() && status >= 400) error_ = "the server answered " + std::to_string(status);
    // Taken out before the last event, so that busy() is already false and a listener may load()
    // again.
    Ref<HttpRequest> request = std::move(request_);
    if (error_.empty())
        request->dispatch(Event::COMPLETE);
    else {
        // Queries may be signed or hold secrets; they stay out of logs.
        std::string text = address_.substr(0, address_.find('?')) + ": " + error_;
        // The number is the HTTP status if an answer came, else the file's error code or 0.
        request->dispatch(make<ErrorEvent>(text, status ? status : errorCode_));
    }
}

// A listener's error must not keep the end from being told.
void HttpRequest::Exchange::tell(const Ref<Event>& event) {
    // A copy, since a listener may call close(), which clears request_ during the dispatch.
    Ref<HttpRequest> request = request_;
    if (request) Loop::inst().guard([&] { request->dispatch(event); });
}

HttpRequest::HttpRequest() = default;
HttpRequest::~HttpRequest() = default;

void HttpRequest::load(const std::string& address) { load(address, Options()); }

void HttpRequest::load(const std::string& address, Options options) {
    close();
    exchange_ = make<Exchange>(this, address, std::move(options));
}

void HttpRequest::close() {
    // A finished exchange is left in place, which keeps its status, headers and bytes readable.
    if (!busy()) return;
    // end() may drop the last other reference to this object, and exchange_ is still written after
    // it.
    Ref<HttpRequest> alive(this);
    exchange_->end();
    exchange_ = nullptr;
}

bool HttpRequest::busy() const { return exchange_ && exchange_->busy(); }
int HttpRequest::status() const { return exchange_ ? exchange_->status : 0; }
std::string HttpRequest::header(const std::string& name) const { return exchange_ ? exchange_->header(name) : ""; }
// The reference leads into the exchange, so it must not be kept beyond the next load() or close().
Bytes& HttpRequest::bytes() { return exchange_ ? exchange_->bytes : noBytes_; }
std::string HttpRequest::text() { return std::string(textOf(bytes())); }

std::string encodeQuery(std::string_view text) { return percentEncode(text); }

std::string decodeQuery(std::string_view text) {
    std::string spaced(text);
    // Done before decoding, so that an encoded plus survives: "a+b%2Bc" becomes "a b+c".
    std::replace(spaced.begin(), spaced.end(), '+', ' ');
    return percentDecode(spaced);
}

}  // namespace stage
