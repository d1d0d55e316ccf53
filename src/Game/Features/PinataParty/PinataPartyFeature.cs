namespace VevazAzovaz.RecurringEvents;

public class PinataPartyFeature()
    : RecurringEventFeature<VeskRecurringEventConfigItem>(FeatureIDs.OrlensPinataParty, "orlans_pinata_party_config")
{
    protected override RecurringEventHandlerBase Create(
        BoardEntity player,
        VeskRecurringEventConfigItem remote,
        VeskRecurringEventConfigItem mainConfig
    ) => new OrlansPinataPartyHandler(player, new(mainConfig));
}
