namespace RibbonRoom;

public class DateNightFeature() : RecurringEventFeature<RecurringEventConfigItem>(FeatureIDs.DateNight, "orlans_date_night_config")
{
    protected override RecurringEventHandlerBase CreateHandler(
        BoardEntity boardEntity,
        RecurringEventConfigItem remote,
        RecurringEventConfigItem mainConfig
    ) => new DateNightHandler(boardEntity, mainConfig);
}
