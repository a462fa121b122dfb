#include "mv/addin/SignContainerImpl.h"

namespace mv {

Ref<DisplayObject> SignContainerImpl::addCommon(const std::string&, const std::string&) { return {}; }
void SignContainerImpl::addTeam(const std::string&) {}
void SignContainerImpl::addTask(int) {}

}  // namespace mv
