using Xunit.Sdk;
using Xunit.v3;

// The update batch and the log are one for each process.
[assembly: Parallelization(Mode = ParallelMode.None)]
