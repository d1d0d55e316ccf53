namespace RibbonRoom;

public class GalacticDreamFeature() : RecurringEventFeature<GalacticDreamConfigItem>(FeatureIDs.GalacticDream, "galactic_dream_config")
{
    protected override RecurringEventHandlerBase CreateEventHandler(
        PlayerSave playerSave,
        GalacticDreamConfigItem remoteConfig,
        RecurringEventConfigItem mainConfig
    ) => new GalacticDreamHandler(playerSave, mainConfig, remoteConfig.ExtraConfig ?? new());
}
