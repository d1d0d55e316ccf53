namespace RibbonRoom;

/// <summary>
/// The Galactic Dream event. Spawners sometimes give free stars, which the player merges and taps for points. With the points, the sleeping
/// heroine flies from station to station, and each station has a reward. The main popup moves the heroine and grants the rewards.
/// </summary>
public sealed partial class GalacticDreamHandler(
    BoardEntity boardEntity,
    RecurringEventConfigItem config,
    GalacticDreamExtraConfig extraConfig
) : BoardItemEventHandler<GalacticDreamContent>(boardEntity, config)
{
    /// <summary>Not stored in a field, because each run of the event creates a new entity in the save.</summary>
    private GalacticDreamExtraEntity SavedDream =>
        boardEntity.FeatureEntity!.GalacticDreamExtraEntity ??= new() { FirstSessionCycle = true };

    /// <summary>
    /// True if the player has not seen yet how the heroine falls asleep. False if there already is progress to show, because the
    /// introduction is then skipped.
    /// </summary>
    public bool ShouldPlayIntroduction => SavedDream.FirstSessionCycle && !this.HasUnseenProgress();

    public void MarkIntroductionAsSeen()
    {
        SavedDream.FirstSessionCycle = false;
        SavePlayerData();
    }

    public override void OnTutorialPlayClicked()
    {
        base.OnTutorialPlayClicked();
        MarkIntroductionAsSeen();
    }

    protected override void OnInitialized()
    {
        base.OnInitialized();
        // The pictures of the sky are large, so they are loaded before the popup opens for the first time.
        Sprite.PreloadInBackground("events/dream");
    }
}
