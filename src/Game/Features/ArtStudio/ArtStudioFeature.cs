namespace RibbonRoom;

public class ArtStudioFeature()
    : RecurringEventFeature<RecurringEventConfigItem>(FeatureIDs.ArtStudio, "orlans_art_studio_renovation_config")
{
    protected override RecurringEventHandlerBase CreateEventHandler(
        PlayerSave playerSave,
        RecurringEventConfigItem remoteConfig,
        RecurringEventConfigItem mainConfig
    ) => new ArtStudioHandler(playerSave, mainConfig);
}
