namespace RibbonRoom;

public class RushFeature() : RecurringEventFeature<RecurringEventConfigItem>(FeatureIDs.Rush, "orlans_rush_config")
{
    protected override RecurringEventHandlerBase CreateEventHandler(
        PlayerSave playerSave,
        RecurringEventConfigItem remoteConfig,
        RecurringEventConfigItem mainConfig
    ) => new RushHandler(playerSave, mainConfig);
}
