/*
 * Runs sockets and HTTP requests against small servers on this machine and checks which events
 * come, in which order and how often. A Diary listens before the connection or request starts,
 * joins the event names into one string and can act inside a chosen event. waitFor() waits for a
 * result, and settle() then turns the loop some more, so that an event too many would show up.
 * Tests of time limits first make the clock virtual and move it with pass(). Two rules return
 * throughout: no event comes inside the call that starts the work, and an ending is told once.
 */
#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <httplib.h>
#include <openssl/evp.h>
#include <openssl/x509.h>
#undef STATUS  // a macro of the resolver's headers

#include <future>

#include "stage/files/Files.h"
#include "stage/loop/Clock.h"
#include "stage/loop/SystemTimer.h"
#include "stage/net/HttpRequest.h"
#include "stage/net/TcpSocket.h"
#include "support/HttpServer.h"
#include "support/TcpServer.h"
#include "support/TemporaryFolder.h"
#include "support/Wait.h"

using namespace stage;
using test::HttpServer;
using test::TcpServer;
using test::waitFor;

namespace {

// Writes down the events of a socket or request (DATA and PROGRESS once in a row), and does at one of
// them what a test wants.
struct Diary : Object {
    // One method hears the events of sockets and of requests alike, so the same diary serves both.
    explicit Diary(const Ref<EventDispatcher>& watched) {
        for (Name type : {TcpSocket::CONNECTED, TcpSocket::DATA, TcpSocket::CLOSED, HttpRequest::STATUS,
                          ProgressEvent::PROGRESS, Event::COMPLETE, Event::ERROR})
            watched->listen(type, {this, &Diary::write});
    }
    void write(Event& event) {
        if (auto* error = dynamic_cast<ErrorEvent*>(&event)) reason = error->text, code = error->code;
        // How many pieces data comes in is up to the network, so a run of DATA or PROGRESS counts
        // once: three pieces still read "connected data closed".
        bool more = event.type() == last && (last == TcpSocket::DATA || last == ProgressEvent::PROGRESS);
        if (!more) told += (told.empty() ? "" : " ") + event.type().text();
        last = event.type();
        // `act` is emptied before it is called, so it runs once even if it causes the same event
        // again or throws. The event is already in `told` by then, which lets the action read a
        // complete record.
        if (event.type() == actAt && act) std::exchange(act, nullptr)();
    }
    bool ended() const { return last == Event::COMPLETE || last == Event::ERROR || last == TcpSocket::CLOSED; }

    std::string told, reason;
    int code = 0;
    Name last, actAt;
    std::function<void()> act;
};

// Gives what should not come the chance to come.
void settle() {
    for (int i = 0; i < 10; ++i) Loop::inst().poll(3);
}

// Moving the clock fires nothing by itself. This needs Clock::makeVirtual() first.
void pass(double milliseconds) {
    Clock::advance(milliseconds);
    SystemTimer::fireDue();
}

// An address that takes no more connections and does not say so, like one behind a dead line.
class DeadEnd {
public:
    DeadEnd() {
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        auto* any = reinterpret_cast<sockaddr*>(&address);
        socklen_t size = sizeof address;
        // The port was left at 0, so bind picks a free one; getsockname writes it back into the
        // same address, which the connections below then use.
        int listener = ::socket(AF_INET, SOCK_STREAM, 0);
        ::bind(listener, any, size);
        ::listen(listener, 0);
        ::getsockname(listener, any, &size);
        port = ntohs(address.sin_port);
        // Nobody accepts, so these fill the short queue and later attempts get no answer. They
        // don't block, because those that find no room would otherwise wait right here.
        for (int i = 0; i < 3; ++i) ::connect(::socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK, 0), any, size);
    }
    int port;
};

}  // namespace

