using Xunit.Sdk;
using Xunit.v3;

// The engine has static state, so tests cannot run in parallel.
[assembly: Parallelization(Mode = ParallelMode.None)]
