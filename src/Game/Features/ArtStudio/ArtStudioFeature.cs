namespace RibbonRoom;

public class ArtStudioFeature()
    : RecurringEventFeature<RecurringEventConfigItem>(FeatureIDs.ArtStudio, "orlans_art_studio_renovation_config")
{
    protected override RecurringEventHandlerBase CreateHandler(
        BoardEntity boardEntity,
        RecurringEventConfigItem remote,
        RecurringEventConfigItem mainConfig
    ) => new ArtStudioHandler(boardEntity, mainConfig);
}
