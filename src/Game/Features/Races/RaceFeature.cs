namespace VevazAzovaz.RecurringEvents.RaceEvent;

/// <summary>A race as a feature. One that is delivered without its rivals or its chests stays away.</summary>
public abstract class RaceFeature<T>(int eventID, string configuration) : RecurringEventFeature<T>(eventID, configuration)
    where T : VeskRaceConfigItem, new()
{
    protected sealed override IEnumerable<string> FindGaps(T remote, VeskRecurringEventConfigItem mainConfig) =>
        remote.FindGaps(mainConfig.Rewards);

    protected sealed override RecurringEventHandlerBase Create(BoardEntity player, T remote, VeskRecurringEventConfigItem mainConfig) =>
        Create(player, new RecurringEventConfig<RaceAddressable>(mainConfig), remote.BotConfig ?? new());

    protected abstract RaceHandler Create(BoardEntity player, RecurringEventConfig<RaceAddressable> config, VeskRaceBotConfig botConfig);
}
