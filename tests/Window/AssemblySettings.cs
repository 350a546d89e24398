using Xunit.Sdk;
using Xunit.v3;

// One stage runs at a time.
[assembly: Parallelization(Mode = ParallelMode.None)]
