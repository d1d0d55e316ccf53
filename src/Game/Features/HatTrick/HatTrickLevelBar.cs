namespace RibbonRoom;

/// <summary>Shows how many bunnies the player has found in this round, and the grand prize for finding the last one.</summary>
public sealed class HatTrickLevelBar : Component
{
    public Label BunniesFoundText = null!;
    public ProgressBar LevelProgressBar = null!;
    public Picture BunnyIcon = null!;
    public Picture ChestIcon = null!;

    /// <summary>Shows the grand prize when the player taps the chest.</summary>
    public TooltipPanel GrandPrizeTooltip = null!;
    public Label GrandPrizeText = null!;
    public Layout GrandPrizeRewardsLayout = null!;

    private HatTrickHandler _handler = null!;

    /// <summary>
    /// After the last bunny of a round, the save already contains the next round. The bar still shows the old round, with all levels
    /// completed.
    /// </summary>
    private int CompletedLevelCount =>
        _handler.IsRoundOfAllLevelsCompleted ? _handler.GetEventLevelCount() : _handler.GetCurrentEventLevel() - 1;

    public void Initialize(HatTrickHandler handler)
    {
        _handler = handler;
        BunniesFoundText.Text = handler.GetEventText("key_main_popup_bar_info");
        GrandPrizeText.Text = handler.GetEventText("key_main_popup_bar_prize");
        handler.GrandPrizeRewards.CreateRewardViews(GrandPrizeRewardsLayout.Node);
        LevelProgressBar.Initialize(handler.GetEventLevelCount(), CompletedLevelCount);
        LevelProgressBar.UpdateProgressText();
    }

    public void OnGrandPrizeChestClicked() => GrandPrizeTooltip.OpenOrClose(ChestIcon.Node.Parent!);

    public async Task AnimateLevelCompletion(HatTrickAnimationData timing)
    {
        _ = AnimationPreset.GetByName("Punch").StartAnimation(BunnyIcon.Node);
        LevelProgressBar.UpdateProgressText(CompletedLevelCount, _handler.GetEventLevelCount());
        await LevelProgressBar.AnimateToValueAndWait(CompletedLevelCount, ease: timing.LevelBarFillEase, duration: timing.LevelBarFillTime);
    }
}
