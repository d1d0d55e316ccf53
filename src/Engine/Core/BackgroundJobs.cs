namespace Engine;

/// <summary>
/// Runs work on another thread. If tests control the game's clock, the work runs on the calling thread, so that each run gives the same
/// result.
/// </summary>
public static class BackgroundJobs
{
    public static bool RunsJobsOnCallingThread { get; set; }

    public static Task Run(Action work) =>
        Run(() =>
        {
            work();
            return true;
        });

    public static Task<T> Run<T>(Func<T> work)
    {
        if (!RunsJobsOnCallingThread)
            return Task.Run(work);
        try
        {
            return Task.FromResult(work());
        }
        catch (Exception failure)
        {
            return Task.FromException<T>(failure);
        }
    }
}
