// The publisher's services, tried by hand from the workshop.
#pragma once

namespace framework {

class TestSuites;

void AddOnlineSuites(TestSuites& suites);

}  // namespace framework
