namespace RibbonRoom;

public class PinataPartyFeature() : RecurringEventFeature<RecurringEventMainConfig>(FeatureIDs.PinataParty, "orlans_pinata_party_config")
{
    protected override RecurringEventHandlerBase CreateEventHandler(
        PlayerSave playerSave,
        RecurringEventMainConfig remoteConfig,
        RecurringEventMainConfig mainConfig
    ) => new PinataPartyHandler(playerSave, mainConfig);
}
