namespace RibbonRoom;

public class GalacticDreamFeature() : RecurringEventFeature<GalacticDreamConfigItem>(FeatureIDs.GalacticDream, "galactic_dream_config")
{
    protected override RecurringEventHandlerBase CreateEventHandler(
        BoardEntity boardEntity,
        GalacticDreamConfigItem remoteConfig,
        RecurringEventConfigItem mainConfig
    ) => new GalacticDreamHandler(boardEntity, mainConfig, remoteConfig.ExtraConfig ?? new());
}
