/*
 * A thing for tests that counts what the world does to it. Its flags steer it from outside:
 * underPointer answers the hover test, and breaks makes its disposal fail.
 */
#pragma once
#include "game/world/thing/Thing.h"
#include "stage/display/Sprite.h"

namespace test {

// The simplest thing: a square of 20 pixels around its place.
class Post : public game::Thing {
public:
    bool underPointer = false, breaks = false;
    int timesHovered = 0, timesLeft = 0, timesSeen = 0;

    bool hoverTest() override { return underPointer; }
    void rollOverHandler() override { ++timesHovered; }
    void rollOutHandler() override { ++timesLeft; }

protected:
    void onMade() override {
        auto body = stage::make<stage::Sprite>();
        body->graphics().fill(0x808080).rect(-10, -10, 20, 20);
        listenForHover(*body);
        add(body);
    }
    // Flags and counts start afresh here, so a test must set the flags after the creation.
    void onCreate() override {
        setOutline({-10, -10, 20, 20});
        underPointer = breaks = false;
        timesHovered = timesLeft = timesSeen = 0;
    }
    void onDispose() override {
        // Thrown before leaveWorld(), so a disposal that fails never gets to that call.
        if (breaks) throw stage::Error("will not go");
        leaveWorld();
    }
    void onEnterView() override { ++timesSeen; }
};

}  // namespace test
