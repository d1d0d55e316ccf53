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
            var plugin = GetPlugin();
            return plugin == null ? default : question(plugin);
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
            var plugin = GetPlugin();
            return plugin == null ? default : await question(plugin);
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
        // A restarted game counts its seconds from 0 again. A longer wait than RetrySeconds is left over from before and does not count.
        var secondsToNextTry = _nextTryTime - Time.RealSeconds;
        var isWaiting = secondsToNextTry is > 0 and <= RetrySeconds;
        if (_plugin != null || isWaiting)
            return _plugin;
        _nextTryTime = Time.RealSeconds + RetrySeconds;
        var plugin = createPlugin();
        if (plugin != null)
            subscribe?.Invoke(plugin);
        _plugin = plugin;
        return plugin;
    }

    /// <summary>Some things are asked in every frame, so each failure is told once.</summary>
    private void LogFailure(string call, Exception failure, Action<string> log)
    {
        LastFailure = failure;
        var isFirst = _loggedFailures.Add((call, failure.GetType()));
        if (isFirst)
            log($"No answer to {call}: {failure}");
    }
}
