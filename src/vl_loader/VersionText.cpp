#include "vl_loader/VersionText.h"

#include "vl_loader/LoaderCore.h"

namespace vl_loader {

using namespace stage;

Ref<TextField> makeVersionText(const std::string& between) {
    const int app = LoaderCore::inst().shellVersion();
    const std::string version =
        std::to_string(app / 100) + "." + std::to_string(app / 10 % 10) + "." + std::to_string(app % 10);
    auto field = make<TextField>();
    field->setName("versionTextField");
    field->setPosition(10, 10);
    field->setWidth(200);
    field->setHeight(24);
    field->setDefaultFormat({.size = 16, .color = 0xFFFFFF});
    field->setText("星岚 " + version + between + "(C" + std::to_string(LoaderCore::MY_VERSION) + ")");
    field->setTakesPointer(false);
    return field;
}

}  // namespace vl_loader
