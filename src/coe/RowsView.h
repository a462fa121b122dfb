#pragma once
#include "coe/ScrollPane.h"
#include "coe/UserData.h"
#include "stage/display/Clip.h"

namespace coe {

// What lists and tables have in common: rows in a scroll pane, one of which can be selected. A tap on
// a row, or on a link in it, selects the row and sends ItemEvent::CLICK.
//
// The selection survives a refill: the row that gets the index of the one selected before is selected
// again. That index starts at 0, so a new view selects its first row, unless selectedIndex is written first.
class RowsView : public UISprite {
public:
    // The sheet behind the rows.
    void setBackground(bool visible) { iMyBackground->setVisible(visible); }
    ScrollPane* scrollPane() const { return iScrollPane.get(); }

    // Options for the rows, to be set before the first of them is made.
    template <class T>
    void setUserData(const std::string& key, T value) {
        iUserData.set(key, std::move(value));
    }
    template <class T>
    std::optional<T> getUserData(const std::string& key) const {
        return iUserData.get<T>(key);
    }
    std::any removeUserData(const std::string& key) { return iUserData.remove(key); }

    // -1 for none, also when written with what is no row.
    int selectedIndex() const { return iSelectedIndex; }
    void setSelectedIndex(int index);

protected:
    RowsView(const char* background, bool showsSelection)
        : backgroundSymbol_(background), showsSelection_(showsSelection) {}
    void onMade() override;

    virtual int countRows() const = 0;
    virtual void showSelected(int index, bool selected) = 0;

    // For rows just made. A row has its index as its name.
    void watch(Sprite* row);
    // For a row that was just added, and for when all are taken away.
    void selectAgain(int index);
    void rememberSelection();
    // When the rows have changed.
    void showEmptiness();

    Ref<Clip> iMyBackground;
    Ref<Sprite> iContent;
    Ref<ScrollPane> iScrollPane;

private:
    void onRowPress() { clickOnLink = false; }
    void onRowTap(PointerEvent& event);
    void onRowLink(TextEvent& event);
    void highlight(bool selected);
    void choose(Event& event, const std::string& text, Modifiers keys, Point onStage);

    const char* const backgroundSymbol_;
    const bool showsSelection_;
    Ref<DisplayObject> emptiness_;
    UserData iUserData;
    int iSelectedIndex = -1;
    int iLastSelected = 0;     // to be selected again when it is added
    bool clickOnLink = false;  // this press was on a link, which has told of it
};

}  // namespace coe
