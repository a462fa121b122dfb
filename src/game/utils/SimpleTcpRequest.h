#pragma once
#include <string>

#include "stage/loop/SystemTimer.h"
#include "stage/net/TcpSocket.h"

namespace game {

using namespace stage;

// Sends one text over TCP and takes one answer, which ends with a mark. Ends in one COMPLETE or one ERROR, and in none
// after close(); a server that falls silent ends it, too. It keeps itself alive until then.
class SimpleTcpRequest : public EventDispatcher {
public:
    void send(const std::string& host, int port, const std::string& text, const std::string& endMark);
    void close();
    // The answer with its mark; empty before.
    const std::string& data() const { return data_; }

private:
    void onConnected();
    void onData();
    void onClosed() { fail("server closed"); }
    void onSilence() { fail("the server stopped answering"); }
    void onFailed(ErrorEvent& error) { fail(error.text); }
    void fail(const std::string& text);

    Ref<TcpSocket> socket_;
    Ref<SystemTimer> silence_;
    std::string text_, endMark_, data_;
    Ref<Object> alive_;
};

}  // namespace game
