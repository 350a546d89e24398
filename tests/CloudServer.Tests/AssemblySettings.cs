using Xunit.Sdk;
using Xunit.v3;

// Each test has a cloud of its own. Running more in parallel would only create more databases.
[assembly: Parallelization(Mode = ParallelMode.All, MaxThreads = 4)]
[assembly: AssemblyFixture(typeof(CloudServer.Tests.Postgres.Cleanup))]
