namespace RibbonRoom;

public class DateNightFeature() : RecurringEventFeature<RecurringEventConfigItem>(FeatureIDs.DateNight, "orlans_date_night_config")
{
    protected override RecurringEventHandlerBase Create(
        BoardEntity player,
        RecurringEventConfigItem remote,
        RecurringEventConfigItem mainConfig
    ) => new DateNightHandler(player, mainConfig);
}
