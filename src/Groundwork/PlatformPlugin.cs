using System.Runtime.CompilerServices;

namespace Groundwork;

/// <summary>
/// Holds what the build for a platform has plugged in, and is the only way to it. That may throw what it likes, at once or later: it counts
/// as no answer. It is made with the first question; if that fails, one some seconds later tries again.
/// </summary>
/// <param name="createPlugin">May answer that there is none.</param>
/// <param name="subscribe">Registers for its events.</param>
public sealed class PlatformPlugin<T>(Func<T?> createPlugin, Action<T>? subscribe = null)
    where T : class
{
    private const float RetrySeconds = 3;

    private readonly HashSet<(string Call, Type Failure)> _loggedFailures = [];
    private T? _plugin;
    private double _nextTryTime;

    /// <summary>What it has thrown last.</summary>
    public Exception? LastFailure { get; private set; }

    /// <returns>No answer is false, 0 or nothing.</returns>
    public TAnswer? CallAndLogErrors<TAnswer>(Func<T, TAnswer> question, [CallerArgumentExpression(nameof(question))] string call = "")
    {
        try
        {
            return GetPlugin() is { } part ? question(part) : default;
        }
        catch (Exception failure)
        {
            // What waits for nothing cannot blame the line: this is a fault, if only of the part.
            LogFailure(call, failure, LogManager.LogError);
            return default;
        }
    }

    public async Task<TAnswer?> CallAndLogErrors<TAnswer>(
        Func<T, Task<TAnswer>> question,
        [CallerArgumentExpression(nameof(question))] string call = ""
    )
    {
        try
        {
            return GetPlugin() is { } part ? await question(part) : default;
        }
        // Also a cancellation: so ends a request that has taken too long.
        catch (Exception failure)
        {
            LogFailure(call, failure, LogManager.LogWarningAlways);
            return default;
        }
    }

    /// <returns>Whether it was taken.</returns>
    public bool TryCall(Action<T> notice, [CallerArgumentExpression(nameof(notice))] string call = "") =>
        CallAndLogErrors(
            part =>
            {
                notice(part);
                return true;
            },
            call
        );

    private T? GetPlugin()
    {
        // Another game in the same run begins to count anew.
        if (_plugin != null || _nextTryTime - Time.RealSeconds is > 0 and <= RetrySeconds)
            return _plugin;
        _nextTryTime = Time.RealSeconds + RetrySeconds;
        var part = createPlugin();
        if (part != null)
            subscribe?.Invoke(part);
        return _plugin = part;
    }

    /// <summary>Some things are asked in every frame, so each failure is told once.</summary>
    private void LogFailure(string call, Exception failure, Action<string> log)
    {
        LastFailure = failure;
        if (_loggedFailures.Add((call, failure.GetType())))
            log($"No answer to {call}: {failure}");
    }
}
