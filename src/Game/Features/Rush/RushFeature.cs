namespace RibbonRoom;

public class RushFeature() : RecurringEventFeature<RecurringEventMainConfig>(FeatureIDs.Rush, "orlans_rush_config")
{
    protected override RecurringEventHandlerBase CreateEventHandler(
        PlayerSave playerSave,
        RecurringEventMainConfig remoteConfig,
        RecurringEventMainConfig mainConfig
    ) => new RushHandler(playerSave, mainConfig);
}
