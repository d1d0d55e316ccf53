namespace RibbonRoom;

/// <summary>
/// Now and then a spawner gives a star for free. Merged and tapped, stars fly the sleeping heroine from station to station, and each has a
/// present. It is her popup that moves her on, and pays.
/// </summary>
public sealed partial class GalacticDreamHandler(
    BoardEntity boardEntity,
    RecurringEventConfigItem config,
    GalacticDreamExtraConfig extraConfig
) : BoardItemEventHandler<GalacticDreamContent>(boardEntity, config)
{
    /// <summary>Read afresh: each turn makes a new record.</summary>
    private GalacticDreamExtraEntity ExtraEntity =>
        boardEntity.FeatureEntity!.GalacticDreamExtraEntity ??= new() { FirstSessionCycle = true };

    /// <summary>She has yet to fall asleep. Whoever has points to fly with need not wait for that.</summary>
    public bool ShouldPlayIntroduction => ExtraEntity.FirstSessionCycle && !this.HasUnseenProgress();

    public void MarkIntroductionSeen()
    {
        ExtraEntity.FirstSessionCycle = false;
        SaveBoard();
    }

    public override void OnTutorialPlayClicked()
    {
        base.OnTutorialPlayClicked();
        MarkIntroductionSeen();
    }

    protected override void OnInitialized()
    {
        base.OnInitialized();
        // The sky is tall: its first look must not have to wait for it.
        Sprite.PreloadInBackground("events/dream");
    }
}
