namespace RibbonRoom;

// Starts, calls and removes the handlers of features. An exception in one feature is logged and does not affect the others.
public partial class FeatureManager
{
    private readonly OrderedDictionary<int, FeatureHandlerBase> _activeHandlers = [];
    private readonly HashSet<(string Feature, string Call)> _callsWithLoggedFailures = [];
    private int _lastAssignedFeatureId;

    /// <summary>Starts a feature. A feature that fails to start is left out.</summary>
    public void StartHandler(FeatureHandlerBase handler, bool isDisabledByConfig = false)
    {
        var startedAt = Environment.TickCount64;
        try
        {
            // Assigned ids are negative, because the fixed ids of features are positive.
            if (handler.ID == 0)
                handler.ID = --_lastAssignedFeatureId;
            handler.SetFeatureManager(this);
            if (isDisabledByConfig)
            {
                handler.OnDisabledByConfig();
                return;
            }
            handler.Initialize();
            RegisterHandler(handler);
            (handler as IFeatureWithItemSets)?.AddSpawnerConfigs(ItemConfigRegistry.Instance);
            LogFeatureMessage($"Initialize Finished ID: {handler.ID}: time: {Environment.TickCount64 - startedAt}");
        }
        catch (Exception failure)
        {
            LogManager.LogFailedAction(
                $"MasterFeatureHandler Initialize Error: {handler.GetType().Name} ID: {handler.ID} StackTrace",
                failure
            );
        }
    }

    public void RegisterHandler(FeatureHandlerBase handler)
    {
        var isAdded = _activeHandlers.TryAdd(handler.ID, handler);
        if (isAdded)
        {
            if (handler is IEventReceiverBase receiver)
                EventBus.Register(receiver);
            return;
        }
        var other = _activeHandlers[handler.ID];
        if (other != handler)
            LogManager.LogWarningAlways(
                $"{LOG_PREFIX}{handler.GetType().Name} is switched off, because {other.GetType().Name} has the same ID {handler.ID}"
            );
    }

    public void RemoveHandler(int featureID)
    {
        var wasRemoved = _activeHandlers.Remove(featureID, out var handler);
        if (wasRemoved && handler is IEventReceiverBase receiver)
            EventBus.Unregister(receiver);
    }

    public void RemoveAllHandlers()
    {
        ForEachHandlerNewestFirst(nameof(FeatureHandlerBase.RemoveFeatureHandler), handler => handler.RemoveFeatureHandler());
        // Handlers that have failed to remove themselves are removed here.
        foreach (var id in _activeHandlers.Keys.ToList())
            RemoveHandler(id);
        _callsWithLoggedFailures.Clear();
    }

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

            index = GetIndexOfHandlerToCallNext(id, index);
        }
    }

    // The last call may have removed handlers, which shifts the others to lower indexes.
    private int GetIndexOfHandlerToCallNext(int calledHandlerId, int indexBeforeCall)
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
