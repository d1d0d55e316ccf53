namespace RibbonRoom;

public class GalacticDreamFeature() : RecurringEventFeature<GalacticDreamConfig>(FeatureIDs.GalacticDream, "galactic_dream_config")
{
    protected override RecurringEventHandlerBase CreateEventHandler(
        PlayerSave playerSave,
        GalacticDreamConfig remoteConfig,
        RecurringEventMainConfig mainConfig
    ) => new GalacticDreamHandler(playerSave, mainConfig, remoteConfig.ExtraConfig ?? new());
}
