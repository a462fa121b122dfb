#pragma once
#include <deque>
#include <map>

#include "coe/AutoFitButton.h"
#include "coe/CheckBox.h"
#include "coe/CoeConfig.h"
#include "coe/ComboBox.h"

namespace coe {

// Lays out captions, inputs and buttons line by line:
//
//     form->addCapAligned("名称")->addInput("name", 200);
//     form->newLine();
//     form->addCapAligned("数量")->addNumberInput("count", "1", 99);
//     form->addActionButton("ok", "确定");
//     form->updateLayout();
//
// formWidth() and formHeight() then say what room it needs. Items are found again by name. Nothing
// moves before updateLayout(), which is also called again when sizes may have changed.
//
// A width is a number, or the name of a group whose members are all as wide as the widest. The group
// "*" is as wide as the widest line. Without a width each kind of item has its own.
class Form : public Sprite {
public:
    enum Flags {
        MULTILINE_TEXT = 1,  // with a number as the width, lines wrap and the text grows downwards
        HTML_TEXT = 2,
        SELECTABLE = 4,
        UNDERLINE = 8,
        LARGE_FONT = 16,
        AS_BACKGROUND = 32,  // the next item starts at the same place
        URL_TEXT = 64,       // a link that says "event:" and the item's name
        BOLD_TEXT = 128,     // what all texts are
        INPUT_NUMBER = 256,
        INPUT_ASCII = 512,  // changes nothing
        INPUT_PASSWORD = 1024,
        INPUT_ALLOW_EMPTY = 2048,
        INPUT_READONLY = 4096,
    };

    // Items go onto the current line. One without a name is called LINE_INDEX.
    TextField* addText(const std::string& name = {}, const Value& width = {}, const std::string& text = {},
                       std::optional<uint32_t> color = {}, Align align = Align::left, int flags = 0);
    Form* addCap(const std::string& text, uint32_t color = CoeConfig::FORM_CAPTION_COLOR, const std::string& name = {},
                 const Value& width = {}, Align align = Align::right);
    // Captions of several lines that end at one edge.
    Form* addCapAligned(const std::string& text, uint32_t color = CoeConfig::FORM_CAPTION_COLOR);
    TextField* addInput(const std::string& name, const Value& width = {}, const std::string& text = {}, int rows = 0,
                        Align align = Align::left, int flags = 0);
    // With buttons for one less and one more; those do not go beyond `max`, 0 is no limit.
    TextField* addNumberInput(const std::string& name, const std::string& text = "0", int64_t max = 0);
    ComboBox* addComboBox(const std::string& name, const Value& width = {}, std::vector<Value> items = {},
                          int selectedIndex = 0);
    CheckBox* addCheckBox(const std::string& name, const Value& width = {}, const std::string& label = {},
                          bool checked = false);
    // Centred or to the right, buttons and objects are placed in the whole line, whatever else is on it.
    AutoFitButton* addButton(const std::string& name, const std::string& label, Align align = Align::left,
                             int flags = 0);
    // The object's place is its distance from where the line puts it.
    DisplayObject* addObject(const std::string& name, const Value& width, const Ref<DisplayObject>& object,
                             Align align = Align::left, int flags = 0);
    void addSpace(int pixels);
    // In a row below all lines. The first is the main one.
    AutoFitButton* addActionButton(const std::string& name, const std::string& label);

    // The next line, with so much extra room above it. br() has it share the background of the current one.
    void newLine(bool background = true, int extraMargin = 0);
    void br(int extraMargin = 0);

    // An unknown name is an Error here, as is a name of another kind of item where only one kind will do.
    std::string getText(const std::string& name) const;
    void setText(const std::string& name, const std::string& text, bool html = false);
    int getSelectedIndex(const std::string& name) const;
    void setSelectedIndex(const std::string& name, int index);
    void setList(const std::string& name, std::vector<Value> items);
    bool isChecked(const std::string& name) const;
    void setChecked(const std::string& name, bool checked);
    void setNumberInputMax(const std::string& name, int64_t max);
    bool isEnabled(const std::string& name) const;
    void setEnabled(const std::string& name, bool enabled);
    // Hidden lines take no room in the next layout.
    void setLineVisible(const std::string& name, bool visible);
    // These do nothing for an unknown name. What is hidden keeps its room.
    void setTextColor(const std::string& name, uint32_t color);
    void setVisible(const std::string& name, bool visible);
    bool isVisible(const std::string& name) const;
    DisplayObject* getItemDisplayObject(const std::string& name) const;

