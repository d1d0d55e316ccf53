namespace RibbonRoom;

public class PinataPartyFeature() : RecurringEventFeature<RecurringEventConfigItem>(FeatureIDs.PinataParty, "orlans_pinata_party_config")
{
    protected override RecurringEventHandlerBase Create(
        BoardEntity player,
        RecurringEventConfigItem remote,
        RecurringEventConfigItem mainConfig
    ) => new PinataPartyHandler(player, mainConfig);
}