TEST(TcpSockets, CarryMuchBothWays) {
    constexpr size_t size = 8 << 20;
    TcpServer server([](TcpServer::Peer& peer) {
        // Sends back whatever arrives until an empty read marks the end of the connection.
        for (std::string part; !(part = peer.read(65536)).empty();) peer.write(part);
    });
    Bytes sent(size), got;
    // A varying pattern, so that lost, doubled or swapped parts show up in the comparison at the
    // end.
    for (size_t i = 0; i < size; ++i) sent[i] = static_cast<uint8_t>(i * 2654435761u >> 13);
    auto socket = make<TcpSocket>();
    // Written before there is a connection, this must be dropped; its echo would put seven foreign
    // bytes in front of the expected ones.
    socket->write(bytesOf("ignored"));
    socket->listen(TcpSocket::CONNECTED, {socket.get(), "c", [&](Event&) {
                                              // 128 blocks of 64 KiB are handed over at once,
                                              // before any echo is read, so the socket has to keep
                                              // what the system doesn't take yet.
                                              for (size_t i = 0; i < size; i += 65536)
                                                  socket->write(ByteView(sent).subspan(i, 65536));
                                          }});
    socket->listen(TcpSocket::DATA, {socket.get(), "d", [&](Event&) {
                                         // All but some bytes, as a reader of frames would.
                                         size_t part = got.size() + socket->received().size() == size
                                                           ? socket->received().size()
                                                           : socket->received().size() * 9 / 10;
                                         // Of 1000 bytes, 900 are taken and 100 stay in front of
                                         // what comes next. Once the rest of the 8 MiB is there
                                         // all of it is taken, since no further DATA would come to
                                         // fetch a remainder.
                                         ByteView taken = socket->received().first(part);
                                         // `taken` is only a view, so its bytes are copied before
                                         // take() gives them up.
                                         got.insert(got.end(), taken.begin(), taken.end());
                                         socket->take(part);
                                     }});
    socket->connect("localhost", server.port());
    EXPECT_FALSE(socket->connected());
    EXPECT_TRUE(waitFor([&] { return got.size() == size; }));
    // A plain comparison, because EXPECT_EQ would print the contents on failure.
    EXPECT_TRUE(got == sent);
}

TEST(TcpSockets, EndOnce) {
    using Peer = TcpServer::Peer;
    // Each script reads the client's byte before it ends, since closing a connection with unread
    // input can reset it and turn "closed" into an error.
    const struct {
        const char* what;
        TcpServer::Script script;
        const char* events;
    } cases[] = {
        {"closes", [](Peer& peer) { peer.read(1); }, "connected closed"},
        {"speaks and closes", [](Peer& peer) { peer.read(1), peer.write("bye"); }, "connected data closed"},
        {"resets", [](Peer& peer) { peer.read(1), peer.reset(); }, "connected error"},
    };
    for (const auto& one : cases) {
        TcpServer server(one.script);
        auto socket = make<TcpSocket>();
        auto diary = make<Diary>(socket);
        diary->actAt = TcpSocket::CONNECTED;
        diary->act = [&] { socket->write(bytesOf("x")); };
        socket->connect("127.0.0.1", server.port());
        EXPECT_TRUE(waitFor([&] { return diary->ended(); })) << one.what;
        EXPECT_FALSE(socket->connected());
        settle();
        EXPECT_EQ(diary->told, one.events) << one.what;
        bool spoke = diary->told.find("data") != std::string::npos;
        // Nobody took the data, so it must still be readable after the connection has ended.
        EXPECT_EQ(textOf(socket->received()), spoke ? "bye" : "");
    }
}

TEST(TcpSockets, FailToConnectOnce) {
    // The temporary server is gone at the end of this statement, which leaves a port where nobody
    // listens.
    int closedPort = TcpServer([](TcpServer::Peer&) {}).port();
    // Besides refused connections there are arguments that can't work at all: port 0, a port above
    // 65535 and an empty host. They too are told by an event and not by the call.
    for (auto [host, port] : {std::pair("127.0.0.1", closedPort),
                              {"localhost", closedPort},
                              {"127.0.0.1", 0},
                              {"127.0.0.1", 70000},
                              {"", 80}}) {
        auto socket = make<TcpSocket>();
        auto diary = make<Diary>(socket);
        socket->connect(host, port);
        EXPECT_EQ(diary->told, "") << "never inside the call";
        EXPECT_TRUE(waitFor([&] { return diary->ended(); }));
        settle();
        EXPECT_EQ(diary->told, "error") << host << ":" << port;
    }
}

TEST(TcpSockets, GiveUpAtTheTimeLimit) {
    Clock::makeVirtual();
    DeadEnd dead;
    auto socket = make<TcpSocket>();
    auto diary = make<Diary>(socket);
    socket->connect("127.0.0.1", dead.port, 5000);
    settle();
    // One millisecond short of the limit nothing may be told; the next one brings the error.
    pass(4999);
    EXPECT_EQ(diary->told, "");
    pass(1);
    settle();
    EXPECT_EQ(diary->told, "error") << diary->reason;
}

