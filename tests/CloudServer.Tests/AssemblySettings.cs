using Xunit.Sdk;
using Xunit.v3;

// Each test has a cloud of its own, and some take long.
[assembly: Parallelization(Mode = ParallelMode.All)]
