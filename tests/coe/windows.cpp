#include <gtest/gtest.h>

#include "Toolkit.h"

using namespace coe;

TEST(Windows, picture) {
    test::Toolkit test;
    auto a = make<Window>(), b = make<Window>(true, "right"), c = make<Window>();
    a->setTitle("角色"), a->setTitleVisible(true);
    a->show(1);
    test.frames(10);
    test.save("w1");
    b->show(2);
    test.frames(10);
    c->setTitle("加入帮派");
    c->setTitleVisible(true);
    c->setSize(360, 200);
    c->setCenterPosition();
    c->setModal(true);
    c->show();
    c->showModalWait();
    test.frames(3);
    test.save("w2");
}
