/*
 * Keeps the ordered list of children and carries changes of place, stage and bounds between them
 * and their parent. Adding and removing first bring the links up to date and then tell listeners,
 * who may change the tree again; hence the copied lists and the parent checks afterwards. Bounds,
 * boxes and outline are computed when needed: contentBounds() drops the old outline and refills
 * the boxes, which findHit() uses to skip children far from the point.
 */
#include "stage/display/Container.h"

#include <algorithm>

#include "stage/display/Stage.h"
#include "stage/event/Telling.h"

namespace stage {

namespace {

// Twice the signed area of the triangle: (0,0), (1,0), (1,1) gives 1, and points on one line give
// 0.
double turnOf(Point a, Point b, Point c) { return (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x); }

// The corners of the convex outline of the points.
std::vector<Point> convexOutline(std::vector<Point> points) {
    if (points.size() <= 4) return points;
    std::sort(points.begin(), points.end(), [](Point a, Point b) { return a.x < b.x || (a.x == b.x && a.y < b.y); });
    std::vector<Point> outline;
    // Each pass builds one half of the outline, the second over the reversed points. start keeps
    // it from removing corners of the first half, and the last point is dropped because it begins
    // the other half. Testing <= 0 also removes points on a straight edge.
    for (int half = 0; half < 2; ++half) {
        size_t start = outline.size();
        for (Point point : points) {
            while (outline.size() >= start + 2 && turnOf(outline.end()[-2], outline.end()[-1], point) <= 0)
                outline.pop_back();
            outline.push_back(point);
        }
        outline.pop_back();
        std::reverse(points.begin(), points.end());
    }
    return outline;
}

}  // namespace

// Others may still hold the children, whose parent_ would otherwise dangle.
Container::~Container() {
    for (const auto& child : children_) {
        child->parent_ = nullptr;
        child->forgetPlace();
    }
}

void Container::add(const Ref<DisplayObject>& child) { addAt(child, count()); }

void Container::addAt(const Ref<DisplayObject>& given, int index) {
    Ref<DisplayObject> child = given;  // the caller's may be the one in a list that changes
    if (child->parent_ == this) return setIndex(child.get(), index);
    auto* inner = dynamic_cast<Container*>(child.get());
    // A ring in the tree would make walks such as setStage() endless. An empty container cannot
    // hold this one, so it needs no search.
    if (inner && (inner == this || (inner->count() > 0 && isInside(inner))))
        throw Error("a display object cannot be added to itself or to what it contains");
    child->removeFromParent();
    // Who was told of that may have put it elsewhere; the later wish counts.
    if (!child->parent_) enter(child, index);
}

void Container::enter(const Ref<DisplayObject>& child, int index) {
    children_.insert(children_.begin() + std::clamp(index, 0, count()), child);
    child->parent_ = this;
    child->forgetPlace();
    changed(true);
    if (stage_) child->setStage(stage_);

    // Parent, list and stage are set by now, so listeners see the finished tree.
    Telling telling;
    telling([&] { child->tellSelf(Event::ADDED); });
    // A container that is still to be told tells its children after that.
    if (toldOfStage()) child->tellStage(telling);
    telling.finish();
}

Ref<DisplayObject> Container::remove(DisplayObject* child) { return removeAt(indexOf(child)); }

Ref<DisplayObject> Container::removeAt(int index) {
    // This covers the -1 that indexOf() gives remove() for what is no child.
    if (!at(index)) return {};
    Ref<DisplayObject> child = children_[index];
    children_.erase(children_.begin() + index);
    child->parent_ = nullptr;
    child->forgetPlace();
    changed(true);

    Telling telling;
    if (Stage* left = stage_) {
        child->setStage(nullptr);
        telling([&] { left->dropLostFocus(); });
    }
    telling([&] { child->tellSelf(Event::REMOVED); });
    child->tellStage(telling);
    telling.finish();
    return child;
}

void Container::removeAll() {
    // Listeners may change the list meanwhile; a child that has already left is passed over by
    // remove().
    auto children = children_;
    for (size_t i = children.size(); i-- > 0;) remove(children[i].get());
}

void Container::replace(DisplayObject* old, const Ref<DisplayObject>& child) {
    int index = indexOf(old), present = indexOf(child.get());
    if (index < 0 || old == child.get()) return;
    Ref<DisplayObject> added = child;
    removeAt(index);
    // With the new child at 1 and the old at 3, removing the old and moving the new shifts those
    // between down, so 2 is the right place.
    addAt(added, present >= 0 && present < index ? index - 1 : index);
}

void Container::setIndex(DisplayObject* child, int index) {
    int from = indexOf(child);
    if (from < 0) return;
    int to = std::clamp(index, 0, count() - 1);
    if (from == to) return;
    auto first = children_.begin();
    // Moving 1 to 3 turns A B C D into A C D B.
    if (from < to)
        std::rotate(first + from, first + from + 1, first + to + 1);
    else
        std::rotate(first + to, first + from, first + from + 1);
    // The boxes go by index, so in the new order they would belong to the wrong children. Until
    // contentBounds() fills them again, findHit() tests the children without them.
    boxes_.clear();
    mark();
}

void Container::swap(DisplayObject* a, DisplayObject* b) {
    int first = indexOf(a), second = indexOf(b);
    if (first < 0 || second < 0 || first == second) return;
    std::swap(children_[first], children_[second]);
    boxes_.clear();
    mark();
}

void Container::reorder(const std::vector<int>& permutation) {
    std::vector<Ref<DisplayObject>> sorted(children_.size());
    std::vector<bool> used(children_.size());
    if (permutation.size() != children_.size()) throw Error("a new order must name every child");
    // As many entries as children, in range and without repeats, must name each child. Errors
    // leave children_ untouched; {2, 0, 1} turns A B C into C A B.
    for (size_t i = 0; i < sorted.size(); ++i) {
        int from = permutation[i];
        if (!at(from) || used[from]) throw Error("a new order must name every child once");
        used[from] = true;
        sorted[i] = children_[from];
    }
    if (sorted == children_) return;
    children_ = std::move(sorted);
    boxes_.clear();
    mark();
}

DisplayObject* Container::at(int index) const {
    return index >= 0 && index < count() ? children_[index].get() : nullptr;
}

// From the top, where most come and go.
int Container::indexOf(const DisplayObject* child) const {
    if (!child || child->parent_ != this) return -1;
    // The loop needs no lower bound, because a child whose parent_ is this container is in the
    // list.
    int index = count() - 1;
    while (children_[index] != child) --index;
    return index;
}

DisplayObject* Container::find(std::string_view path) const {
    // A child whose whole name is "a.b" is found before "b" inside "a".
    for (const auto& child : children_)
        if (child->name_ == path) return child.get();
    size_t dot = path.find('.');
    if (dot == path.npos) return nullptr;
    auto* next = find<Container>(path.substr(0, dot));
    return next ? next->find(path.substr(dot + 1)) : nullptr;
}

void Container::missing(std::string_view path) const {
    const Container* symbol = this;
    while (symbol && symbol->symbol_.empty()) symbol = symbol->parent_;
    throw Error((symbol ? "symbol \"" + symbol->symbol_ : "container \"" + name()) + "\" lacks the child \"" +
                std::string(path) + "\" or has one of another kind");
}

Rect Container::contentBounds() const {
    constexpr size_t many = 32;
    outline_.clear();
    boxes_.clear();
    Rect box = ownBounds();
    for (const auto& child : children_) {
        Rect inside = child->boundsThrough(child->matrix_);
        if (!child->matrix_.flat()) box = box.united(inside);
        // Flat children get a box too, so that the indices match those of children_.
        if (children_.size() >= many) boxes_.push_back(inside);
    }
    return box;
}

void Container::addOutline(const Matrix& matrix, std::vector<Point>& points) const {
    if (bounds().empty()) return;
    if (mask()) return DisplayObject::addOutline(matrix, points);
    // Kept in the container's own coordinates, one outline serves any matrix. bounds() has to come
    // first, as computing them anew clears it.
    if (outline_.empty()) {
        std::vector<Point> all;
        Rect own = ownBounds();
        if (!own.empty())
            all = {{own.x, own.y}, {own.right(), own.y}, {own.right(), own.bottom()}, {own.x, own.bottom()}};
        for (const auto& child : children_)
            if (!child->matrix_.flat()) child->addOutline(child->matrix_, all);
        outline_ = convexOutline(std::move(all));
    }
    for (Point point : outline_) points.push_back(matrix.apply(point));
}

DisplayObject::Hit Container::findHit(Point local, const DisplayObject* except) const {
    if (!bounds().contains(local)) return {};
    Hit mine{.taker = takesPointer_ ? const_cast<Container*>(this) : nullptr, .touched = true};
    bool touched = false;
    // Later children are drawn over earlier ones, so the search starts at the end.
    for (size_t i = children_.size(); i-- > 0;) {
        if (!boxes_.empty() && !boxes_[i].contains(local)) continue;
        const DisplayObject& child = *children_[i];
        if (!child.visible_ || &child == except || child.matrix_.flat()) continue;
        Hit hit = child.findHit(child.matrix_.inverse().apply(local), except);
        if (!hit.touched) continue;
        // Here the container answers for its child, possibly with no taker, which leaves the press
        // to its parent.
        if (!insideTakesPointer_ || (hit.part && takesPointer_)) return mine;
        if (hit.taker) return hit;
        // Touched but not taken: a lower child may still take the press before it falls to the
        // container.
        touched = true;
    }
    if (touched || (ownBounds().contains(local) && ownHit(local))) return mine;
    return {};
}

void Container::forgetPlace() const {
    // Stopping here relies on no child's place being known while its parent's is not.
    if (!placeKnown_) return;
    placeKnown_ = false;
    for (const auto& child : children_) child->forgetPlace();
}

void Container::setStage(Stage* stage) {
    stage_ = stage;
    for (const auto& child : children_) child->setStage(stage);
}

void Container::tellStage(Telling& telling) {
    if (toldOfStage()) return;
    DisplayObject::tellStage(telling);
    // Listeners may move children while they are told, so those that have left are skipped.
    auto children = children_;
    for (const auto& child : children)
        if (child->parent_ == this) child->tellStage(telling);
}

}  // namespace stage