TEST(TcpSockets, TryTheNextAddressWhenOneDoesNotAnswer) {
    Clock::makeVirtual();
    DeadEnd dead;
    std::unique_ptr<TcpServer> server;
    try {
        // Takes the same port on the other loopback address, so "localhost" leads both to the dead
        // end and to a server that answers.
        server = std::make_unique<TcpServer>([](TcpServer::Peer& peer) { peer.stall(); }, "::1", dead.port);
    } catch (const std::exception&) {
        GTEST_SKIP() << "this machine has no second loopback address";
    }
    auto socket = make<TcpSocket>();
    auto diary = make<Diary>(socket);
    socket->connect("localhost", dead.port);
    settle();
    EXPECT_EQ(diary->told, "");
    // The first address is given 250 ms before the next one is tried beside it.
    pass(250);
    EXPECT_TRUE(waitFor([&] { return socket->connected(); }));
    // Long after the success, the attempt that got no answer must not report a failure or a second
    // connection.
    pass(60000);
    EXPECT_EQ(diary->told, "connected");
}

TEST(TcpSockets, MayBeUsedAtWillInsideTheirEvents) {
    TcpServer server([](TcpServer::Peer& peer) { peer.write("hello"); });
    int closedPort = TcpServer([](TcpServer::Peer&) {}).port();
    // Four events times four actions, each with a new socket.
    for (Name at : {TcpSocket::CONNECTED, TcpSocket::DATA, TcpSocket::CLOSED, Event::ERROR})
        for (std::string_view action : {"close", "let go", "connect again", "throw"}) {
            auto socket = make<TcpSocket>();
            auto diary = make<Diary>(socket);
            Weak<TcpSocket> watched(socket);
            bool acted = false;
            std::string before;
            diary->actAt = at;
            diary->act = [&] {
                acted = true;
                before = diary->told;
                if (action == "close") socket->close();
                // This drops the test's reference while the socket is still delivering the event,
                // so the object has to last until that is done.
                if (action == "let go") socket = nullptr;
                if (action == "connect again") socket->connect("127.0.0.1", server.port());
                if (action == "throw") throw Error("a listener's error");
            };
            socket->connect("127.0.0.1", at == Event::ERROR ? closedPort : server.port());
            EXPECT_TRUE(waitFor([&] { return acted; }));
            if (action == "connect again") {
                // The leading space demands an event before this sequence, so the first connection
                // alone can't satisfy it. Acting at CONNECTED, for instance, gives "connected
                // connected data closed".
                EXPECT_TRUE(waitFor([&] { return diary->told.ends_with(" connected data closed"); })) << diary->told;
            }
            settle();
            if (action == "close" || action == "let go") {
                // After closing or letting go, not even the "closed" event may follow.
                EXPECT_EQ(diary->told, before) << at.text() << " " << action;
            }
            // After "let go" both are null, which shows that nothing keeps the socket alive.
            // Otherwise both are the same object.
            EXPECT_EQ(watched.get(), socket.get());
        }
}

TEST(TcpSockets, SendWhatWasWrittenBeforeClosing) {
    std::promise<std::string> heard;
    TcpServer server([&](TcpServer::Peer& peer) { heard.set_value(peer.read(100)); });
    auto socket = make<TcpSocket>();
    auto diary = make<Diary>(socket);
    socket->connect("127.0.0.1", server.port());
    EXPECT_TRUE(waitFor([&] { return socket->connected(); }));
    socket->write(bytesOf("good"));
    socket->write(bytesOf("bye"));
    socket->close();
    // Waiting here doesn't turn the loop, so both pieces have to get out without its help after
    // close().
    EXPECT_EQ(heard.get_future().get(), "goodbye");
    settle();
    // Closing from this side isn't told as an event.
    EXPECT_EQ(diary->told, "connected");
}

