namespace RibbonRoom;

public class ArtStudioFeature()
    : RecurringEventFeature<RecurringEventConfigItem>(FeatureIDs.ArtStudio, "orlans_art_studio_renovation_config")
{
    protected override RecurringEventHandlerBase Create(
        BoardEntity player,
        RecurringEventConfigItem remote,
        RecurringEventConfigItem mainConfig
    ) => new ArtStudioHandler(player, mainConfig);
}
