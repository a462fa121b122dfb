#pragma once
#include "Figure.h"

namespace drawing {

// Everything on four legs: monsters, pets and mounts.
class Beast : public Figure {
public:
    Beast(const stage::Record& source, const std::string& folder);

    std::vector<Motion> motions() const override;
    void pose(Model& model, int action, float part) const override;
    Vec firePoint() const override { return Vec{0, length_ * .7f, height_ * 1.2f} * size_; }
    Vec seat() const override { return Vec{0, -2, height_ + girth_ * .9f} * size_; }

private:
    struct Pose;
    void body(Model& model, const Pose& pose) const;
    void leg(Model& model, const Pose& pose, int which) const;
    void head(Model& model, const Pose& pose) const;
    void tail(Model& model, const Pose& pose) const;

    bool mount_ = false;
    float size_, length_, height_, girth_, neck_, skull_, snout_;
    Vec fur_, belly_, dark_;
    std::string tail_, ears_;
    bool striped_, horned_, patched_, spotted_, maned_, saddled_;
};

}  // namespace drawing
