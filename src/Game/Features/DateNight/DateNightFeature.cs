namespace RibbonRoom;

public class DateNightFeature() : RecurringEventFeature<RecurringEventConfigItem>(FeatureIDs.DateNight, "orlans_date_night_config")
{
    protected override RecurringEventHandlerBase CreateEventHandler(
        PlayerSave playerSave,
        RecurringEventConfigItem remoteConfig,
        RecurringEventConfigItem mainConfig
    ) => new DateNightHandler(playerSave, mainConfig);
}
