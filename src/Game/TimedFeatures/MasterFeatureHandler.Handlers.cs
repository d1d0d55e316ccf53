namespace RibbonRoom;

// The handlers at work. Whatever fails in one of them is logged once and stops none of the others.
public partial class MasterFeatureHandler
{
    private readonly OrderedDictionary<int, FeatureHandlerBase> _activeHandlers = [];
    private readonly HashSet<(string Feature, string Call)> _failedCalls = [];
    private int _lastAssignedId;

    /// <summary>Starts a feature. One that fails is left out, and the others go on.</summary>
    public void StartHandler(FeatureHandlerBase handler, bool isDisabled = false)
    {
        var startedAt = Environment.TickCount64;
        try
        {
            // Below zero, where no feature has a number of its own.
            if (handler.ID == 0)
                handler.ID = --_lastAssignedId;
            handler.SetMasterFeatureHandler(this);
            if (isDisabled)
            {
                handler.OnDisabledByConfig();
                return;
            }
            handler.Initialize();
            RegisterHandler(handler);
            (handler as IItemSetHandler)?.AddSpawnerConfigs(ItemConfigRegistry.Instance);
            Log($"Initialize Finished ID: {handler.ID}: time: {Environment.TickCount64 - startedAt}");
        }
        catch (Exception failure)
        {
            LogManager.LogFailure($"MasterFeatureHandler Initialize Error: {handler.GetType().Name} ID: {handler.ID} StackTrace", failure);
        }
    }

    /// <summary>From now on the handler is ticked, found by others, and hears the events for which it is a receiver.</summary>
    public void RegisterHandler(FeatureHandlerBase handler)
    {
        if (!_activeHandlers.TryAdd(handler.ID, handler))
        {
            if (_activeHandlers[handler.ID] is var other && other != handler)
                LogManager.LogWarningAlways(
                    $"{LOG_PREFIX}{handler.GetType().Name} stays off: {other.GetType().Name} has its ID {handler.ID}"
                );
        }
        else if (handler is IEventReceiverBase receiver)
            EventBus.Register(receiver);
    }

    public void RemoveHandler(int featureID)
    {
        if (_activeHandlers.Remove(featureID, out var handler) && handler is IEventReceiverBase receiver)
            EventBus.UnRegister(receiver);
    }

    public void RemoveAllHandlers()
    {
        ForEachHandlerNewestFirst(nameof(FeatureHandlerBase.RemoveFeature), handler => handler.RemoveFeature());
        // One that failed in its farewell goes all the same.
        foreach (var id in _activeHandlers.Keys.ToList())
            RemoveHandler(id);
        _failedCalls.Clear();
    }

    /// <summary>Handlers may come and go meanwhile: a new one waits for the next walk, and none is visited twice.</summary>
    private void ForEachHandlerNewestFirst(string callName, Action<FeatureHandlerBase> action)
    {
        for (int i = _activeHandlers.Count - 1; i >= 0; i--)
        {
            var (id, handler) = _activeHandlers.GetAt(i);
            try
            {
                action(handler);
            }
            catch (Exception failure)
            {
                LogFailureOnce(handler.GetType().Name, callName, failure);
            }
            i = _activeHandlers.IndexOf(id) is >= 0 and var place ? place : Math.Min(i, _activeHandlers.Count);
        }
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

    // Most calls come in every frame.
    private void LogFailureOnce(string feature, string call, Exception failure)
    {
        if (_failedCalls.Add((feature, call)))
            LogManager.LogFailure($"{LOG_PREFIX}{feature} fails in {call} and is passed over", failure);
    }
}