TEST(TcpSockets, HearTheLastWordsOfAPeerThatTheyCannotAnswer) {
    std::promise<void> gone;
    TcpServer server([&](TcpServer::Peer& peer) {
        peer.read(1);
        peer.write("kicked");
        peer.reset();
        gone.set_value();
    });
    auto socket = make<TcpSocket>();
    auto diary = make<Diary>(socket);
    socket->connect("127.0.0.1", server.port());
    EXPECT_TRUE(waitFor([&] { return socket->connected(); }));
    socket->write(bytesOf("x"));
    socket->flush();
    // The loop doesn't turn until the writes below are done. The connection is therefore already
    // broken while "kicked" hasn't been reported yet.
    gone.get_future().wait();
    for (int i = 0; i < 3; ++i) {
        socket->write(bytesOf("are you there?"));
        socket->flush();
    }
    // Writing to the broken connection must not raise an event inside write() or flush().
    EXPECT_EQ(diary->told, "connected");
    EXPECT_TRUE(waitFor([&] { return diary->ended(); }));
    settle();
    EXPECT_EQ(textOf(socket->received()), "kicked");
    // Whether the end counts as a close or as an error is left open; what matters is that the data
    // comes before it.
    EXPECT_TRUE(diary->told == "connected data closed" || diary->told == "connected data error") << diary->told;
}

namespace {

// One exchange from its start to its end, and whatever would come after.
struct Exchange {
    explicit Exchange(const std::string& address, HttpRequest::Options options = {}) {
        request->load(address, std::move(options));
        EXPECT_EQ(diary->told, "") << "never inside the call";
        EXPECT_TRUE(waitFor([&] { return diary->ended(); })) << address;
        EXPECT_FALSE(request->busy());
        settle();
    }
    // Declared before the diary, which is built from it. Both exist before the constructor's body
    // runs, so the diary hears the load from its first event.
    Ref<HttpRequest> request = make<HttpRequest>();
    Ref<Diary> diary = make<Diary>(request);
};

}  // namespace

TEST(HttpRequests, GetAndPost) {
    test::TemporaryFolder folder;
    files::write(folder / "地图 1.bin", bytesOf("0123456789"));
    HttpServer server(folder.path);
    // Sends back the method, the body and a decoded query value, so one answer shows that all
    // three arrived.
    server.on("/form", [](const HttpServer::Request& request) {
        return HttpServer::Reply{.body = request.method + " " + request.body + " " + request.query.at("名"),
                                 .headers = {{"X-Answer", "yes"}}};
    });
    server.put("/old", {.status = 302, .headers = {{"Location", "/%E5%9C%B0%E5%9B%BE%201.bin"}}});

    // The address holds a space and characters outside ASCII, as a user would write it, so the
    // request has to encode it itself.
    Exchange whole(server.address("/地图 1.bin"), {.fresh = true});
    EXPECT_EQ(whole.diary->told, "status progress complete");
    EXPECT_EQ(whole.request->status(), 200);
    EXPECT_EQ(whole.request->text(), "0123456789");
    EXPECT_EQ(server.requests().back().headers["Cache-Control"], "no-cache");

    // Both ends of a range are included, so 2-4 means three bytes.
    Exchange range(server.address("/地图 1.bin"), {.headers = {{"Range", "bytes=2-4"}}});
    EXPECT_EQ(range.request->status(), 206);
    EXPECT_EQ(range.request->text(), "234");

    Exchange moved(server.address("/old"));
    // The 302 on the way isn't told: there is a single "status", and it belongs to the final
    // answer.
    EXPECT_EQ(moved.diary->told, "status progress complete");
    EXPECT_EQ(moved.request->status(), 200);
    EXPECT_EQ(moved.request->text(), "0123456789");

    std::string large(3 << 20, 'x');
    // Encoded, the & becomes %26; left as it is, it would cut the value after "a".
    Exchange post(server.address("/form?" + encodeQuery("名") + "=" + encodeQuery("a&b 云")),
                  {.method = "POST",
                   .headers = {{"Content-Type", "application/octet-stream"}},
                   .body = Bytes(large.begin(), large.end())});
    EXPECT_TRUE(post.request->text() == "POST " + large + " a&b 云");
    // The server wrote "X-Answer", so header names must be found whatever their case.
    EXPECT_EQ(post.request->header("x-answer"), "yes");

    std::vector<HttpServer::Request> seen = server.requests();
    for (const auto& request : seen) EXPECT_EQ(request.connection, seen[0].connection) << "connections are used again";
}

