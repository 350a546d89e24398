using Xunit.Sdk;
using Xunit.v3;

// Each test has a cloud of its own, and some take long. More at once would only make more databases.
[assembly: Parallelization(Mode = ParallelMode.All, MaxThreads = 4)]
