#pragma once
#include "core/SocketClient.h"
#include "stage/base/Single.h"

namespace core {

// Connects to the game servers, logs the chosen role in and keeps the player connected.
//
// A login runs over two servers. The entry server checks the login key, lists the roles and redirects
// the chosen one to a line server, on which the game is played. While the line is being set up it has a
// client of its own; with the line's first things message its connection moves into the main client, so
// that every listener stays where it is. The same redirect during play moves the player to another line.
class GameLine : public Object, public Single<GameLine> {
public:
    // The one client through which every request is sent and every listener registered.
    SocketClient& client() const { return *iSocketClient; }
    // The role panel starts by itself the role that the server lists as online.
    bool iCanAutoLogin = false;

    void setServer(const std::string& host, int port);
    void connectEntry();
    void loginEnty();
    void sendWelcome();
    void sendChangeRole();
    // Gives the line up and enters the game anew.
    void startOver();
    void sendRemoveRole(const std::string& id, const std::string& password = "");
    // The game will go on over another line, whatever becomes of this one.
    bool lineOpening() const;

protected:
    void onMade() override;

private:
    friend class Single<GameLine>;
    enum QuitType { QUIT_DEFAULT = 0, QUIT_CHANGE_ROLE = 2 };

    void onDisconnected(XDataEvent& event);
    void onLoginResult(XDataEvent& event);
    void onRemoveResult(XDataEvent& event);
    void onRedirect(XDataEvent& event);

    void onLineConnected();
    void onLineDisconnected();
    void onLineRoles();
    void onLineThings(XDataEvent& event);
    void onLineRefused(XDataEvent& event);

    void lineFailed(const std::string& text);
    void connectionLost();
    void leavePlay();
    void retry();
    void askToRetry(const std::string& text, std::function<void()> answer);

    Ref<SocketClient> iSocketClient, iLineSocketClient;
    std::string iEntryHost;
    SocketConnection::Ports iEntryPorts;
    Ref<Record> iEnterData;  // the ticket for the line server
    QuitType iQuitType = QUIT_DEFAULT;
    bool playing_ = false;  // the main client holds a line
};

}  // namespace core
