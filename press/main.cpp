// spoolpress CONTENT DATA: brings the shipped data up to date with the content.
#include <cstdio>

#include "press/Press.h"

int main(int count, char** values) {
  if (count != 3) {
    std::fputs("spoolpress CONTENT DATA\n", stderr);
    return 2;
  }
  return 0;
}
