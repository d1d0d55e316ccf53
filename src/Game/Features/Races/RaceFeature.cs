namespace VevazAzovaz.RecurringEvents.RaceEvent;

/// <summary>A race as a feature. One that is delivered without its rivals or its chests stays away from all who have not begun it.</summary>
public abstract class RaceFeature<T>(int eventID, string configuration) : RecurringEventFeature<T>(eventID, configuration)
    where T : VeskRaceConfigItem, new()
{
    protected sealed override IEnumerable<string> FindGaps(T remote, VeskRecurringEventConfigItem mainConfig) =>
        FindBegunRivals() == null ? remote.FindGaps(mainConfig.Rewards) : [];

    protected sealed override RecurringEventHandlerBase Create(BoardEntity player, T remote, VeskRecurringEventConfigItem mainConfig) =>
        Create(player, new RecurringEventConfig<RaceAddressable>(mainConfig), FindBegunRivals() ?? remote.BotConfig ?? new());

    protected abstract RaceHandler Create(BoardEntity player, RecurringEventConfig<RaceAddressable> config, VeskRaceBotConfig botConfig);

    protected abstract RaceExtraEntity? FindExtra(FeatureEntity player);

    private VeskRaceBotConfig? FindBegunRivals() =>
        Live.Player?.FeatureEntity is { } player
        && player.TryFindRecurringEventEntity(EventID, out var turn)
        && turn is { IsStarted: true, IsFinishedCompletely: false }
            ? FindExtra(player)?.Rivals
            : null;
}
