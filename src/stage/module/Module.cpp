#include "stage/module/Module.h"

#include <dlfcn.h>
#include <elf.h>
#include <fcntl.h>
#include <unistd.h>

#include <cerrno>
#include <cstring>
#include <filesystem>

#include "stage/base/Numbers.h"
#include "stage/files/Files.h"
#include "stage/module/ModuleType.h"
#include "stage_fingerprint.h"

namespace stage {

namespace {

template <class T>
bool readAt(ByteView bytes, uint64_t offset, T& into) {
    if (offset > bytes.size() || bytes.size() - offset < sizeof into) return false;
    std::memcpy(&into, bytes.data() + offset, sizeof into);
    return true;
}

// The system would map a file that ends too early, and crash on its missing pages.
bool isWholeLibrary(ByteView bytes) {
    Elf64_Ehdr header;
    if (!readAt(bytes, 0, header) || std::memcmp(header.e_ident, ELFMAG, SELFMAG) != 0) return false;
    if (header.e_ident[EI_CLASS] != ELFCLASS64 || header.e_type != ET_DYN) return false;
    for (int i = 0; i < header.e_phnum; ++i) {
        Elf64_Phdr part;
        if (!readAt(bytes, header.e_phoff + i * sizeof part, part)) return false;
        if (part.p_offset > bytes.size() || part.p_filesz > bytes.size() - part.p_offset) return false;
    }
    // The table of sections comes last in the file.
    Elf64_Shdr section;
    return header.e_shnum == 0 || readAt(bytes, header.e_shoff + (header.e_shnum - 1) * sizeof section, section);
}

constexpr std::string_view copyMark = "module.";

// A file that only this user can read, gone at the end of the block.
class PrivateFile {
public:
    explicit PrivateFile(ByteView bytes) {
        static int count = 0;
        std::string name = std::string(copyMark) + std::to_string(getpid()) + "." + std::to_string(++count) + ".XXXXXX";
        path_ = std::filesystem::temp_directory_path() / name;
        int file = mkostemp(path_.data(), O_CLOEXEC);
        if (file < 0) fail();
        while (!bytes.empty()) {
            ssize_t written = write(file, bytes.data(), bytes.size());
            if (written < 0 && errno != EINTR) break;
            if (written > 0) bytes = bytes.subspan(static_cast<size_t>(written));
        }
        int error = bytes.empty() ? 0 : errno;
        close(file);
        if (!error) return;
        unlink(path_.c_str());
        errno = error;
        fail();
    }
    ~PrivateFile() { unlink(path_.c_str()); }
    const char* path() const { return path_.c_str(); }

private:
    [[noreturn]] void fail() {
        throw Error("the module's file " + path_ + " cannot be written: " + std::strerror(errno));
    }
    std::string path_;
};

}  // namespace

void Module::clearCopies() {
    std::error_code error;
    const auto folder = std::filesystem::temp_directory_path(error);
    for (std::filesystem::directory_iterator entry(folder, error), end; !error && entry != end;
         entry.increment(error)) {
        const std::string name = entry->path().filename().string();
        if (name.starts_with(copyMark) && name.size() > copyMark.size() &&
            !files::isRunning(static_cast<int>(leadingWhole(name.substr(copyMark.size())))))
            unlink(entry->path().c_str());
    }
}

std::string Module::fingerprint() { return STAGE_FINGERPRINT; }

// Looked for in the bytes, since loading alone would already run code made for another stage.
bool Module::suits(ByteView bytes) {
    return isWholeLibrary(bytes) && textOf(bytes).find(STAGE_MODULE_MARK + fingerprint()) != std::string_view::npos;
}

Ref<Module> Module::load(ByteView bytes) {
    if (!isWholeLibrary(bytes)) throw Error("the module is no program code, or only a part of it");
    if (!suits(bytes)) throw Error("the code is no module for this stage");

    PrivateFile file(bytes);
    void* library = dlopen(file.path(), RTLD_NOW | RTLD_LOCAL | RTLD_NODELETE);
    if (!library) throw Error(std::string("the module cannot be loaded: ") + dlerror());
    auto* entry = static_cast<const ModuleEntry*>(dlsym(library, "stageModule"));
    if (!entry) throw Error("the module has no entry");

    auto module = make<Module>();
    module->types_ = *entry->types;
    return module;
}

Ref<Module> Module::load(const std::string& path) { return load(files::read(path)); }

Ref<ModuleRoot> Module::create(const std::string& type) {
    for (const ModuleType* known = types_; known; known = known->next)
        if (known->name == type) return known->create();
    throw Error("the module has no type " + type);
}

}  // namespace stage
