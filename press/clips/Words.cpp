/*
 * Cuts a line into words and hands them out from left to right, with next_ as the place reached.
 * The Take methods demand a word, TakeIf only tries, and End makes sure that nothing is left over.
 * Failures throw a Fault that carries the file and the line.
 */
#include "press/clips/Words.h"

#include <charconv>
#include <cmath>
#include <optional>
#include <sstream>

#include "press/Press.h"

namespace press {

Words::Words(const std::filesystem::path& file, int line, std::string_view text)
    : file_(file), line_(line), indented_(text.starts_with(' ') || text.starts_with('\t')) {
  // A '#' starts a comment, even within a word; without one, find gives npos and the whole line is
  // kept.
  std::istringstream words{std::string(text.substr(0, text.find('#')))};
  for (std::string word; words >> word;) words_.push_back(std::move(word));
}

const std::string& Words::Peek() const {
  static const std::string none;
  return Done() ? none : words_[next_];
}

std::string Words::Take(const std::string& expected) {
  if (Done()) Fail("expected " + expected + " at the end of the line");
  return words_[next_++];
}

namespace {

std::optional<double> Number(std::string_view word) {
  double value = 0;
  const char* end = word.data() + word.size();
  const auto read = std::from_chars(word.data(), end, value);
  // The whole word must be a finite number, so "1.5s", "+3" and "inf" are refused.
  if (read.ec != std::errc() || read.ptr != end || !std::isfinite(value)) return std::nullopt;
  return value;
}

}  // namespace

double Words::TakeNumber(const std::string& expected) {
  const std::string word = Take(expected);
  const auto number = Number(word);
  if (!number) Fail("expected " + expected + ", found '" + word + "'");
  return *number;
}

std::pair<double, double> Words::TakePair(const std::string& expected) {
  const std::string word = Take(expected);
  // Without a colon the second part is empty, which is no number, so the word fails below.
  const auto colon = std::min(word.find(':'), word.size());
  const auto first = Number(std::string_view(word).substr(0, colon));
  const auto second = Number(std::string_view(word).substr(std::min(colon + 1, word.size())));
  if (!first || !second) Fail("expected " + expected + ", found '" + word + "'");
  return {*first, *second};
}

bool Words::TakeIf(std::string_view word) {
  if (Done() || words_[next_] != word) return false;
  ++next_;
  return true;
}

// Done comes first, so a word that was already taken can't be dropped.
bool Words::DropLast(std::string_view word) {
  if (Done() || words_.back() != word) return false;
  words_.pop_back();
  return true;
}

void Words::End() const {
  if (!Done()) Fail("expected the end of the line, found '" + Peek() + "'");
}

void Words::Fail(const std::string& what) const {
  throw Fault(file_, line_, what);
}

void ForEachLine(const std::filesystem::path& file, const std::function<void(Words&)>& read) {
  std::istringstream lines(ReadFile(file));
  // Empty lines and comments are counted too, so that messages give the line as an editor shows
  // it.
  int number = 0;
  for (std::string line; std::getline(lines, line);)
    if (Words words(file, ++number, line); !words.Empty()) read(words);
}

}  // namespace press
