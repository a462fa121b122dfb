#pragma once
#include "game/world/map/MapBase.h"

namespace game {

class BulkItemEvent;
class BulkLoader;
class JtBitmap;
class PlaySettings;

// A map whose picture is one animation: that of a floating scene.
class AniMap : public MapBase {
public:
    AniMap();
    ~AniMap() override;

    void create(bool floating) override;
    void dispose() override;
    // Grid and picture arrive independently: PATH_READY or IO_ERROR, and IMAGE_READY.
    void load(const std::string& datPath, const std::string& imagePath, int flags = 0) override;
    Ref<Image> createThumbnail(double scale, Point& offset) override;

    Ref<JtBitmap> iAnimation;
    Ref<PlaySettings> iPlaySettings;

protected:
    void onMade() override;

private:
    void onGridLoaded(BulkItemEvent& event);
    void onGridFailed(BulkItemEvent& event);
    void fail(const std::string& id, const std::string& error);
    void stopGrid();
    void tellPathReady();
    void frameScript();

    Ref<BulkLoader> loader_;
    bool imageReady_ = false;
};

}  // namespace game
