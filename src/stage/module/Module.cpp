#include "stage/module/Module.h"

#include <dlfcn.h>
#include <elf.h>
#include <sys/mman.h>
#include <unistd.h>

#include <cerrno>
#include <cstring>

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

[[noreturn]] void fail() { throw Error(std::string("no memory for the module: ") + std::strerror(errno)); }

// The file has no folder, so none has to allow that programs are run from it. Returns its handle.
int fileOf(ByteView bytes) {
    const int file = memfd_create("module", MFD_CLOEXEC);
    if (file < 0) fail();
    while (!bytes.empty()) {
        const ssize_t written = write(file, bytes.data(), bytes.size());
        if (written > 0) bytes = bytes.subspan(static_cast<size_t>(written));
        if (written > 0 || errno == EINTR) continue;
        close(file);
        fail();
    }
    return file;
}

}  // namespace

std::string Module::fingerprint() { return STAGE_FINGERPRINT; }

// Looked for in the bytes, since loading alone would already run code made for another stage.
bool Module::suits(ByteView bytes) {
    return isWholeLibrary(bytes) && textOf(bytes).find(STAGE_MODULE_MARK + fingerprint()) != std::string_view::npos;
}

Ref<Module> Module::load(ByteView bytes) {
    if (!isWholeLibrary(bytes)) throw Error("the module is no program code, or only a part of it");
    if (!suits(bytes)) throw Error("the code is no module for this stage");

    // It stays open: the system takes another file under the same name for the same module.
    const int file = fileOf(bytes);
    void* library = dlopen(("/proc/self/fd/" + std::to_string(file)).c_str(), RTLD_NOW | RTLD_LOCAL | RTLD_NODELETE);
    if (!library) {
        close(file);
        throw Error(std::string("the module cannot be loaded: ") + dlerror());
    }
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
