namespace VevazAzovaz.RecurringEvents;

public class GalacticDreamFeature() : RecurringEventFeature<VeskGalacticDreamConfigItem>(FeatureIDs.GalacticDream, "galactic_dream_config")
{
    protected override RecurringEventHandlerBase Create(
        BoardEntity player,
        VeskGalacticDreamConfigItem remote,
        VeskRecurringEventConfigItem mainConfig
    ) => new GalacticDreamHandler(player, new(mainConfig), remote.ExtraConfig ?? new());
}
