using Xunit.Sdk;
using Xunit.v3;

// The stage, the services and the update batch exist once per process.
[assembly: Parallelization(Mode = ParallelMode.None)]
