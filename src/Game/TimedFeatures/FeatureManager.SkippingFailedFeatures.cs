namespace RibbonRoom;

// Calls features one by one. An exception in one feature is logged once and does not affect the others.
public partial class FeatureManager
{
    private readonly HashSet<(string Feature, string Call)> _callsWithLoggedFailures = [];

    /// <summary>If one feature fails, the others are still called.</summary>
    /// <param name="callName">The name of the call in the log.</param>
    public void NotifyFeatures<T>(string callName, Action<T> notify)
    {
        foreach (var feature in GetHandlers<T>())
            RunAndLogFailure(feature!.GetType().Name, callName, () => notify(feature));
    }

    /// <summary>
    /// Calls all handlers, starting with the newest. Handlers can be added or removed during the calls: added handlers are not called, and
    /// no handler is called twice.
    /// </summary>
    private void ForEachHandlerNewestFirst(string callName, Action<FeatureHandlerBase> action)
    {
        var index = _activeHandlers.Count - 1;
        while (index >= 0)
        {
            var (id, handler) = _activeHandlers.GetAt(index);
            try
            {
                action(handler);
            }
            catch (Exception failure)
            {
                LogFailureOnce(handler.GetType().Name, callName, failure);
            }

            index = GetIndexOfNextOlderHandler(id, index);
        }
    }

    // The last call may have removed handlers, which shifts the others to lower indexes.
    private int GetIndexOfNextOlderHandler(int calledHandlerId, int indexBeforeCall)
    {
        var indexAfterCall = _activeHandlers.IndexOf(calledHandlerId);
        var wasRemoved = indexAfterCall < 0;
        return wasRemoved ? Math.Min(indexBeforeCall, _activeHandlers.Count) - 1 : indexAfterCall - 1;
    }

    private void RunAndLogFailure(string featureName, string callName, Action action)
    {
        try
        {
            action();
        }
        catch (Exception failure)
        {
            LogFailureOnce(featureName, callName, failure);
        }
    }

    // Logs only the first failure, because most calls are repeated in every frame.
    private void LogFailureOnce(string featureName, string callName, Exception failure)
    {
        if (_callsWithLoggedFailures.Add((featureName, callName)))
            LogManager.LogFailedAction($"{LOG_PREFIX}{featureName} failed in {callName} and is skipped", failure);
    }
}
