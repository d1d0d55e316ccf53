namespace RibbonRoom;

public class GalacticDreamFeature() : RecurringEventFeature<GalacticDreamConfigItem>(FeatureIDs.GalacticDream, "galactic_dream_config")
{
    protected override RecurringEventHandlerBase CreateHandler(
        BoardEntity boardEntity,
        GalacticDreamConfigItem remote,
        RecurringEventConfigItem mainConfig
    ) => new GalacticDreamHandler(boardEntity, mainConfig, remote.ExtraConfig ?? new());
}
