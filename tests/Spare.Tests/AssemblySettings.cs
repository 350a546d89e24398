using Xunit.Sdk;
using Xunit.v3;

// Much of the application is one for each process: the stage, the services, the update batch.
[assembly: Parallelization(Mode = ParallelMode.None)]
