#include <cstdio>

int main() { std::puts("Spool Street"); }
