#pragma once
#include <unordered_map>
#include <vector>

#include "game/world/map/IMap.h"
#include "game/zip/ZipBuffer.h"
#include "stage/display/Bitmap.h"

namespace game {

class BulkLoader;

// The ground of a scene: a picture much larger than the screen, of which only the pieces around the view
// are in memory, the ones nearest to its centre first. Where one is missing, the enlarged thumbnail shows.
//
// TileMapLoading.cpp brings a new scene's files in, TileMap.cpp shows and fetches pieces.
class TileMap : public IMap {
public:
    // One picture for every place; the pieces lie in one archive.
    static constexpr int FLAG_SINGLE_PIECE = 1, FLAG_ZIP_PIECES = 2;
    // How many rows and columns around the view keep their pieces.
    static inline int cfg_keepPiecesLevel = 2;

    TileMap();
    ~TileMap() override;

    Point displayOffset() const override { return displayOffset_; }
    const Ref<PathInfo>& pathInfo() const override { return pathInfo_; }
    void setPathInfo(const Ref<PathInfo>& grid) override { pathInfo_ = grid; }
    void create(bool floating) override;
    void dispose() override;
    void load(const std::string& datPath, const std::string& imagePath, int flags = 0) override;
    void setViewPos(double x, double y) override;
    void setSize(int width, int height) override;
    void setScale(double scale) override;
    Ref<Image> createThumbnail(double scale, Point& offset) override;
    // Shows the pieces of another version of the picture.
    void switchImage(int index) override;

protected:
    void onMade() override;

private:
    struct Source {
        std::string datPath, imagePath;
        int flags = 0;
    };
    // What has arrived of a scene that is being loaded; the shown one stays as it is meanwhile.
    struct Arrival {
        Source source;
        Ref<Image> thumbnail, firstPiece;
        std::unique_ptr<ZipBuffer> archive;
    };

    Ref<PathInfo> pathInfo_;
    Source source_;
    std::unique_ptr<Arrival> arrival_;  // only while a scene is being loaded
    bool complete_ = false;             // the last load brought all that the map needs

    Ref<Image> thumbnail_;
    std::unique_ptr<ZipBuffer> archive_;
    std::unordered_map<int, Ref<Image>> pieces_;
    Ref<BulkLoader> loader_;
    Ref<Container> container_;
    std::vector<Ref<Bitmap>> slots_;
    Point displayOffset_, viewPos_;
    int canvasWidth_ = 0, canvasHeight_ = 0;  // in screen pixels
    double scale_ = 1;
    int image_ = 0;
    const int keepPiecesLevel_ = cfg_keepPiecesLevel;
};

}  // namespace game
