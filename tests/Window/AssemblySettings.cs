using Xunit.Sdk;
using Xunit.v3;

// Each class has a screen and a program of its own, and mostly waits for them. Only the gallery runs on a stage here.
[assembly: Parallelization(Mode = ParallelMode.Collections, MaxThreads = 4)]
