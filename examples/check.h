// What the examples do about a status. An error tells that an argument is wrong, so the program is: it says where, and
// ends. Warnings pass, since the work was done. Where memory ran out, the next call refuses the null pointer.
#include <stdio.h>
#include <stdlib.h>

#define CHECK(call)                                                                             \
    do {                                                                                        \
        int status = call;                                                                      \
        if (status < 0) {                                                                       \
            fprintf(stderr, "%s:%d: status %d from %s\n", __FILE__, __LINE__, status, #call);   \
            exit(1);                                                                            \
        }                                                                                       \
    } while (0)
