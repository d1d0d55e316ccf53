namespace RibbonRoom;

/// <summary>
/// The Galactic Dream event. Spawners sometimes give free stars, which the player merges and taps for points. With the points, the sleeping
/// heroine flies from station to station, and each station has a reward. The main popup moves the heroine and grants the rewards.
/// </summary>
public sealed partial class GalacticDreamHandler(
    PlayerSave playerSave,
    RecurringEventConfigItem config,
    GalacticDreamExtraConfig extraConfig
) : CurrencyItemEventHandler<GalacticDreamContent>(playerSave, config)
{
    /// <summary>Not stored in a field, because each run of the event creates a new entity in the save.</summary>
    private GalacticDreamExtraEntity SavedGalacticDream =>
        playerSave.FeatureEntity!.GalacticDreamExtraEntity ??= new() { FirstSessionCycle = true };

    /// <summary>
    /// True if the player has not seen yet how the heroine falls asleep. False if there already is progress to show, because the
    /// introduction is then skipped.
    /// </summary>
    public bool ShouldPlayIntroduction => SavedGalacticDream.FirstSessionCycle && !this.HasUnseenProgress();

    public void MarkIntroductionAsSeen()
    {
        SavedGalacticDream.FirstSessionCycle = false;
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
