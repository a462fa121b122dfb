// Draws what practice/content describes into the files that the client reads.
#include <filesystem>
#include <iostream>

#include "Skin.h"
#include "content/Scene.h"
#include "content/Tables.h"
#include "effects/Effect.h"
#include "figures/Figure.h"
#include "figures/Portraits.h"
#include "figures/Proof.h"
#include "game/json/JSONrev.h"
#include "icons/Icons.h"
#include "scenes/Floating.h"
#include "scenes/Landscape.h"
#include "scenes/WorldMap.h"
#include "stage/files/Files.h"

using namespace drawing;
using namespace stage;

namespace {

// Printed when the command is unknown or the number of arguments does not fit it.
constexpr const char* help =
    "world_painter figure FIGURE.yaml RESOURCES FOLDER DONE   a figure's or effect's animations; DONE marks the end\n"
    "world_painter proof FIGURE.yaml SHEET.png [ACTION...]    all poses side by side, to look at\n"
    "world_painter skins FIGURE.yaml SKIN                     a person for layouts: SKIN.svg and SKIN_head.svg\n"
    "world_painter icons ICONS.yaml RESOURCES DONE            of items and skills\n"
    "world_painter icon-skins ICONS.yaml FOLDER               the same for layouts: FOLDER/NAME.svg\n"
    "world_painter floating SCENE.yaml MAPS NAME DONE         a floating scene, and where one can stand on it\n"
    "world_painter map LANDS.yaml SKIN                        the map of the world for layouts: SKIN.svg\n"
    "world_painter scene SCENE.yaml MAPS NAME PLACES.json     a scene's picture, where one can walk, who is there\n";

// Paints one scene by day and, if it has one, by night. Both pictures are written with the same
// grid, so where one can walk does not change with the hour.
void paintScene(const std::string& source, const std::string& maps, const std::string& name,
                const std::string& places) {
    Landscape landscape(content::readYaml(std::string(textOf(files::read(source)))));
    Ref<Image> picture = landscape.paint();
    content::PathGrid grid = landscape.grid();
    constexpr int inTheDark = 72;  // there it is enough
    content::writeScene(maps, name, *picture, grid, landscape.isDark() ? inTheDark : content::paintingQuality);
    const Value all = landscape.places(grid);
    // The night picture is optional: without one, no "night" entry is set and no second scene is
    // written.
    if (Ref<Image> night = landscape.paintNight()) {
        const std::string nightName = name + "_night";
        content::writeScene(maps, nightName, *night, grid, inTheDark);
        // Has to happen before the record is encoded below, or the written places would not name
        // the night picture.
        all.record()->set("night", nightName);
    }
    // Written last, so an error while painting leaves this file untouched.
    files::write(places, bytesOf(game::JSONrev::encode(all)));
}

// Throws unless the file holds a record, which is why callers can dereference record() straight
// away.
Value readRecord(const std::string& source) {
    Value value = content::readYaml(std::string(textOf(files::read(source))));
    if (!value.record()) throw Error("the file is empty");
    return value;
}

// The file's name is the animation's, its folder the kind of figure.
void paintFigure(const std::string& source, const std::string& resources, const std::string& folder,
                 const std::string& done) {
    Value figure = readRecord(source);
    // The name without folder and ending: "some/fox.yaml" gives "fox".
    std::string name = std::filesystem::path(source).stem().string();
    // Any folder whose name begins with "effect" goes to the effects. They get one joined path,
    // while figures get its parts.
    if (folder.starts_with("effect"))
        drawEffect(*figure.record(), resources + "/" + folder + "/" + name);
    else
        drawFigure(*figure.record(), resources, folder, name);
    // An empty file whose existence is the message. An exception above skips it, so it is not
    // written for a failed run.
    files::write(done, {});
}

void paintProof(const std::string& source, const std::string& sheet, const std::vector<std::string>& chosen) {
    std::vector<int> actions;
    // Actions are given as numbers; text that does not start with one makes stoi throw, which main
    // reports like other errors.
    for (const std::string& action : chosen) actions.push_back(std::stoi(action));
    // The kind of figure is the folder the file lies in: "content/beast/fox.yaml" gives "beast".
    std::string folder = std::filesystem::path(source).parent_path().filename().string();
    drawProof(*makeFigure(*readRecord(source).record(), folder), actions, sheet);
}

void paintIcons(const std::string& source, const std::string& resources, const std::string& done) {
    drawIcons(*readRecord(source).record(), resources + "/icon");
    files::write(done, {});
}

}  // namespace

// Picks the task by the first argument. Returns 0 when it is done, 1 when it failed and 2 when the
// call itself was wrong.
int main(int count, char** arguments) {
    std::vector<std::string> given(arguments + 1, arguments + count);
    std::string command = given.empty() ? "" : given[0];
    try {
        // `count` includes the program's name and the command, so 6 means four further arguments.
        if (command == "scene" && count == 6) {
            paintScene(given[1], given[2], given[3], given[4]);
        } else if (command == "floating" && count == 6) {
            drawFloating(*readRecord(given[1]).record(), given[2], given[3]);
            files::write(given[4], {});
        } else if (command == "map" && count == 4) {
            // Passes the value on as it was read, without the check for a record that readRecord
            // makes.
            saveSkin(*paintMap(content::readYaml(std::string(textOf(files::read(given[1]))))), given[2]);
        } else if (command == "figure" && count == 6) {
            paintFigure(given[1], given[2], given[3], given[4]);
        } else if (command == "proof" && count > 3) {
            // Whatever follows the sheet's name is an action; with none, paintProof gets an empty
            // list.
            paintProof(given[1], given[2], {given.begin() + 3, given.end()});
        } else if (command == "skins" && count == 4) {
            drawSkins(*readRecord(given[1]).record(), given[2]);
        } else if (command == "icon-skins" && count == 4) {
            drawIconSkins(*readRecord(given[1]).record(), given[2]);
        } else if (command == "icons" && count == 5) {
            paintIcons(given[1], given[2], given[3]);
        } else {
            std::cerr << help;
            return 2;
        }
        return 0;
    } catch (const std::exception& error) {
        // Names the input file first, if there was one, so that a failure among many runs can be
        // traced to its source.
        std::cerr << (given.size() > 1 ? given[1] + ": " : "") << error.what() << '\n';
        return 1;
    }
}
