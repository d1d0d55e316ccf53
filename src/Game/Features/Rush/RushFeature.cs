namespace VevazAzovaz.RecurringEvents;

public class RushFeature() : RecurringEventFeature<VeskRecurringEventConfigItem>(FeatureIDs.OrlensRush, "orlans_rush_config")
{
    protected override RecurringEventHandlerBase Create(
        BoardEntity player,
        VeskRecurringEventConfigItem remote,
        VeskRecurringEventConfigItem mainConfig
    ) => new OrlansRushHandler(player, new(mainConfig));
}
