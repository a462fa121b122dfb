#include "practice/server/Session.h"

#include <uv.h>

#include "core/CsKeys.h"
#include "stage/loop/SystemTimer.h"

namespace practice {

using core::CsKeys;

void Session::send(int command, const Packet& body) {
    constexpr size_t headerSize = 4;
    size_t length = body.bytes().size() + headerSize;
    if (length > 0xFFFF) throw Error("a practice message is too long for a frame");
    Bytes frame = {static_cast<uint8_t>(length >> 8), static_cast<uint8_t>(length), static_cast<uint8_t>(command >> 8),
                   static_cast<uint8_t>(command)};
    frame.insert(frame.end(), body.bytes().begin(), body.bytes().end());

    if (std::exchange(faults.swapNext, false)) {
        heldBack_ = std::move(frame);
        return;
    }
    frame.insert(frame.end(), heldBack_.begin(), heldBack_.end());
    heldBack_.clear();
    bool cut = faults.cutNextAfter >= 0;
    if (cut) frame.resize(std::min(frame.size(), static_cast<size_t>(std::exchange(faults.cutNextAfter, -1))));
    if (faults.delay <= 0) {
        write(std::move(frame));
        if (cut) close();
        return;
    }
    auto timer = std::make_shared<Ref<SystemTimer>>();
    *timer = make<SystemTimer>(faults.delay, Delegate<void()>(this, "late", [this, timer, frame, cut] {
                                   (*timer)->stop();
                                   *timer = nullptr;
                                   write(frame);
                                   if (cut) close();
                               }));
    (*timer)->start();
}

void Session::write(Bytes bytes) {
    if (!handle_ || bytes.empty()) return;
    struct Writing {
        uv_write_t request;
        Bytes bytes;
    };
    auto* writing = new Writing{{}, std::move(bytes)};
    writing->request.data = writing;
    uv_buf_t buffer = uv_buf_init(reinterpret_cast<char*>(writing->bytes.data()), unsigned(writing->bytes.size()));
    uv_write(&writing->request, reinterpret_cast<uv_stream_t*>(handle_), &buffer, 1,
             [](uv_write_t* request, int) { delete static_cast<Writing*>(request->data); });
}

void Session::sendJson(int command, const Value& body) {
    Packet packet;
    packet.writeJSON(body);
    send(command, packet);
}

void Session::result(int request, int code, const std::string& message) {
    Packet packet;
    packet.writeShort(request);
    packet.writeByte(code);
    packet.writeString(message);
    send(CsKeys::ACMD_RET, packet);
}

}  // namespace practice
