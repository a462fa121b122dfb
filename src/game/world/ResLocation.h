#pragma once
#include <string>

#include "stage/base/Object.h"

namespace game {

// Where resources come from, by their relative paths: here always the resource server.
class ResLocation : public stage::Object {
public:
    // Empty without a server; else it ends in a separator, which is added where it lacks.
    const std::string& baseURL() const { return baseURL_; }
    void setBaseURL(const std::string& url) { baseURL_ = withSeparator(url); }

    // The address to load a resource from; empty for a path that leads elsewhere, so that loading it
    // fails.
    std::string getURL(const std::string& path) const;

protected:
    virtual std::string locate(const std::string& path) const { return baseURL_ + path; }
    static std::string withSeparator(std::string path);

private:
    std::string baseURL_;
};

}  // namespace game
