// The typefaces of the interface, as their packages bring them, each family with its licence.
#include "press/Subjects.h"

namespace press {

std::vector<Job> FontJobs(const std::filesystem::path& content) {
  constexpr struct {
    const char *file, *place;
  } files[] = {
      {"/usr/share/fonts/truetype/manrope/Manrope-ExtraBold.ttf", "fonts/Manrope-ExtraBold.ttf"},
      {"/usr/share/fonts/truetype/manrope/Manrope-Bold.ttf", "fonts/Manrope-Bold.ttf"},
      {"/usr/share/fonts/truetype/manrope/Manrope-SemiBold.ttf", "fonts/Manrope-SemiBold.ttf"},
      {"/usr/share/doc/fonts-manrope/copyright", "fonts/Manrope-Licence.txt"},
      {"/usr/share/fonts/truetype/vollkorn/Vollkorn-Black.ttf", "fonts/Vollkorn-Black.ttf"},
      {"/usr/share/doc/fonts-vollkorn/copyright", "fonts/Vollkorn-Licence.txt"},
      {"/usr/share/fonts/opentype/noto/NotoSansCJK-Bold.ttc", "fonts/NotoSansCJK-Bold.ttc"},
      {"/usr/share/doc/fonts-noto-cjk/copyright", "fonts/NotoSansCJK-Licence.txt"},
  };
  std::vector<Job> jobs;
  for (const auto& [file, place] : files) jobs.push_back(CopyJob(file, place));
  return jobs;
}

}  // namespace press
