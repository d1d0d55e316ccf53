namespace RibbonRoom;

public class DateNightFeature() : RecurringEventFeature<RecurringEventConfigItem>(FeatureIDs.DateNight, "orlans_date_night_config")
{
    protected override RecurringEventHandlerBase CreateEventHandler(
        BoardEntity boardEntity,
        RecurringEventConfigItem remoteConfig,
        RecurringEventConfigItem mainConfig
    ) => new DateNightHandler(boardEntity, mainConfig);
}
