#include <gtest/gtest.h>

#include "stage/files/Files.h"
#include "stage/sound/Sound.h"
#include "support/Folders.h"
#include "support/TestStage.h"

using namespace stage;

// A sound that can't be read is silent, and nobody would notice.
TEST(PracticeSounds, canBeHeard) {
    test::TestStage stage;
    for (const char* name :
         {"chu_dao", "chu_jian", "chu_anqi", "hit_dao", "hit_jian", "hit_gun", "hit_anqi", "stream", "login"}) {
        auto sound = make<Sound>();
        sound->load(files::read(test::built() + "/res/sound/" + name + ".mp3"));
        EXPECT_TRUE(stage.until([&] { return sound->length() > 200; })) << name;
    }
}
