#pragma once
#include <optional>
#include <string>
#include <vector>

#include "core/CsKeys.h"
#include "core/SocketConnection.h"
#include "core/XDataEvent.h"
#include "core/ports/MainHandlerPort.h"
#include "game/utils/Cell.h"
#include "stage/event/EventDispatcher.h"
#include "stage/loop/SystemTimer.h"

namespace core {

// The server messages with a decoder of their own; all others carry one JSON object.
// clang-format off
#define DECODED_MESSAGES(X) \
    X(ACTIVE) X(ROLES) X(RET) X(RET_EXT) X(REDIRECT) X(CHAT_MSG) X(ALERT) X(UPGRADE) X(SYS_STATUS) \
    X(CHANGE_ATTRS) X(CHANGE_ATTRS2) X(NOTIFY_BETTER_EQUIP) X(CHANGE_EQUIPS) X(THINGS) X(ADD_USER) X(ADD_PET) \
    X(ADD_MOUNT) X(ADD_NPC) X(ADD_ITEM) X(ADD_SCENE) X(REMOVE_USER) X(REMOVE_PET) X(REMOVE_MOUNT) X(REMOVE_NPC) \
    X(REMOVE_ITEM) X(REMOVE_SCENE) X(MOVE_USER) X(MOVE_PET) X(MOVE_MOUNT) X(MOVE_NPC) X(MOVE_SCENE) X(ATTACK) \
    X(SHIFT_USER) X(SHIFT_PET) X(SHIFT_MOUNT) X(SHIFT_NPC) X(SYNC_ROLE) X(MY_ITEMS) X(QUERY_ITEM_COUNT) \
    X(USE_ITEM) X(TASK_STATUS) X(FINISH_TASK) X(TASK_MOVE) X(QUERY_ATTR) X(LIST_USER_ITEMS) X(ADD_OP) \
    X(ADD_EXIT) X(REMOVE_OP) X(REMOVE_EXIT) X(OBTAIN_ITEM) X(TIMER_ALERT) X(SKILL_UPGRADE) X(TANBAO_ADD) \
    X(TANBAO_REMOVE) X(GET_MALL_ITEMS) X(CJ_NOTIFY) X(ADD_GOD) X(REMOVE_GOD) X(FB_QUERY) X(FB_CONFIRM) \
    X(ADD_LINGQI) X(LQC_OVER) X(XYLP_INFO) X(XYLP_TURN) X(DJMS_INFO) X(MAKE_SIGN_PROCS) X(ENTER_ARENA_CONFIRM) \
    X(UPDATE_PSN) X(91_JIJIN_SHOUYU) X(ENTER_QUEUE_INFO) X(SHOW_WINDOW) X(SHOW_EFFECT) X(NOTIFY_INVITE_CLAN) \
    X(ADD_ROBOT_TYPE) X(REMOVE_ROBOT_TYPE) X(VIEW_FIGHTER) X(GET_RANDOM_NAME) X(SIGN_PRIZE)
// clang-format on

// The client end of the game-server protocol. Requests go out with sendRequest. What comes in becomes an
// XDataEvent: a message under its own ACMD_ name, a request's result (`rcmd`, `code`, 0 for success, and
// `msg`) under the request's QCMD_ name. World updates go to the queue of MainHandler instead.
class SocketClient : public EventDispatcher, public SocketConnCallback {
public:
    static const Name CONNECTED, DISCONNECTED;  // the data of DISCONNECTED is the reason
    static const Name SWAPPED;                  // it goes on over the connection of another client
    static const Name RESULT;                   // any request's result, before those hear it who listen to that request

    void addACmdListener(int command, const Listener& listener, bool capture = false, int priority = 0) {
        listen(CsKeys::ACMD_NAMES[command], listener, capture, priority);
    }
    // Who hears results this way also tells them to the player. Those that nobody hears so are told by Asking.
    void addARetListener(int command, const Listener& listener, bool capture = false, int priority = 0) {
        listen(CsKeys::QCMD_NAMES[command], listener, capture, priority);
    }
    void removeACmdListener(int command, const Listener& listener, bool capture = false) {
        unlisten(CsKeys::ACMD_NAMES[command], listener, capture);
    }
    void removeARetListener(int command, const Listener& listener, bool capture = false) {
        unlisten(CsKeys::QCMD_NAMES[command], listener, capture);
    }

    // Delivers at once, or holds a pausable event while the dispatcher is paused.
    void dispatch(Name type, Value data, bool pausable = true);
    // Held events are delivered in their order when it goes on; a new connection, closing and a loss
    // drop them.
    void pauseDispatcher() { dispatcherPaused = true; }
    void continueDispatcher();

    SocketConnection& connection() const { return *iConnection; }
    void connect();
    // No DISCONNECTED follows.
    void close();
    // The two clients exchange their connections; listeners and held events stay.
    void swapConnection(SocketClient& other);

    // Writes exactly the arguments given, by the request's layout; a request on a closed connection is
    // lost without a report.
    template <class... A>
    void sendRequest(int command, const A&... arguments) {
        send(command, std::vector<Value>{Value(arguments)...});
    }
    void send(int command, const std::vector<Value>& arguments);

    enum class Mover { player = 0, pet = 1, mount = 2 };
    // A path of neighbouring cells, the first being where the walk starts.
    void sendMove(Mover kind, const std::vector<game::Cell>& path);
    // The scene is that of a floating one to land on, or empty.
    void sendJump(game::Cell to, const std::string& scene);
    // The indexes serve the log only.
    void sendAttack(int attackerType, int attackerIndex, int targetType, int targetIndex, const std::string& target,
                    const std::string& skill);
    void sendAttack(int attackerType, int attackerIndex, game::Cell target, const std::string& skill);

    void notifyConnected() override;
    void notifyDisconnected(int reason) override;
    void notifyData(int command, Packet& packet) override;

protected:
    void onMade() override;

private:
    using Decoder = void (SocketClient::*)();
    static Decoder decoder(int command);
    void decodeAny();  // a body of one JSON object
#define X(name) void f_ACMD_##name();
    DECODED_MESSAGES(X)
#undef X

    Ref<Record> readThing(const char* idKey);
    void readStatus(Record& thing);
    void readMove(WorldUpdate update, bool quiet);
    void readShift(WorldUpdate update);
    void readRemoval(WorldUpdate update, bool wide = false);
    void readRemovalById(WorldUpdate update);
    void readJsonThing(WorldUpdate update);
    void readChanges(WorldUpdate update, bool texts);
    void queue(WorldUpdate update, MainHandlerPort::Arguments arguments);
    void publish(Value data) { dispatch(curCmdName, std::move(data)); }
    void publishResult(Name request, const Value& result);

    void tell(const Ref<XDataEvent>& event);
    // Calls into the rooms above on account of this message. What fails there is a fault of the game, not of the
    // message: Loop::onError hears of it, and the decoder goes on.
    void handOn(Name message, const std::function<void()>& call);
    void dropHeldEvents();
    void adopt(Ref<SocketConnection> connection);
    void keepAlive();

    Ref<SocketConnection> iConnection;
    Ref<SystemTimer> iTimer;
    Packet iRequest;

    // Of the frame being decoded; without a name between frames.
    Packet* response = nullptr;
    Name curCmdName;
    std::optional<std::string> traceMsg;

    bool dispatcherPaused = false;
    std::vector<Ref<XDataEvent>> cachedEvents;
    int heldPeriod_ = 0;  // counts how often held events were dropped
};

}  // namespace core
