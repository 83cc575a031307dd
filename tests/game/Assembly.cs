// The engine has static state, so tests cannot run in parallel.
[assembly: CollectionBehavior(DisableTestParallelization = true)]
