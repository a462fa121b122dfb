#pragma once
#include "stage/base/Bytes.h"

struct uv_tcp_s;

// What all practice servers stand on. They run on the program's own loop, so a test of client and server is one
// deterministic run.
namespace practice {

using namespace stage;

// How a server fails on request, at the next question of a kind: it refuses, says nothing at all, or says nonsense.
enum class Fault { refuse, stall, babble };

// One client of a server, from its connection to its end.
class Connection : public Object {
public:
    void close();
    bool open() const { return handle_; }

protected:
    ~Connection() override;
    void write(Bytes bytes);
    // The same, some milliseconds later; `last` ends the connection with it.
    void writeLate(double delay, Bytes bytes, bool last);
    virtual void receive(ByteView bytes) = 0;
    // From here on it can be written to.
    virtual void onOpened() {}
    // The client has ended it; not called when this side has.
    virtual void onLeft() {}
    virtual void onClosed() {}

private:
    friend class Listener;
    uv_tcp_s* handle_ = nullptr;
    Ref<Connection> alive_;  // while it is open
};

// Takes connections on loopback.
class Listener : public Object {
public:
    // Port 0 takes a free one.
    explicit Listener(int port = 0) : port_(port) {}
    int port() const { return port_; }

protected:
    ~Listener() override;
    void onMade() override;
    // Somebody for the next client; null turns him away.
    virtual Ref<Connection> admit() = 0;

private:
    void accept();

    int port_;
    uv_tcp_s* handle_ = nullptr;
};

}  // namespace practice