TEST(HttpRequests, FailOnce) {
    HttpServer server;
    server.put("/gone", {.status = 404, .body = "not here"});
    server.put("/cut", {.body = std::string(1000, 'x'), .cutAt = 500});
    server.put("/large", {.body = std::string(1000, 'x')});
    server.put("/to-file", {.status = 302, .headers = {{"Location", "file:///etc/hostname"}}});
    server.put("/round", {.status = 302, .headers = {{"Location", "/round"}}});
    // Four peers that break the protocol at different points: one sends no HTTP, one closes
    // without an answer, one never ends its body and one stops within the headers.
    TcpServer garbage([](TcpServer::Peer& peer) { peer.write("\x16\x03 what is this?\r\n\r\n"); });
    TcpServer silent([](TcpServer::Peer& peer) { peer.readTo("\r\n\r\n"); });
    TcpServer endless([](TcpServer::Peer& peer) {
        peer.readTo("\r\n\r\n");
        // Without a Content-Length the size isn't known beforehand, so the limit has to be applied
        // to the bytes as they arrive.
        peer.write("HTTP/1.1 200 OK\r\n\r\n" + std::string(5000, 'x'));
        peer.stall();
    });
    TcpServer torn([](TcpServer::Peer& peer) {
        peer.readTo("\r\n\r\n");
        peer.write("HTTP/1.1 200 OK\r\nContent-Type: text/plain\r\n");
    });
    auto addressOf = [](const TcpServer& peer) { return "http://127.0.0.1:" + std::to_string(peer.port()) + "/"; };
    std::string closed = addressOf(TcpServer([](TcpServer::Peer&) {}));

    // The expected code is the HTTP status once an answer's headers are complete, even if the body
    // then fails. It is 0 where there was no such answer or the request was refused, and the
    // system's error number for a file that can't be opened.
    const struct {
        std::string address;
        int code;
        HttpRequest::Options options = {};
    } cases[] = {
        {server.address("/gone?token=secret"), 404},
        {server.address("/cut"), 200},
        {server.address("/large"), 200, {.sizeLimit = 999}},
        {addressOf(endless), 200, {.sizeLimit = 999}},
        {server.address("/to-file"), 0},
        {server.address("/round"), 0},
        {server.address("/large"), 0, {.method = "TRACE"}},
        {server.address("/large"), 0, {.headers = {{"X", "a\r\nY: b"}}}},
        {addressOf(garbage), 0},
        {addressOf(silent), 0},
        {addressOf(torn), 0},
        {closed, 0},
        {"http://", 0},
        {"ftp://127.0.0.1/a", 0},
        {"gopher://127.0.0.1/a", 0},
        {"no address", 0},
        {"", 0},
        {"file:///no/such/file", ENOENT},
        {"file:///etc/passwd", 0, {.sizeLimit = 3}},
    };
    for (const auto& one : cases) {
        Exchange exchange(one.address, one.options);
        EXPECT_TRUE(exchange.diary->told.ends_with("error")) << one.address << ": " << exchange.diary->told;
        // The first "error" must also be the last word: in "status progress error" it stands at
        // 16, which is 21 - 5.
        EXPECT_EQ(exchange.diary->told.find("error"), exchange.diary->told.size() - 5) << one.address;
        EXPECT_EQ(exchange.diary->code, one.code) << one.address << ": " << exchange.diary->reason;
        // The first address carries a value in its query that must not turn up in the error text.
        EXPECT_EQ(exchange.diary->reason.find("secret"), std::string::npos);
    }
    // Although a 404 counts as an error, the body sent with it stays readable.
    Exchange gone(server.address("/gone"));
    EXPECT_EQ(gone.request->text(), "not here");
}

TEST(HttpRequests, TryAgainWhenAKeptConnectionWasReset) {
    std::atomic<int> connections = 0;
    TcpServer server([&](TcpServer::Peer& peer) {
        // The first connection answers once, waits for a second request and then resets instead of
        // answering. Any later one gives its answer and closes.
        const bool first = ++connections == 1;
        peer.readTo("\r\n\r\n");
        peer.write("HTTP/1.1 200 OK\r\nContent-Length: 2\r\n\r\nhi");
        if (!first) return;
        peer.readTo("\r\n\r\n");
        peer.reset();
    });
    const std::string address = "http://127.0.0.1:" + std::to_string(server.port()) + "/";
    for (int i = 0; i < 2; ++i) {
        Exchange exchange(address);
        EXPECT_EQ(exchange.request->text(), "hi") << exchange.diary->reason;
    }
    // The second exchange met the reset and got its answer over a new connection, without its user
    // hearing of an error.
    EXPECT_EQ(connections, 2);
}

