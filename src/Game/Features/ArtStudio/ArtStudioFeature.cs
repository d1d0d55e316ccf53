/*
 * Ties the art studio's feature ID and config key to the handler that runs the event.
 */
namespace RibbonRoom;

public class ArtStudioFeature()
    : RecurringEventFeature<RecurringEventMainConfig>(FeatureIDs.ArtStudio, "orlans_art_studio_renovation_config")
{
    protected override RecurringEventHandlerBase CreateEventHandler(PlayerSave player, RecurringEventMainConfig config) =>
        new ArtStudioHandler(player, config);
}
