namespace RibbonRoom;

/// <summary>
/// The Galactic Dream event. Spawners sometimes give free stars, which the player merges and taps for points. With the points, the sleeping
/// heroine flies from station to station and earns rewards.
/// </summary>
public sealed partial class GalacticDreamHandler(
    PlayerSave playerSave,
    RecurringEventMainConfig config,
    GalacticDreamExtraConfig extraConfig
) : RecurringEventHandlerWithCurrencyItems<GalacticDreamContent>(playerSave, config)
{
    /// <summary>Not cached, because each run of the event creates a new entity.</summary>
    private GalacticDreamExtraEntity SavedGalacticDream =>
        playerSave.FeatureEntity!.GalacticDreamExtraEntity ??= new() { FirstSessionCycle = true };

    /// <summary>True if the player has not seen yet how the heroine falls asleep and there is no progress to show.</summary>
    public bool ShouldPlayIntroduction => SavedGalacticDream.FirstSessionCycle && !this.HasUnseenProgress();

    public void MarkIntroductionAsSeen()
    {
        SavedGalacticDream.FirstSessionCycle = false;
        SavePlayerData();
    }

    protected override void OnInitialized()
    {
        base.OnInitialized();
        // The pictures of the sky are large, so they are loaded early.
        Sprite.PreloadInBackground("events/dream");
    }
}
