/*
 * Keeps the running handlers in a dictionary keyed by ID, in the order in which they were
 * registered. StartHandler gives a handler its ID and this manager, initializes it and passes it
 * to RegisterHandler, which also subscribes it to the event bus if it receives events.
 * RemoveHandler undoes both steps, and RemoveAllHandlers uses it for those still left after each
 * handler was asked to remove itself.
 */
namespace RibbonRoom;

// Starts and removes the handlers of features.
public partial class FeatureManager
{
    private readonly OrderedDictionary<int, FeatureHandlerBase> _activeHandlers = [];
    /// <summary>
    /// Counts down, so the first two generated IDs are -1 and -2. Removing handlers does not reset
    /// it.
    /// </summary>
    private int _lastGeneratedFeatureId;

    /// <summary>Starts a feature. A feature that fails to start is left out.</summary>
    public void StartHandler(FeatureHandlerBase handler, bool isDisabledByConfig = false)
    {
        var startedAt = Environment.TickCount64;
        try
        {
            // Generated ids are negative, because the fixed ids of features are positive.
            if (handler.ID == 0)
                handler.ID = --_lastGeneratedFeatureId;
            handler.SetFeatureManager(this);
            if (isDisabledByConfig)
            {
                handler.OnDisabledByConfig();
                return;
            }
            // Runs before the registration, so an exception here skips it and the handler gets no
            // updates through the dictionary.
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
        // The first handler keeps the ID. Registering the same instance again changes nothing and
        // logs nothing.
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
        // A feature that fails again after this point is logged again.
        _callsWithLoggedFailures.Clear();
    }
}
