/*
 * Turns messages into frames and the incoming bytes back into requests. A frame is two bytes of
 * length, two of command and the body, high byte first. Bytes gather in received_ until a frame is
 * whole, which then goes to the server; what is sent, plain or as JSON, ends up in send. The
 * server is looked up at each use, and without one a request goes unanswered.
 */
#include "practice/server/Session.h"

#include "core/CsKeys.h"
#include "practice/server/GameServer.h"
#include "stage/loop/Loop.h"

namespace practice {

using core::CsKeys;

void Session::send(int command, const Packet& body) {
    constexpr size_t headerSize = 4;
    size_t length = body.bytes().size() + headerSize;
    // The length counts the header too, so a body can have at most 65531 bytes.
    if (length > 0xFFFF) throw Error("a practice message is too long for a frame");
    Bytes frame = {static_cast<uint8_t>(length >> 8), static_cast<uint8_t>(length), static_cast<uint8_t>(command >> 8),
                   static_cast<uint8_t>(command)};
    frame.insert(frame.end(), body.bytes().begin(), body.bytes().end());

    // The frame waits for the next send, which puts it behind its own, so the two arrive in
    // reverse order.
    if (std::exchange(faults.swapNext, false)) {
        heldBack_ = std::move(frame);
        return;
    }
    frame.insert(frame.end(), heldBack_.begin(), heldBack_.end());
    heldBack_.clear();
    bool cut = faults.cutNextAfter >= 0;
    // Reading the limit sets it back to -1, so only one write is cut. It counts over both frames
    // when one was held back.
    if (cut) frame.resize(std::min(frame.size(), static_cast<size_t>(std::exchange(faults.cutNextAfter, -1))));
    // A late write is handed `cut`, since closing here would come before its bytes.
    if (faults.delay > 0) return writeLate(faults.delay, std::move(frame), cut);
    write(std::move(frame));
    if (cut) close();
}

void Session::sendJson(int command, const Value& body) {
    Packet packet;
    const GameServer* server = server_.get();
    packet.writeJSON(server && server->retell ? server->retell(body) : body);
    send(command, packet);
}

void Session::result(int request, int code, const std::string& message) {
    // Once set, this stays set through later successes.
    refused |= code != 0;
    Packet packet;
    packet.writeShort(request);
    packet.writeByte(code);
    packet.writeString(message);
    send(CsKeys::ACMD_RET, packet);
}

void Session::result(int request, int code, const std::string& message, const Ref<Record>& more) {
    refused |= code != 0;
    // Written into the caller's own record, which has these three fields afterwards.
    more->set("rcmd", request);
    more->set("code", code);
    more->set("msg", message);
    sendJson(CsKeys::ACMD_RET_EXT, more);
}

void Session::onOpened() {
    if (GameServer* server = server_.get(); server && server->greet) server->greet(*this);
}

void Session::onLeft() {
    if (GameServer* server = server_.get(); server && server->left) server->left(*this);
}

void Session::onClosed() {
    if (GameServer* server = server_.get()) std::erase(server->sessions_, Ref<Session>(this));
}

void Session::receive(ByteView bytes) {
    constexpr size_t headerSize = 4;
    received_.insert(received_.end(), bytes.begin(), bytes.end());
    size_t position = 0;
    // Asked again for each frame, because an answer may have closed the session.
    while (open() && received_.size() - position >= headerSize) {
        const uint8_t* start = received_.data() + position;
        size_t length = static_cast<size_t>(start[0] << 8 | start[1]);
        // A length below 4 can't even hold the header, and a 0 would keep this loop at the same
        // place for ever.
        if (length < headerSize) return close();
        if (received_.size() - position < length) break;
        frame.assign(start, start + length);
        request_.assign({start + headerSize, length - headerSize});
        position += length;
        const int command = start[2] << 8 | start[3];
        // A request that can't be read is passed over.
        if (GameServer* server = server_.get()) Loop::inst().guard([&] { server->answer(*this, command, request_); });
    }
    // Only whole frames are taken out; the beginning of the next one waits for more bytes.
    received_.erase(received_.begin(),
                    received_.begin() + static_cast<ptrdiff_t>(std::min(position, received_.size())));
}

}  // namespace practice
