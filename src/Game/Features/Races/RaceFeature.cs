namespace RibbonRoom;

/// <summary>
/// Base class of the races. If the configuration lacks rivals or chests, no new race starts, but a race that has already started continues.
/// </summary>
public abstract class RaceFeature<T>(int eventID, string configuration) : RecurringEventFeature<T>(eventID, configuration)
    where T : RaceConfig, new()
{
    protected sealed override IEnumerable<string> FindConfigErrors(RecurringEventMainConfig config) =>
        HasPlayerStartedRace() ? [] : RemoteConfig.FindConfigErrors(config.Rewards);

    protected sealed override RecurringEventHandlerBase CreateEventHandler(PlayerSave player, RecurringEventMainConfig config) =>
        CreateRaceHandler(player, config, RemoteConfig.FindConfigErrors(config.Rewards).Any() ? null : RemoteConfig.BotConfig);

    /// <param name="botConfig">The settings for a new race, or null if no new race may begin.</param>
    protected abstract RaceHandler CreateRaceHandler(PlayerSave player, RecurringEventMainConfig config, RaceBotConfig? botConfig);

    private bool HasPlayerStartedRace()
    {
        var features = CurrentGame.Player?.FeatureEntity;
        if (features == null || !features.TryFindRecurringEventEntity(EventID, out var savedEvent))
            return false;
        var isInProgress = savedEvent is { IsStarted: true, IsFinishedCompletely: false };
        return isInProgress && features.GetRaceEventEntity(EventID)?.Rivals != null;
    }
}