TEST(HttpRequests, SleepIsNotTheServersSilence) {
    Clock::makeVirtual();
    HttpServer server;
    server.put("/slow", {.body = std::string(100, 'x'), .stallAt = 40});
    auto request = make<HttpRequest>();
    auto diary = make<Diary>(request);
    request->load(server.address("/slow"));
    EXPECT_TRUE(waitFor([&] { return request->bytes().size() == 40; }));
    // Frames may be slow, and in a pocket there are none.
    for (double frame : {4000, 4000, 4000, 4000, 40000, 4000, 4000, 4000, 4000, 4000, 4000, 4000}) pass(frame);
    settle();
    EXPECT_EQ(diary->told, "status progress");
    pass(4000);
    settle();
    EXPECT_EQ(diary->told, "status progress error");
}

TEST(HttpRequests, FailWhenTheServerStalls) {
    Clock::makeVirtual();
    HttpServer server;
    server.put("/slow", {.body = std::string(100, 'x'), .stallAt = 40});
    // The same stall twice: once the server goes on just before the limit, once the last
    // millisecond passes.
    for (bool resumes : {true, false}) {
        auto request = make<HttpRequest>();
        auto diary = make<Diary>(request);
        double size = 0;
        request->listen(ProgressEvent::PROGRESS, {request.get(), "size", [&](Event& event) {
                                                      size = dynamic_cast<ProgressEvent&>(event).total;
                                                  }});
        request->load(server.address("/slow"), {.stallLimit = 1000});
        EXPECT_TRUE(waitFor([&] { return request->bytes().size() == 40; }));
        settle();
        // The total comes from the answer's headers, so it is known though only 40 bytes have
        // arrived.
        EXPECT_EQ(size, 100);
        pass(999);
        settle();
        EXPECT_EQ(diary->told, "status progress");
        if (resumes)
            server.resume();
        else
            pass(1);
        EXPECT_TRUE(waitFor([&] { return diary->ended(); }));
        // Once a request has ended, its stall limit must not strike any more.
        pass(5000);
        settle();
        EXPECT_EQ(diary->told, resumes ? "status progress complete" : "status progress error");
    }
}

TEST(HttpRequests, MayBeUsedAtWillInsideTheirEvents) {
    HttpServer server;
    server.put("/a", {.body = std::string(300000, 'x')});
    for (Name at : {HttpRequest::STATUS, ProgressEvent::PROGRESS, Event::COMPLETE, Event::ERROR})
        for (std::string_view action : {"close", "let go", "load again", "throw"}) {
            auto request = make<HttpRequest>();
            auto diary = make<Diary>(request);
            Weak<HttpRequest> watched(request);
            std::string before;
            diary->actAt = at;
            diary->act = [&] {
                before = diary->told;
                if (action == "close") request->close();
                // Unlike a socket, a running request lives on without an owner, so letting go of
                // it takes a close() as well.
                if (action == "let go") request->close(), request = nullptr;
                if (action == "load again") request->load(server.address("/a"));
                if (action == "throw") throw Error("a listener's error");
            };
            request->load(server.address(at == Event::ERROR ? "/none" : "/a"));
            // At least one event name is in the diary when the action runs, so a filled `before`
            // means that it has run.
            EXPECT_TRUE(waitFor([&] { return !before.empty(); }));
            if (action == "load again" || action == "throw") {
                EXPECT_TRUE(waitFor([&] { return !request->busy(); }));
                // A new load completes from within any event, even from an error. A listener that
                // throws doesn't stop the request, which still completes unless the event was the
                // error itself.
                EXPECT_EQ(diary->told.ends_with("complete"), action == "load again" || at != Event::ERROR);
            }
            settle();
            if (action == "close" || action == "let go") {
                // Whatever was still on its way at that moment must stay untold.
                EXPECT_EQ(diary->told, before) << at.text() << " " << action;
            }
            EXPECT_EQ(watched.get(), request.get());
        }
}

