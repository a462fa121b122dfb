/*
 * Puts named pictures from the common library over a creature's head.
 */
#include "mv/addin/SignContainerImpl.h"

#include "mv/addin/CommonArt.h"

namespace mv {

Ref<DisplayObject> SignContainerImpl::addCommon(const std::string& name, const std::string& symbol) {
    Ref<DisplayObject> sign = commonArt(symbol.empty() ? name : symbol);
    // The name stays the same whatever the picture: task 3 draws the symbol task3 but is still
    // called task.
    sign->setName(name);
    add(sign);
    return sign;
}

void SignContainerImpl::addTeam(const std::string&) { addCommon("team"); }
void SignContainerImpl::addTask(int task) { addCommon("task", "task" + std::to_string(task)); }

}  // namespace mv
