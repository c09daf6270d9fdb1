// spoolpress CONTENT DATA: brings the shipped data up to date with the content.
#include <cstdio>

#include "press/Subjects.h"

int main(int count, char** values) {
  if (count != 3) {
    std::fputs("spoolpress CONTENT DATA\n", stderr);
    return 2;
  }
  std::setvbuf(stdout, nullptr, _IOLBF, 0);  // whoever waits sees each line at once, also through a pipe
  const auto say = [](const std::string& line) { std::printf("pressing %s\n", line.c_str()); };
  const std::vector<std::string> faults = press::Press({values[1], values[2]}, press::allSubjects, say);
  for (const std::string& fault : faults) std::fprintf(stderr, "%s\n", fault.c_str());
  return faults.empty() ? 0 : 1;
}
