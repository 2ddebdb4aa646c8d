// The least that a user does. It compiles as C and as C++.
#include <zeqsp.h>

int main(void) {
    Zeq16s x[3] = {1, 20, 300};
    return zeqsThreshold_GT_16s_I(x, 3, 20) == ZEQ_OK && x[2] == 20 ? 0 : 1;
}
