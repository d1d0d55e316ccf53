namespace Groundwork;

/// <summary>Calls what the build for a platform has plugged in. Whatever that throws, at once or later, counts as no answer.</summary>
public static class Plugged
{
    public static async Task<T?> Ask<T>(Func<Task<T>> question)
    {
        try
        {
            return await question();
        }
        // Also a cancellation: so ends a request that has taken too long.
        catch (Exception failure)
        {
            LogManager.LogWarningAll($"No answer: {failure}");
            return default;
        }
    }

    /// <returns>Whether it was taken.</returns>
    public static bool Tell(Action notice)
    {
        try
        {
            notice();
            return true;
        }
        catch (Exception failure)
        {
            // What waits for nothing cannot blame the line: this is a fault, if only of the part.
            LogManager.LogFailure("Not taken", failure);
            return false;
        }
    }
}
