namespace RibbonRoom;

public class GuessWhoFeature() : RecurringEventFeature<GuessWhoConfig>(FeatureIDs.GuessWho, "guess_who_config")
{
    public override void OnNextEventRunScheduled(int storyChapterNumber)
    {
        if (storyChapterNumber > 0)
            RemoteConfigValue.GuessWho?.UseChapter = storyChapterNumber;
    }

    protected override RecurringEventHandlerBase CreateEventHandler(
        PlayerSave playerSave,
        GuessWhoConfig remoteConfig,
        RecurringEventMainConfig mainConfig
    ) => new GuessWhoHandler(playerSave, mainConfig, remoteConfig.GuessWho ?? new());
}
