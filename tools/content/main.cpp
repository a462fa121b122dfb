// Makes the files that the client reads from files that people write.
#include <iostream>

#include "content/Pictures.h"
#include "content/Scene.h"
#include "content/Tables.h"
#include "content/ZipWriter.h"
#include "stage/files/Files.h"

using namespace content;
using namespace stage;

namespace {

constexpr const char* help =
    "content_compiler tables TABLES.yaml... FILE.o       definition tables\n"
    "content_compiler scene PICTURE PLAN FOLDER NAME     a scene's picture and the grid on which people walk\n"
    "content_compiler pack FOLDER FILE.zip               a pack of resources\n";

// The last name is the file's; the sources have different tables.
void makeTables(const std::vector<std::string>& names) {
    Ref<Record> all = make<Record>();
    // The try is inside the loop so that an error can be given the name of its source. The output
    // is written after the loop, so a bad source leaves it untouched.
    for (const std::string& source : std::vector<std::string>(names.begin(), names.end() - 1)) try {
            const Value tables = readYaml(std::string(textOf(files::read(source))));
            if (!tables.record()) throw Error("there are no tables");
            for (const Record::Entry& table : *tables.record()) {
                // A table comes whole from one file; a second one with its name is refused rather
                // than merged or put in its place.
                if (all->has(table.key.view())) throw Error(std::string(table.key.view()) + " is in another file, too");
                all->set(table.key, table.value);
            }
        } catch (const Error& error) {
            throw Error(source + ": " + error.what());
        }
    files::write(names.back(), writeTables(all));
}

void makeScene(const std::string& pictureFile, const std::string& planFile, const std::string& folder,
               const std::string& name) {
    Ref<Image> picture = readPicture(pictureFile);
    // The picture's size sets that of the grid. The plan has to be drawn before the areas are
    // numbered, and both steps come before the scene is written.
    PathGrid grid(picture->width(), picture->height());
    grid.draw(*readPicture(planFile).get());
    grid.numberAreas();
    writeScene(folder, name, *picture.get(), grid);
}

}  // namespace

int main(int count, char** arguments) {
    std::vector<std::string> given(arguments + 1, arguments + count);
    std::string command = given.empty() ? "" : given[0];
    try {
        // The count includes the program and the command, so 4 means at least one more name;
        // makeTables needs that, as it takes the last name off its list.
        if (command == "tables" && count >= 4)
            makeTables({given.begin() + 1, given.end()});
        else if (command == "scene" && count == 6)
            makeScene(given[1], given[2], given[3], given[4]);
        else if (command == "pack" && count == 4)
            files::write(given[2], packFolder(given[1]));
        else {
            // Wrong usage ends with 2, a failure while working with 1.
            std::cerr << help;
            return 2;
        }
        return 0;
    } catch (const std::exception& error) {
        std::cerr << error.what() << '\n';
        return 1;
    }
}
