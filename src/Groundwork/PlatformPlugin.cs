using System.Runtime.CompilerServices;

namespace Groundwork;

/// <summary>
/// Holds what the build for a platform has plugged in, and is the only way to it. That may throw what it likes, at once or later: it counts
/// as no answer. It is made with the first question; if that fails, one some seconds later tries again.
/// </summary>
/// <param name="make">May answer that there is none.</param>
/// <param name="listen">Registers for its events.</param>
public sealed class PlatformPlugin<T>(Func<T?> make, Action<T>? listen = null)
    where T : class
{
    private const float SecondsToNextTry = 3;

    private readonly HashSet<(string Call, Type Failure)> _told = [];
    private T? _part;
    private double _nextTry;

    /// <summary>What it has thrown last.</summary>
    public Exception? Failure { get; private set; }

    /// <returns>No answer is false, 0 or nothing.</returns>
    public TAnswer? Ask<TAnswer>(Func<T, TAnswer> question, [CallerArgumentExpression(nameof(question))] string call = "")
    {
        try
        {
            return Find() is { } part ? question(part) : default;
        }
        catch (Exception failure)
        {
            // What waits for nothing cannot blame the line: this is a fault, if only of the part.
            Note(call, failure, LogManager.LogError);
            return default;
        }
    }

    public async Task<TAnswer?> Ask<TAnswer>(Func<T, Task<TAnswer>> question, [CallerArgumentExpression(nameof(question))] string call = "")
    {
        try
        {
            return Find() is { } part ? await question(part) : default;
        }
        // Also a cancellation: so ends a request that has taken too long.
        catch (Exception failure)
        {
            Note(call, failure, LogManager.LogWarningToAll);
            return default;
        }
    }

    /// <returns>Whether it was taken.</returns>
    public bool Tell(Action<T> notice, [CallerArgumentExpression(nameof(notice))] string call = "") =>
        Ask(
            part =>
            {
                notice(part);
                return true;
            },
            call
        );

    private T? Find()
    {
        // Another game in the same run begins to count anew.
        if (_part != null || _nextTry - Time.RealNow is > 0 and <= SecondsToNextTry)
            return _part;
        _nextTry = Time.RealNow + SecondsToNextTry;
        var part = make();
        if (part != null)
            listen?.Invoke(part);
        return _part = part;
    }

    /// <summary>Some things are asked in every frame, so each failure is told once.</summary>
    private void Note(string call, Exception failure, Action<string> log)
    {
        Failure = failure;
        if (_told.Add((call, failure.GetType())))
            log($"No answer to {call}: {failure}");
    }
}
