/*
 * Turns short texts into skill trees and keeps each tree once it has been read. skillTree() joins
 * the start that a group of sects shares with the further skills of the sect, if it has an entry,
 * and read() splits the result at the spaces. The order of the entries becomes the order of the
 * nodes, which SkillTree uses as its index.
 */
#include "ui/skill/SkillTrees.h"

#include <map>
#include <sstream>

namespace ui {

namespace {

// A skill, its row and its column; a comma behind them marks it.
constexpr const char* startA = "k6,0,0 k1,0,1 k178,1,0 k179,2,0";
constexpr const char* startB = "k8,0,0 k1,0,1 k218,1,0 k219,2,0";
constexpr const char* startC = "k7,0,0 k1,0,1 k198,1,0 k199,2,0";

struct Sect {
    int id;
    const char *start, *more;
};
// Each sect in this table marks two skills, as many as SkillTree has marks for.
constexpr Sect sects[] = {
    {1, startA,
     "k180,3,0 k181,4,0 k238,4,-1 k182,5,0 k16,4,1 k38,4,2 k183,6,0 k239,6,-1 k184,7,0 k185,6,1, k240,6,2 k186,8,0 "
     "k241,8,1 k187,9,0 k188,10,0,"},
    {5, startA,
     "k189,3,0 k190,4,0 k242,4,-1 k191,5,0 k20,4,1 k192,6,0 k243,6,-1 k193,7,0 k194,6,1, k195,8,0 k245,8,1 k196,9,0 "
     "k246,9,1 k197,10,0,"},
    {6, startB,
     "k229,3,0 k230,4,0 k258,4,-1 k231,5,0 k17,4,1 k84,4,2 k232,6,0 k259,6,-1 k233,7,0 k234,6,1, k260,6,2 k235,8,0 "
     "k236,9,0 k237,10,0,"},
    {7, startB,
     "k220,3,0 k221,4,0 k255,4,-1 k222,5,0 k23,4,1 k223,6,0 k256,6,-1 k224,7,0 k225,6,1, k257,6,2 k226,8,0 k227,9,0 "
     "k228,10,0,"},
    {11, startC,
     "k209,3,0 k210,4,0 k251,4,-1 k211,5,0 k25,4,1 k212,6,0 k252,6,-1 k213,7,0 k214,6,1, k253,6,2 k215,8,0 k94,7,1 "
     "k216,9,0 k254,9,1 k217,10,0,"},
    {13, startC,
     "k200,3,0 k201,4,0 k247,4,-1 k202,5,0 k26,4,1 k203,6,0 k248,6,-1 k204,7,0 k205,6,1, k249,6,2 k206,8,0 k207,9,0 "
     "k250,9,1 k208,10,0,"},
};

// A sect without an entry in sects, such as 2, has just the four skills of its start.
const char* startOf(int tree) {
    if (tree >= 1 && tree <= 5) return startA;
    if (tree >= 6 && tree <= 10) return startB;
    if (tree >= 11 && tree <= 15) return startC;
    return tree == 21 ? startA : tree == 22 ? startB : tree == 23 ? startC : "";
}

SkillNodes read(const std::string& text) {
    SkillNodes nodes;
    std::istringstream entries(text);
    for (std::string entry; entries >> entry;) {
        std::istringstream fields(entry);
        SkillNode node;
        char comma = 0;
        std::getline(fields, node.skill, ',');
        fields >> node.row >> comma >> node.column;
        // The read succeeds only if something follows the column: "k185,6,1," is marked,
        // "k182,5,0" is not.
        node.marked = static_cast<bool>(fields >> comma);
        nodes.push_back(node);
    }
    return nodes;
}

}  // namespace

const SkillNodes& skillTree(int id) {
    static std::map<int, SkillNodes> trees;
    auto found = trees.find(id);
    if (found == trees.end()) {
        std::string text = startOf(id);
        // The space keeps the entries apart: "k179,2,0k180,3,0" would be read as one, with k179
        // marked by the k and k180 lost.
        for (const Sect& sect : sects)
            if (sect.id == id) text += std::string(" ") + sect.more;
        found = trees.emplace(id, read(text)).first;
    }
    return found->second;
}

}  // namespace ui
