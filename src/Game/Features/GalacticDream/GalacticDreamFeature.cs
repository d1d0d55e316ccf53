namespace RibbonRoom;

public class GalacticDreamFeature() : RecurringEventFeature<GalacticDreamConfigItem>(FeatureIDs.GalacticDream, "galactic_dream_config")
{
    protected override RecurringEventHandlerBase Create(
        BoardEntity player,
        GalacticDreamConfigItem remote,
        RecurringEventConfigItem mainConfig
    ) => new GalacticDreamHandler(player, mainConfig, remote.ExtraConfig ?? new());
}
