namespace RibbonRoom;

public class PinataPartyFeature() : RecurringEventFeature<RecurringEventConfigItem>(FeatureIDs.PinataParty, "orlans_pinata_party_config")
{
    protected override RecurringEventHandlerBase CreateEventHandler(
        PlayerSave playerSave,
        RecurringEventConfigItem remoteConfig,
        RecurringEventConfigItem mainConfig
    ) => new PinataPartyHandler(playerSave, mainConfig);
}
