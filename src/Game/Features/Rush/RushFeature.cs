namespace RibbonRoom;

public class RushFeature() : RecurringEventFeature<RecurringEventConfigItem>(FeatureIDs.Rush, "orlans_rush_config")
{
    protected override RecurringEventHandlerBase CreateHandler(
        BoardEntity boardEntity,
        RecurringEventConfigItem remote,
        RecurringEventConfigItem mainConfig
    ) => new RushHandler(boardEntity, mainConfig);
}
