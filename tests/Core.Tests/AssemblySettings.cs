using Xunit.Sdk;
using Xunit.v3;

// The update batch and the log exist once per process.
[assembly: Parallelization(Mode = ParallelMode.None)]