    // Everything that a person may have changed becomes what it was.
    void reset();
    // False when something is missing; a sign then points at the first such input.
    bool validate();
    void promptInput(DisplayObject* object);
    // Gives the keyboard to the first input.
    void focus();

    void updateLayout();
    bool layoutUpdated() const { return iLayoutUpdated; }  // nothing was added since
    int formWidth() const { return iFormWidth; }
    int formHeight() const { return iFormHeight; }

    int lineMargin() const { return iLineMargin; }
    int linePaddingV() const { return iLinePaddingV; }
    int linePaddingH() const { return iLinePaddingH; }
    int itemSpace() const { return iItemSpace; }
    int paddingH() const { return iPaddingH; }
    int paddingV() const { return iPaddingV; }
    void setLineMargin(int pixels) { iLineMargin = pixels; }
    void setLinePaddingV(int pixels) { iLinePaddingV = pixels; }
    void setLinePaddingH(int pixels) { iLinePaddingH = pixels; }
    void setItemSpace(int pixels) { iItemSpace = pixels; }
    void setPaddingH(int pixels) { iPaddingH = pixels; }
    void setPaddingV(int pixels) { iPaddingV = pixels; }
    // A symbol of the toolkit's art for the lines to come; empty for none.
    void setLineBackground(const std::string& symbol) { iLineBgClass = symbol; }
    void setTextFilters(const Filters& filters) { iTextFilters = filters; }

private:
    struct Item {
        Ref<DisplayObject> obj;  // none for a space
        double org_x = 0, org_y = 0;
        int space = 0;  // before it
        Align align = Align::left;
        bool as_backgroud = false;
        bool allowEmpty = true;
        bool editable = false;  // by a person, unless it is disabled
        Value defValue = {};
        int64_t max = 0;
    };
    struct Line {
        std::vector<Item*> items = {};
        Ref<DisplayObject> bg = {};
        int deltaMargin = 0;
        bool hidden = false;
        int left = 0, right = 0, width = 0;
    };
    struct Member {
        Ref<DisplayObject> obj;
        int line;
        bool fitsText;  // as it joined
    };
    // What the horizontal pass finds.
    struct Widest {
        int line = 0;
        bool plain = false;  // that line has no background
        int edge = 0;        // the right edge of everything
    };

    Item& addItem(const std::string& name, const Ref<DisplayObject>& object);
    std::string startItem(const std::string& name);
    void setItemWidth(DisplayObject* object, const Value& width, double usual, double inGroup);
    void join(const std::string& group, const Ref<DisplayObject>& object);
    void addLine(const Ref<DisplayObject>& background, int extraMargin);
    void step(Item& input, int by);
    void prepareInput(Item& item);
    void hidePrompt();

    Item* findItem(const std::string& name) const;
    Item& needItem(const std::string& name) const;
    template <class T>
    T& needAs(const std::string& name) const;

    void fitGroups();
    Widest placeAcross();
    void fillLines(const Widest& widest);
    void alignItems(Line& line, int room);
    int placeDown();
    int placeItemsDown(Line& line, int y);
    void placeActions(const Widest& widest, int y);

    std::deque<Item> iAllItems;  // which never leave
    std::vector<Line> iLines;
    std::map<std::string, Item*> iItems;
    std::map<std::string, std::vector<Member>> iWidths;
    std::vector<Ref<AutoFitButton>> iActionButtons;
    Weak<TextField> iFirstInput;
    Ref<DisplayObject> iInputPrompt;

    int iLineMargin = CoeConfig::FORM_LINE_MARGIN, iLinePaddingV = CoeConfig::FORM_LINE_PADDING_V,
        iLinePaddingH = CoeConfig::FORM_LINE_PADDING_H, iItemSpace = CoeConfig::FORM_ITEM_SPACE,
        iPaddingH = CoeConfig::FORM_PADDING_H, iPaddingV = CoeConfig::FORM_PADDING_V;
    std::string iLineBgClass = "表单项目背景";
    Filters iTextFilters = CoeConfig::FORM_TEXT_FILTERS;
    int iFormWidth = 0, iFormHeight = 0;
    bool iLayoutUpdated = false;
};

}  // namespace coe
