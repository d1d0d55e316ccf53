/*
 * Starts the features of a save, updates their handlers and finds handlers for other code.
 * InitializeHandlers schedules the recurring events first, then lets each enabled feature start
 * its own handlers, and starts BoardWeekHandler after them. UpdateFeatures calls the handlers and
 * then checks whether the event schedule is due. The handler lookups read the same dictionary of
 * active handlers and, except for FindRecurringEvent, pass over those that are unavailable.
 */
namespace RibbonRoom;

public partial class FeatureManager : IRunningFeatures
{
    private const string LOG_PREFIX = "MasterFeatureHandler: ";

    private bool _areHandlersInitialized;

    public BoardWeekHandler BoardWeekHandler { get; } = new();

    IBoardWeeks IRunningFeatures.BoardWeeks => BoardWeekHandler;

    public DailyCalendar DailyCalendar { get; } = new();

    public static void LogFeatureMessage(object message) => LogManager.LogDebug(LOG_PREFIX + message);

    /// <summary>Starts all features once. Does nothing while a new player has no save.</summary>
    public void InitializeHandlers(PlayerSave? playerSave)
    {
        if (playerSave == null || _areHandlersInitialized)
            return;
        LogFeatureMessage("InitializeFeatures started");
        var startedAt = Environment.TickCount64;
        playerSave.FeatureEntity ??= FeatureEntity.CreateFeatureEntity();
        // While no card album is active, card packs in rewards are replaced by placeholder items.
        InactiveFeatureItemReplacer.AddFeatureItemAndPlaceholderPairs(
            FeatureType.CardCollection,
            CardAlbumFeature.RemoteConfig.Value.BackupConfigs
        );
        // Fills RecurringEventSchedule before the features start their handlers, and sets
        // _featureCalendar, which ScheduleWeeks needs below.
        ReadFeatureCalendar();
        foreach (var feature in FeatureList.EnabledFeatures)
            RunAndLogFailure(feature.Name, nameof(GameFeature.StartHandlers), () => feature.StartHandlers(this, playerSave));
        BoardWeekHandler.ScheduleWeeks(_featureCalendar);
        StartHandler(BoardWeekHandler);
        CurrentGame.EnergyMultiplier.Initialize(playerSave);
        _areHandlersInitialized = true;
        LogFeatureMessage($" Initialize Finished time: {Environment.TickCount64 - startedAt}");
    }

    public void UpdateFeatures()
    {
        ForEachHandlerNewestFirst(nameof(FeatureHandlerBase.UpdateFeature), handler => handler.UpdateFeature());
        // Comes after the handlers, so a schedule update that one of them requests can happen in
        // the same call, unless a popup is open.
        UpdateEventScheduleIfDue();
    }

    public void UpdateFeaturesOnEventBoard() =>
        ForEachHandlerNewestFirst(nameof(IFeatureUpdatedOnEventBoard.UpdateOnEventBoard), handler =>
            (handler as IFeatureUpdatedOnEventBoard)?.UpdateOnEventBoard()
        );

    /// <summary>
    /// If several available handlers match, the one registered first is returned.
    /// </summary>
    public T? GetHandler<T>()
        where T : class
    {
        foreach (var (_, handler) in _activeHandlers)
            if (handler is T found && handler.IsAvailable)
                return found;
        return null;
    }

    public T? GetHandler<T>(int featureID)
        where T : class => _activeHandlers.GetValueOrDefault(featureID) is { IsAvailable: true } handler ? handler as T : null;

    /// <summary>
    /// Also finds unavailable handlers, so that the scheduling does not replace a run that is still
    /// in progress.
    /// </summary>
    public T? FindRecurringEvent<T>(int eventId)
        where T : class => _activeHandlers.GetValueOrDefault(eventId) as T;

    /// <summary>
    /// Adds the handlers of this type to the given list. Callers that run often can reuse the list, which saves memory allocations.
    /// </summary>
    public void AddHandlersToList<T>(List<T> handlers)
    {
        // Only appends, so a caller that reuses the list has to clear it first.
        foreach (var (_, handler) in _activeHandlers)
            if (handler is T match && handler.IsAvailable)
                handlers.Add(match);
    }

    /// <summary>
    /// Returns a new list, so handlers can be added or removed while a caller goes through it.
    /// </summary>
    public List<T> GetHandlers<T>() => [.. _activeHandlers.Values.Where(handler => handler.IsAvailable).OfType<T>()];

    public BoardItemSetData? FindItemSetOfFeatureWithoutConfig(int itemSetId) => ItemsOfFeaturesWithoutConfig.FindItemSet(itemSetId);
}
