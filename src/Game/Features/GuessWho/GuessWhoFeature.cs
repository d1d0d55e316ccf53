namespace RibbonRoom;

public class GuessWhoFeature() : RecurringEventFeature<GuessWhoConfig>(FeatureIDs.GuessWho, "guess_who_config")
{
    protected override RecurringEventHandlerBase CreateEventHandler(
        PlayerSave playerSave,
        GuessWhoConfig remoteConfig,
        RecurringEventMainConfig mainConfig
    ) => new GuessWhoHandler(playerSave, mainConfig, remoteConfig.GuessWho ?? new());
}
