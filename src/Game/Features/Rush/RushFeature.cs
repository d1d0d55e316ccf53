namespace RibbonRoom;

public class RushFeature() : RecurringEventFeature<RecurringEventConfigItem>(FeatureIDs.Rush, "orlans_rush_config")
{
    protected override RecurringEventHandlerBase CreateEventHandler(
        BoardEntity boardEntity,
        RecurringEventConfigItem remoteConfig,
        RecurringEventConfigItem mainConfig
    ) => new RushHandler(boardEntity, mainConfig);
}
