namespace VevazAzovaz.RecurringEvents;

public class DateNightFeature()
    : RecurringEventFeature<VeskRecurringEventConfigItem>(FeatureIDs.OrlensDateNight, "orlans_date_night_config")
{
    protected override RecurringEventHandlerBase Create(
        BoardEntity player,
        VeskRecurringEventConfigItem remote,
        VeskRecurringEventConfigItem mainConfig
    ) => new OrlansDateNightHandler(player, new(mainConfig));
}
