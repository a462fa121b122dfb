/*
 * Draws each chosen frame of a figure once, keeps the drawings with their shadows, and only then
 * lays them out on one sheet. The first pass also measures, for each action, the room that holds
 * its largest frame. The sheet's size and the place of each cell follow from these rooms, so
 * nothing can be copied before all is drawn.
 */
#include "Proof.h"

#include <algorithm>

#include "Ink.h"
#include "stage/files/Files.h"

namespace drawing {

using namespace stage;

void drawProof(const Figure& figure, const std::vector<int>& actions, const std::string& path) {
    struct Cell {
        Drawing figure, shadow;
        int column, row;
    };
    std::vector<Cell> cells;
    std::vector<Rect> rooms;
    std::vector<int> columns;
    int row = 0;
    Model model;
    for (const Motion& motion : figure.motions()) {
        // Skipped before `row` counts, so a row stays the index of its own room and column count.
        if (!actions.empty() && std::find(actions.begin(), actions.end(), motion.action) == actions.end()) continue;
        int column = 0;
        Rect& room = rooms.emplace_back();
        for (int direction = 1; direction <= 5; ++direction)
            for (int i = 0; i < motion.frames; ++i) {
                View view{.turn = float(direction - 1) * 45};
                model.clear();
                figure.pose(model, motion.action, float(i) / float(motion.frames));
                Cell cell{ink(model, view), shadow(model, view), column++, row};
                for (const Drawing* drawn : {&cell.figure, &cell.shadow}) {
                    Rect seen = drawn->image->visibleBounds();
                    // Measured from the ground point, not the image's corner, so that frames of
                    // different sizes stand on one spot.
                    room = room.united({seen.x - drawn->ground.x, seen.y - drawn->ground.y, seen.width, seen.height});
                }
                cells.push_back(cell);
            }
        columns.push_back(column);
        ++row;
    }
    double width = 0, height = 0;
    for (size_t i = 0; i < rooms.size(); ++i) {
        width = std::max(width, rooms[i].width * columns[i]);
        height += rooms[i].height;
    }
    Ref<Image> sheet = make<Image>(int(width), int(height), 0xff8fb078);
    for (const Cell& cell : cells) {
        const Rect& room = rooms[size_t(cell.row)];
        double top = 0;
        for (int i = 0; i < cell.row; ++i) top += rooms[size_t(i)].height;
        // Shadows first, to lie under the figure.
        for (const Drawing* drawn : {&cell.shadow, &cell.figure})
            sheet->copyFrom(*drawn->image, drawn->image->rect(),
                            {cell.column * room.width - room.x - drawn->ground.x, top - room.y - drawn->ground.y},
                            true);
    }
    files::write(path, sheet->encodePng());
}

}  // namespace drawing
