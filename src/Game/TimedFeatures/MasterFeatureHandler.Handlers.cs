namespace RibbonRoom;

// The handlers at work. Whatever fails in one of them is logged once and stops none of the others.
public partial class MasterFeatureHandler
{
    private readonly OrderedDictionary<int, FeatureHandlerBase> _processingHandlers = [];
    private readonly HashSet<(string Feature, string Call)> _failed = [];
    private int _lastGivenID;

    /// <summary>Starts a feature. One that fails is left out, and the others go on.</summary>
    public void StartHandler(FeatureHandlerBase handler, bool isDisabled = false)
    {
        var startedAt = Environment.TickCount64;
        try
        {
            // Below zero, where no feature has a number of its own.
            if (handler.ID == 0)
                handler.ID = --_lastGivenID;
            handler.BindToParent(this);
            if (isDisabled)
            {
                handler.Disable();
                return;
            }
            handler.Initialize();
            ActivateProcessingHandler(handler);
            (handler as IBoardItemHandler)?.AddSpawnerRecords(SpawnerManager.Instance);
            Log($"Initialize Finished ID: {handler.ID}: time: {Environment.TickCount64 - startedAt}");
        }
        catch (Exception failure)
        {
            LogManager.LogFailure($"MasterFeatureHandler Initialize Error: {handler.GetType().Name} ID: {handler.ID} StackTrace", failure);
        }
    }

    /// <summary>From now on the handler is ticked, found by others, and hears the events for which it is a receiver.</summary>
    public void ActivateProcessingHandler(FeatureHandlerBase handler)
    {
        if (!_processingHandlers.TryAdd(handler.ID, handler))
        {
            if (_processingHandlers[handler.ID] is var other && other != handler)
                LogManager.LogWarningToAll(
                    $"{LOG_PREFIX}{handler.GetType().Name} stays off: {other.GetType().Name} has its ID {handler.ID}"
                );
        }
        else if (handler is IEventReceiverBase receiver)
            EventBus.Register(receiver);
    }

    public void RemoveHandler(int featureID)
    {
        if (_processingHandlers.Remove(featureID, out var handler) && handler is IEventReceiverBase receiver)
            EventBus.UnRegister(receiver);
    }

    public void RemoveHandlers()
    {
        NewestFirst(nameof(FeatureHandlerBase.RemoveCompletely), handler => handler.RemoveCompletely());
        // One that failed in its farewell goes all the same.
        foreach (var id in _processingHandlers.Keys.ToList())
            RemoveHandler(id);
        _failed.Clear();
    }

    /// <summary>Handlers may come and go meanwhile: a new one waits for the next walk, and none is visited twice.</summary>
    private void NewestFirst(string call, Action<FeatureHandlerBase> visit)
    {
        for (int i = _processingHandlers.Count - 1; i >= 0; i--)
        {
            var (id, handler) = _processingHandlers.GetAt(i);
            try
            {
                visit(handler);
            }
            catch (Exception failure)
            {
                ReportFailure(handler.GetType().Name, call, failure);
            }
            i = _processingHandlers.IndexOf(id) is >= 0 and var place ? place : Math.Min(i, _processingHandlers.Count);
        }
    }

    private void Guarded(string feature, string call, Action step)
    {
        try
        {
            step();
        }
        catch (Exception failure)
        {
            ReportFailure(feature, call, failure);
        }
    }

    // Most calls come in every frame.
    private void ReportFailure(string feature, string call, Exception failure)
    {
        if (_failed.Add((feature, call)))
            LogManager.LogFailure($"{LOG_PREFIX}{feature} fails in {call} and is passed over", failure);
    }
}
