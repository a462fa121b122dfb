#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "stage/display/Geometry.h"
#include "stage/display/Look.h"
#include "stage/event/EventDispatcher.h"

namespace stage {

class Container;
class Painter;
class Stage;
class Telling;

// Everything that can be seen. An object is placed in its parent by x, y, scale and rotation; its
// own coordinates start at its origin. Setting a property to the value it has costs nothing and
// redraws nothing.
class DisplayObject : public EventDispatcher {
public:
    const std::string& name() const { return name_; }
    void setName(std::string name) { name_ = std::move(name); }

    Container* parent() const { return parent_; }
    // Null while the object is not on the stage.
    Stage* stage() const { return stage_; }
    // Takes the object out of its parent, if it has one.
    void removeFromParent();
    // True for the object itself, too.
    bool isInside(const DisplayObject* ancestor) const;

    double x() const { return x_; }
    double y() const { return y_; }
    double scaleX() const { return scaleX_; }
    double scaleY() const { return scaleY_; }
    double rotation() const { return rotation_; }  // degrees, clockwise
    double alpha() const { return alpha_; }
    bool visible() const { return visible_; }
    // What is not a finite number is not taken over.
    virtual void setX(double x);
    virtual void setY(double y);
    void setPosition(double x, double y);
    virtual void setScaleX(double scale);
    virtual void setScaleY(double scale);
    virtual void setRotation(double degrees);
    virtual void setAlpha(double alpha);
    virtual void setVisible(bool visible);

    // The size of what the object draws, in its parent's coordinates. Writing it scales the object and
    // keeps it mirrored if it was; a slanted one is scaled evenly. Nothing happens while it draws
    // nothing. A sprite with a declared box overrides all four; its parent still measures what is drawn.
    virtual double width() const;
    virtual double height() const;
    virtual void setWidth(double width);
    virtual void setHeight(double height);

    // The box around all that the object and its children draw, masks counted, invisible children
    // included, filters not; in its own coordinates or in those of another object.
    const Rect& bounds() const;
    Rect boundsIn(const DisplayObject* space) const;

    const Matrix& matrix() const { return matrix_; }
    // To the top of its tree for what is not on the stage.
    const Matrix& matrixToStage() const;
    Point toStage(Point point) const { return matrixToStage().apply(point); }
    Point fromStage(Point point) const { return matrixToStage().inverse().apply(point); }
    // The pointer's place in the object's coordinates; (0, 0) without a stage.
    Point pointer() const;
    // Whether the stage point lies on what the object and its visible children draw, or, roughly, in
    // its box.
    bool hits(Point onStage, bool exactly = true) const;

    // Only this rectangle, in the object's own coordinates, is drawn and can be touched.
    const std::optional<Rect>& mask() const;
    void setMask(std::optional<Rect> mask);

    const Filters& filters() const;
    void setFilters(Filters filters);
    const ColorTransform& colorTransform() const;
    void setColorTransform(const ColorTransform& transform);
    Blend blend() const;
    void setBlend(Blend blend);
    // Draws the object from a picture of itself, which is made anew only when something in it changed.
    bool cached() const;
    void setCached(bool cached);

    // Whether the object itself can be pressed. What takes no pointer lets it fall through to what
    // lies beneath it in its parent and, when nothing there takes it, to the parent itself. The children
    // of a container decide for themselves.
    bool takesPointer() const { return takesPointer_; }
    void setTakesPointer(bool takes) { takesPointer_ = takes; }

    // Ties a helper to the life of this object.
    void keep(Ref<Object> helper) { kept_.push_back(std::move(helper)); }

    // Draws the object and its children: the painter's matrix is that of the parent.
    void paint(Painter& painter);
    // The same without its own place, alpha, colours and blending: what an image is given of it.
    void paintInside(Painter& painter);

protected:
    DisplayObject();
    ~DisplayObject() override;
    void addAncestors(std::vector<Ref<EventDispatcher>>& ancestors) override;

    // What a subclass draws itself, without children and transform: its box in its own coordinates,
    // its picture, and whether a point of the box lies on it.
    virtual Rect ownBounds() const { return {}; }
    virtual void paintOwn(Painter&) {}
    virtual bool ownHit(Point) const { return true; }
    // Plain pictures are pressed as a part of their parent.
    virtual bool partOfParent() const { return false; }

    // To be called when what is drawn has changed; `size` when the box may have changed with it.
    void changed(bool size);

private:
    friend class Container;
    friend class Stage;
    friend class Picture;
    struct Extras;  // mask, filters, colours, cache: most objects have none

    // What a point meets: `taker` is pressed there. Without one, `part` means that the press belongs to
    // the parent, and plain `touched` that it falls through to what lies beneath.
    struct Hit {
        DisplayObject* taker = nullptr;
        bool touched = false, part = false;
    };

    // Containers add their children to these.
    virtual Rect contentBounds() const { return ownBounds(); }
    virtual void addOutline(const Matrix& matrix, std::vector<Point>& points) const;
    virtual void paintContent(Painter& painter) { paintOwn(painter); }
    // Whether parts of what it draws may lie on each other.
    virtual bool drawsSeveral() const { return false; }
    void paintMasked(Painter& painter);
    bool needsPicture(const Matrix& matrix, Blend blend) const;
    virtual Hit findHit(Point local, const DisplayObject* except) const;
    virtual void forgetPlace() const { placeKnown_ = false; }
    virtual void setStage(Stage* stage) { stage_ = stage; }
    virtual void tellStage(Telling& telling);

    // The exact box of what is drawn, however it is turned.
    Rect boundsThrough(const Matrix& matrix) const;
    void scaleTo(double size, double Rect::*side);
    void turn(double scaleX, double scaleY, double rotation);
    void moved();
    void mark();
    void markAbove();
    void forgetBounds() const;
    bool toldOfStage() const { return toldOnStage_ == (stage_ != nullptr); }
    Extras& extras();
    const Extras& look() const;

    std::string name_;
    Container* parent_ = nullptr;
    Stage* stage_ = nullptr;
    Matrix matrix_;
    double x_ = 0, y_ = 0, scaleX_ = 1, scaleY_ = 1, rotation_ = 0, alpha_ = 1;
    bool visible_ = true, takesPointer_ = true;
    bool toldOnStage_ = false;  // what listeners were last told

    // Worked out when asked for. Known bounds mean that those of all descendants are known, a known
    // place that those of all ancestors are; so forgetting stops at what is forgotten already, and
    // moving many objects costs no more than each of them once.
    mutable bool boundsKnown_ = false, placeKnown_ = false;
    mutable Rect bounds_;
    mutable Matrix place_;

    uint64_t changedAt_ = 0;  // the stamp of the latest change in here, see Changes
    std::unique_ptr<Extras> extras_;
    std::vector<Ref<Object>> kept_;
};

}  // namespace stage
