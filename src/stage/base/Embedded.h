#pragma once

// Puts a file of the build into the program as it stands, from NAME up to NAME_end.
#define EMBEDDED_FILE(name, file)                                                            \
    asm(".section .rodata\n"                                                                 \
        ".hidden " #name "\n.hidden " #name                                                  \
        "_end\n"                                                                             \
        ".global " #name "\n.global " #name "_end\n" #name ":\n.incbin \"" file "\"\n" #name \
        "_end:\n"                                                                            \
        ".previous\n");                                                                      \
    extern "C" const char name[], name##_end[]
