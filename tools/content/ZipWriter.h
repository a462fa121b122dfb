#pragma once
#include <set>
#include <string>

#include "content/Output.h"

namespace content {

// A zip archive whose files are stored as they are, so that the client can read them in place.
class ZipWriter {
public:
    // A path with "/"; one that the client would not take, or that is there already, is an Error.
    void add(const std::string& name, stage::ByteView file);
    stage::Bytes finish();

private:
    Output files_, directory_;
    std::set<std::string> names_;
};

// All files of a folder, under their paths in it.
stage::Bytes packFolder(const std::string& folder);

}  // namespace content
