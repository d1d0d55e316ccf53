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
        var isAdded = _activeHandlers.TryAdd(handler.ID, handler);
        if (isAdded)
        {
            if (handler is IEventReceiverBase receiver)
                EventBus.Register(receiver);
            return;
        }
        var other = _activeHandlers[handler.ID];
        if (other != handler)
            LogManager.LogWarningAlways($"{LOG_PREFIX}{handler.GetType().Name} stays off: {other.GetType().Name} has its ID {handler.ID}");
    }

    public void RemoveHandler(int featureID)
    {
        var wasRemoved = _activeHandlers.Remove(featureID, out var handler);
        if (wasRemoved && handler is IEventReceiverBase receiver)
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

            // The action may have removed handlers, which shifts the others to lower indexes.
            var newIndex = _activeHandlers.IndexOf(id);
            var wasRemoved = newIndex < 0;
            index = wasRemoved ? Math.Min(index, _activeHandlers.Count) - 1 : newIndex - 1;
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
