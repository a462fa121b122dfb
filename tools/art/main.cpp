// Makes an asset library: art THEME LAYOUT LIBRARY [DEPENDENCIES [DRAWN-SKINS]]
#include <fstream>
#include <iostream>

#include "Builder.h"

// Returns 2 for missing arguments and 1 for an error, which is printed.
int main(int count, char** arguments) {
    if (count < 4) {
        std::cerr << "art THEME LAYOUT LIBRARY: makes an asset library from a layout\n";
        return 2;
    }
    try {
        std::string theme = arguments[1], output = arguments[3];
        stage::ArtFile file;
        // The skins lie in the folder of the theme. Builder and Skins work on the same `file`.
        Skins skins(theme.substr(0, theme.find_last_of('/')), count > 5 ? arguments[5] : "", file);
        Theme rules(theme);
        Layout layout(rules, skins, arguments[2]);
        Builder(rules, layout, skins, file).build();
        // Pictures get their PNG data here, so this must come after build() and before write().
        skins.encode();
        stage::Bytes bytes = file.write();
        stage::ArtFile::read(bytes);  // what is too large or too deep is found here, not by players

        // Opened this late, an earlier library stays untouched when a step before fails.
        std::ofstream out(output, std::ios::binary);
        out.write(reinterpret_cast<const char*>(bytes.data()), std::streamsize(bytes.size()));
        // Flushing here shows a failed write while it can still be reported.
        if (!out.flush()) throw stage::Error(output + " cannot be written");
        if (count > 4) {
            std::ofstream depends(arguments[4]);
            // A rule as make reads it; the skins are known by now.
            depends << output << ": " << theme << ' ' << arguments[2];
            for (const std::string& path : skins.files()) depends << ' ' << path;
            depends << '\n';
        }
        return 0;
    } catch (const std::exception& error) {
        std::cerr << error.what() << '\n';
        return 1;
    }
}
