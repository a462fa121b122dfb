#pragma once

namespace vl_loader {

// Tells the update server, once a run, which device this is and what is installed.
class RegisterApplet {
public:
    static void run();
};

}  // namespace vl_loader
