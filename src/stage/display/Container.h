#pragma once
#include "stage/display/DisplayObject.h"

namespace stage {

// A display object with children, drawn in order over what it draws itself.
class Container : public DisplayObject {
public:
    Container() = default;
    ~Container() override;

    // An object that is a child already moves to its new place without events; one that has another
    // parent leaves that first. Adding an ancestor is an error; an index beyond the end is the end.
    void add(const Ref<DisplayObject>& child);
    void addAt(const Ref<DisplayObject>& child, int index);
    // Puts the new child in the place of the old one, with its index but not its position; nothing
    // happens when the old one is no child.
    void replace(DisplayObject* old, const Ref<DisplayObject>& child);
    void setIndex(DisplayObject* child, int index);
    void swap(DisplayObject* a, DisplayObject* b);
    // What is not a child is no failure. The result keeps the child alive.
    Ref<DisplayObject> remove(DisplayObject* child);
    Ref<DisplayObject> removeAt(int index);
    void removeAll();

    int count() const { return static_cast<int>(children_.size()); }
    // Null for an index that no child has.
    DisplayObject* at(int index) const;
    int indexOf(const DisplayObject* child) const;  // -1 for what is no child

    // Children by their names, exactly, also along a path ("mcTasks.mcMaxz"); where two children
    // have the same name, the lower one counts. find may give null, need raises an error that
    // names the symbol and the child.
    DisplayObject* find(std::string_view path) const;
    template <class T>
    T* find(std::string_view path) const {
        return dynamic_cast<T*>(find(path));
    }
    template <class T>
    T* need(std::string_view path) const {
        T* child = find<T>(path);
        if (!child) missing(path);
        return child;
    }

    // The art symbol that the container was made from, for errors.
    const std::string& symbol() const { return symbol_; }
    void setSymbol(std::string symbol) { symbol_ = std::move(symbol); }

    // Off: a press on anything inside counts as one on the container itself.
    bool insideTakesPointer() const { return insideTakesPointer_; }
    void setInsideTakesPointer(bool takes) { insideTakesPointer_ = takes; }

    // Sorting many children at once: the permutation names, for each new position, the old index.
    void reorder(const std::vector<int>& permutation);

protected:
    void setStage(Stage* stage) override;

private:
    friend class Stage;
    [[noreturn]] void missing(std::string_view path) const;
    Rect contentBounds() const override;
    void addOutline(const Matrix& matrix, std::vector<Point>& points) const override;
    void paintContent(Painter& painter) override;
    bool drawsSeveral() const override;
    Hit findHit(Point local, const DisplayObject* except) const override;
    void forgetPlace() const override;
    void tellStage(Telling& telling) override;
    void enter(const Ref<DisplayObject>& child, int index);

    std::vector<Ref<DisplayObject>> children_;
    // The convex outline of all that is drawn, which gives exact boxes when turned; empty until needed.
    mutable std::vector<Point> outline_;
    // With many children, the boxes of all, so that those far away from what is drawn or pressed cost
    // next to nothing. Empty when not known, and only good while the bounds are known.
    mutable std::vector<Rect> boxes_;
    std::string symbol_;
    bool insideTakesPointer_ = true;
};

}  // namespace stage
