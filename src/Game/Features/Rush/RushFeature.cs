namespace RibbonRoom;

public class RushFeature() : RecurringEventFeature<RecurringEventConfigItem>(FeatureIDs.Rush, "orlans_rush_config")
{
    protected override RecurringEventHandlerBase Create(
        BoardEntity player,
        RecurringEventConfigItem remote,
        RecurringEventConfigItem mainConfig
    ) => new RushHandler(player, mainConfig);
}
