#pragma once
#include <unordered_map>
#include <vector>

#include "game/world/map/IMap.h"
#include "game/zip/ZipBuffer.h"
#include "stage/display/Bitmap.h"

namespace game {

class BulkItemEvent;
class BulkLoader;
class LoadingItem;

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
    static constexpr int usualPieceSide = 512;

    struct Source {
        std::string datPath, imagePath;
        int flags = 0;
        bool single() const { return flags & FLAG_SINGLE_PIECE; }
        bool zipped() const { return !single() && flags & FLAG_ZIP_PIECES; }
    };
    // What has arrived of a scene that is being loaded; the shown one stays as it is meanwhile.
    struct Arrival {
        Source source;
        Ref<Image> thumbnail, firstPiece;
        Ref<ZipBuffer> archive;
    };
    // A place of the picture that can be in view: where it is shown, and its piece, counted from the top
    // left one.
    struct Place {
        int slot, piece;
    };

    // TileMapLoading.cpp
    void fetch(const std::string& path, const std::string& id);
    void onLoaded(BulkItemEvent& event);
    void onFailed(BulkItemEvent& event);
    void takeFile(LoadingItem& item);
    void onGridRead(const std::string& error);
    void completeIfDone();
    void complete();
    void fail(const std::string& text);
    void stopLoading();
    void showAgain();

    // TileMap.cpp
    double canvasWidth() const { return givenWidth_ / scale_; }
    double canvasHeight() const { return givenHeight_ / scale_; }
    void layOut();
    void planWindow();
    void showPieces();
    void hideCoveredThumbnail();
    void frameScript();
    void loadPiece(int piece);
    void takePiece(int piece, const Ref<Image>& image);
    void forgetFarPieces();

    Ref<PathInfo> pathInfo_;
    Ref<BulkLoader> loader_;
    Source source_;
    std::unique_ptr<Arrival> arrival_;  // only while a scene is being loaded
    bool complete_ = false;             // the grid and the pictures are those of the source

    Ref<Image> thumbnail_;
    double thumbnailScale_ = 1;
    Ref<ZipBuffer> archive_;
    int image_ = 0;
    std::unordered_map<int, Ref<Image>> pieces_;  // by number, row after row
    int pieceWidth_ = usualPieceSide, pieceHeight_ = usualPieceSide;
    int columns_ = 0, rows_ = 0;  // of all pieces
    int topLeft_ = 0;             // the piece in the corner of the view

    Ref<Container> container_;  // moves by less than a piece; the rest is done by showing other pieces
    Ref<Bitmap> thumbnailView_;
    std::vector<Ref<Bitmap>> slots_;
    int slotColumns_ = 0, slotRows_ = 0;
    std::vector<Place> window_;  // from its centre outward
    size_t nextPlace_ = 0;       // the first of them whose piece has not been looked after
    std::vector<int> inFlight_;
    bool tooManyPieces_ = false;

    Point displayOffset_;
    int viewX_ = 0, viewY_ = 0;
    int givenWidth_ = 0, givenHeight_ = 0;  // the canvas in screen pixels
    double scale_ = 1;
    const int keepPiecesLevel_ = cfg_keepPiecesLevel;
};

}  // namespace game
