// Pictures in the terminal, for the examples.
#include <stdio.h>

enum { columns = 72 };

// A bar for each column, as high as the picture where it is 1.
static void draw(const float* bars, int rows) {
    static const char* const blocks[] = {" ", "▁", "▂", "▃", "▄", "▅", "▆", "▇", "█"};
    for (int row = rows - 1; row >= 0; row--) {
        for (int c = 0; c < columns; c++) {
            int eighths = (int)(8 * rows * bars[c] + 0.5f) - 8 * row;
            printf("%s", blocks[eighths < 0 ? 0 : eighths > 8 ? 8 : eighths]);
        }
        printf("\n");
    }
}
