namespace RibbonRoom;

public class PinataPartyFeature() : RecurringEventFeature<RecurringEventConfigItem>(FeatureIDs.PinataParty, "orlans_pinata_party_config")
{
    protected override RecurringEventHandlerBase CreateHandler(
        BoardEntity boardEntity,
        RecurringEventConfigItem remote,
        RecurringEventConfigItem mainConfig
    ) => new PinataPartyHandler(boardEntity, mainConfig);
}
