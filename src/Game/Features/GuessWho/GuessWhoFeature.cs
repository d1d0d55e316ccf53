namespace RibbonRoom;

public class GuessWhoFeature() : RecurringEventFeature<GuessWhoConfigItem>(FeatureIDs.GuessWho, "guess_who_config")
{
    public override void OnStoryChapterPlanned(int chapter)
    {
        if (chapter > 0)
            RemoteConfig.GuessWho?.UseChapter = chapter;
    }

    protected override RecurringEventHandlerBase CreateEventHandler(
        PlayerSave playerSave,
        GuessWhoConfigItem remoteConfig,
        RecurringEventConfigItem mainConfig
    ) => new GuessWhoHandler(playerSave, mainConfig, remoteConfig.GuessWho ?? new());
}
