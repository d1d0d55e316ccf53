namespace VevazAzovaz.RecurringEvents;

public class ArtStudioFeature()
    : RecurringEventFeature<VeskRecurringEventConfigItem>(FeatureIDs.OrlensArtStudioRenovation, "orlans_art_studio_renovation_config")
{
    protected override RecurringEventHandlerBase Create(
        BoardEntity player,
        VeskRecurringEventConfigItem remote,
        VeskRecurringEventConfigItem mainConfig
    ) => new OrlansArtStudioRenovationHandler(player, new(mainConfig));
}
