#include "vl_loader/SlideBackground.h"

#include "game/Timers.h"

namespace vl_loader {

using game::Timers;

void SlideBackground::show(int first) {
    number_ = first;
    front_->setImage(picture(first));
    add(back_);
    add(front_);
}

void SlideBackground::next() {
    if (step_ == 0) number_ = number_ % pictures + 1;
    back_->setImage(picture(number_));
    step_ = 9;
    front_->setAlpha(step_ / 10.0);
    Timers::inst().add(2, 0, {this, &SlideBackground::fade});
}

void SlideBackground::fade() {
    front_->setAlpha(--step_ / 10.0);
    if (step_ > 1) return;
    dispose();
    front_->setImage(back_->image());
    front_->setAlpha(1);
    back_->setImage(nullptr);
}

void SlideBackground::dispose() {
    step_ = 0;
    Timers::inst().remove({this, &SlideBackground::fade});
}

}  // namespace vl_loader
