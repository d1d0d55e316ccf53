// The engine and the game are one to a process, so tests take turns; .ci/run spreads the folders over several processes.
[assembly: CollectionBehavior(DisableTestParallelization = true)]
