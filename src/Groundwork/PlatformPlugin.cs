using System.Runtime.CompilerServices;

namespace Groundwork;

/// <summary>
/// Gives access to an object that the build for a platform provides. All calls must go through this class, because the object may throw at
/// any time. The caller then gets the default value. If the creation of the object fails, a call some seconds later tries again.
/// </summary>
/// <param name="createPlugin">Creates the object. Can return null if there is none.</param>
public sealed class PlatformPlugin<T>(Func<T?> createPlugin, Action<T>? subscribe = null)
    where T : class
{
    private const float SecondsBetweenPluginCreationAttempts = 3;

    private readonly HashSet<(string Call, Type Failure)> _loggedFailures = [];
    private T? _plugin;
    private double _nextPluginCreationAttemptTime;

    /// <summary>The last exception that the object has thrown.</summary>
    public Exception? LastFailure { get; private set; }

    /// <summary>Creates the object if it does not exist yet.</summary>
    /// <returns>True if the object exists.</returns>
    public bool TryCreatePlugin() => CallPluginAndLogErrors(_ => true);

    /// <returns>The answer, or the default value if there is none.</returns>
    public TAnswer? CallPluginAndLogErrors<TAnswer>(
        Func<T, TAnswer> function,
        [CallerArgumentExpression(nameof(function))] string callName = ""
    )
    {
        try
        {
            var plugin = GetOrCreatePlugin();
            return plugin == null ? default : function(plugin);
        }
        catch (Exception failure)
        {
            // Logged as an error of the plugin, because a synchronous call does not depend on the network connection.
            LogFailure(callName, failure, LogManager.LogError);
            return default;
        }
    }

    public async Task<TAnswer?> CallPluginAndLogErrors<TAnswer>(
        Func<T, Task<TAnswer>> function,
        [CallerArgumentExpression(nameof(function))] string callName = ""
    )
    {
        try
        {
            var plugin = GetOrCreatePlugin();
            return plugin == null ? default : await function(plugin);
        }
        // Cancellations are caught too, because a request that takes too long may be canceled.
        catch (Exception failure)
        {
            LogFailure(callName, failure, LogManager.LogWarningAlways);
            return default;
        }
    }

    /// <returns>True if the call succeeded.</returns>
    public bool TryCallPlugin(Action<T> action, [CallerArgumentExpression(nameof(action))] string callName = "") =>
        CallPluginAndLogErrors(
            part =>
            {
                action(part);
                return true;
            },
            callName
        );

    private T? GetOrCreatePlugin()
    {
        if (_plugin != null)
            return _plugin;
        var secondsToNextAttempt = _nextPluginCreationAttemptTime - Time.RealSeconds;
        // The game's time starts at 0 again after a restart, so the remaining time is then above the normal interval.
        var hasTimeStartedAgainAtZero = secondsToNextAttempt > SecondsBetweenPluginCreationAttempts;
        if (secondsToNextAttempt > 0 && !hasTimeStartedAgainAtZero)
            return null;
        _nextPluginCreationAttemptTime = Time.RealSeconds + SecondsBetweenPluginCreationAttempts;
        var plugin = createPlugin();
        if (plugin != null)
            subscribe?.Invoke(plugin);
        _plugin = plugin;
        return plugin;
    }

    /// <summary>Logs each failure only once, because some calls are made in every frame.</summary>
    private void LogFailure(string call, Exception failure, Action<string> log)
    {
        LastFailure = failure;
        var isFirst = _loggedFailures.Add((call, failure.GetType()));
        if (isFirst)
            log($"No answer to {call}: {failure}");
    }
}