TEST(HttpRequests, RunAtTheSameTimeAndEndWithoutAnOwner) {
    HttpServer server;
    server.on("/late", [&](const HttpServer::Request&) {
        // Holds this answer back until resume(), so "/soon" has to overtake it though it was asked
        // for second.
        server.wait();
        return HttpServer::Reply{.body = "late"};
    });
    server.put("/soon", {.body = "soon"});
    auto listener = make<EventDispatcher>();
    std::string order;
    for (const char* path : {"/late", "/soon"}) {
        // The only reference ends with each turn of the loop. The request has to keep itself until
        // its end, and the listener reaches it through the event.
        auto request = make<HttpRequest>();
        request->listen(Event::COMPLETE, {listener.get(), "done",
                                          [&](Event& event) { order += event.targetAs<HttpRequest>()->text() + " "; }});
        request->load(server.address(path));
    }
    EXPECT_TRUE(waitFor([&] { return !order.empty(); }));
    EXPECT_EQ(order, "soon ");
    server.resume();
    EXPECT_TRUE(waitFor([&] { return order == "soon late "; }));
}

TEST(HttpRequests, ReadLocalFiles) {
    test::TemporaryFolder folder;
    files::setFolders(folder.path, folder / "documents");
    files::write(folder / "云.txt", bytesOf("local"));
    // The same file by its full address and by an app:/ address, which is looked up in the first
    // of the two folders set above.
    for (const std::string& address : {files::addressOf(folder / "云.txt"), std::string("app:/云.txt")}) {
        Exchange exchange(address);
        // A file has no HTTP status, so "status" is missing here.
        EXPECT_EQ(exchange.diary->told, "progress complete") << exchange.diary->reason;
        EXPECT_EQ(exchange.request->text(), "local");
    }
}

TEST(HttpRequests, RefuseServersThatCannotProveWhoTheyAre) {
    std::unique_ptr<EVP_PKEY, void (*)(EVP_PKEY*)> key(EVP_EC_gen("P-256"), EVP_PKEY_free);
    std::unique_ptr<X509, void (*)(X509*)> certificate(X509_new(), X509_free);
    X509_gmtime_adj(X509_getm_notBefore(certificate.get()), 0);
    X509_gmtime_adj(X509_getm_notAfter(certificate.get()), 3600);
    X509_NAME* name = X509_get_subject_name(certificate.get());
    X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const uint8_t*>("localhost"), -1, -1, 0);
    // Issuer and subject are the same and the certificate is signed with its own key. Its name
    // fits the host and it is valid for an hour from now, so what it lacks is an authority to
    // vouch for it.
    X509_set_issuer_name(certificate.get(), name);
    X509_set_pubkey(certificate.get(), key.get());
    ASSERT_GT(X509_sign(certificate.get(), key.get(), EVP_sha256()), 0);

    httplib::SSLServer server(certificate.get(), key.get());
    // Set in a thread of the server and read by the test, hence atomic.
    std::atomic<bool> asked = false;
    server.Get(".*", [&](const httplib::Request&, httplib::Response&) { asked = true; });
    // Binding before the thread starts makes the port known here.
    int port = server.bind_to_any_port("127.0.0.1");
    std::thread thread([&] { server.listen_after_bind(); });
    Exchange exchange("https://localhost:" + std::to_string(port) + "/");
    EXPECT_EQ(exchange.diary->told, "error");
    EXPECT_NE(exchange.diary->reason.find("certificate"), std::string::npos) << exchange.diary->reason;
    // The connection has to be given up during the handshake, before a request is sent.
    EXPECT_FALSE(asked);
    server.stop();
    // A thread that is destroyed without being joined would end the program.
    thread.join();
}

TEST(Queries, AreEncoded) {
    // A space becomes %20 rather than +, the character outside ASCII becomes its three UTF-8
    // bytes, and ~ stays as it is.
    EXPECT_EQ(encodeQuery("a b&c=云~"), "a%20b%26c%3D%E4%BA%91~");
    // Decoding accepts more than encoding produces: + for a space and hex digits in lower case. A
    // % without two hex digits after it, as in %zz or at the end, is kept as it stands.
    EXPECT_EQ(decodeQuery("a+b%26c%3d%E4%BA%91%2B%zz%4"), "a b&c=云+%zz%4");
}
