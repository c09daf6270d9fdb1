// One line of a clip text, cut into words; its faults name file and line.
#pragma once

#include <filesystem>
#include <functional>
#include <string>
#include <vector>

namespace press {

class Words {
 public:
  Words(const std::filesystem::path& file, int line, std::string_view text);

  bool Empty() const { return words_.empty(); }
  bool Indented() const { return indented_; }
  bool Done() const { return next_ == words_.size(); }
  const std::string& Peek() const;  // empty at the end
  std::string Take(const std::string& expected);
  double TakeNumber(const std::string& expected);
  std::pair<double, double> TakePair(const std::string& expected);  // "0.5:1"
  bool TakeIf(std::string_view word);
  bool DropLast(std::string_view word);
  void End() const;  // nothing may be left

  [[noreturn]] void Fail(const std::string& what) const;

 private:
  std::filesystem::path file_;
  int line_;
  bool indented_;
  std::vector<std::string> words_;
  std::size_t next_ = 0;
};

// Calls `read` for every line that says something.
void ForEachLine(const std::filesystem::path& file, const std::function<void(Words&)>& read);

}  // namespace press
