namespace RibbonRoom;

/// <summary>A race as a feature. One that is delivered without its rivals or its chests stays away from all who have not begun it.</summary>
public abstract class RaceFeature<T>(int eventID, string configuration) : RecurringEventFeature<T>(eventID, configuration)
    where T : RaceConfigItem, new()
{
    protected sealed override IEnumerable<string> FindGaps(T remote, RecurringEventConfigItem mainConfig) =>
        HasBegun() ? [] : remote.FindGaps(mainConfig.Rewards);

    protected sealed override RecurringEventHandlerBase Create(BoardEntity player, T remote, RecurringEventConfigItem mainConfig) =>
        Create(player, mainConfig, remote.FindGaps(mainConfig.Rewards).Any() ? null : remote.BotConfig);

    /// <param name="rivals">Of the next race; none, and there will be no other.</param>
    protected abstract RaceHandler Create(BoardEntity player, RecurringEventConfigItem config, RaceBotConfig? rivals);

    private bool HasBegun() =>
        CurrentGame.Player?.FeatureEntity is { } player
        && player.TryFindRecurringEventEntity(EventID, out var turn)
        && turn is { IsStarted: true, IsFinishedCompletely: false }
        && player.RaceOf(EventID)?.Rivals != null;
}
