#pragma once

namespace mv {

// Of the labels over things.
struct Colors {
    static constexpr const char* LABEL_PLAYER = "#ffff00";
    static constexpr const char* LABEL_USER = "#2BF5F5";
    static constexpr const char* LABEL_NPC = "#80FF4D";
    static constexpr const char* LABEL_KILLABLE = "#FF2200";
    static constexpr const char* LABEL_TITLE = "#CCFFCC";
};

}  // namespace mv
