/*
 * Registers the pinata party as a recurring event and builds a handler for each player save and
 * config.
 */
namespace RibbonRoom;

public class PinataPartyFeature() : RecurringEventFeature<RecurringEventMainConfig>(FeatureIDs.PinataParty, "orlans_pinata_party_config")
{
    protected override RecurringEventHandlerBase CreateEventHandler(PlayerSave player, RecurringEventMainConfig config) =>
        new PinataPartyHandler(player, config);
}
