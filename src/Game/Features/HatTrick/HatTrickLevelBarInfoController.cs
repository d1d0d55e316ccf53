namespace RibbonRoom;

/// <summary>How many bunnies of the round were found, and the grand prize that waits at its end.</summary>
public sealed class HatTrickLevelBarInfoController : Component
{
    public Label LevelInfoText = null!;
    public ProgressBar LevelProgressSlider = null!;
    public Picture BunnyIcon = null!;
    public Picture ChestIcon = null!;

    /// <summary>Opens on a tap on the box.</summary>
    public TapBubble GrandPrizePanel = null!;
    public Label GrandPrizeText = null!;
    public Layout GrandPrizeRewards = null!;

    private HatTrickHandler _handler = null!;

    /// <summary>After the last bunny the record stands at the next round already.</summary>
    private int Completed => _handler.IsCycleCompleted ? _handler.GetTotalLevelCount() : _handler.GetHatLevel() - 1;

    public void Initialize(HatTrickHandler handler)
    {
        _handler = handler;
        LevelInfoText.Text = handler.Text("key_main_popup_bar_info");
        GrandPrizeText.Text = handler.Text("key_main_popup_bar_prize");
        handler.GrandPrizes.ShowIn(GrandPrizeRewards.Node);
        LevelProgressSlider.Initialize(handler.GetTotalLevelCount(), Completed);
        LevelProgressSlider.SetText();
    }

    public void OnChestClicked() => GrandPrizePanel.Toggle(ChestIcon.Node.Parent!);

    public async Task BarAnimationToNewProgress(HatTrickAnimationData timing)
    {
        _ = AnimationLoop.Named("Punch").StartAnim(BunnyIcon.Node);
        LevelProgressSlider.SetText(Completed, _handler.GetTotalLevelCount());
        await LevelProgressSlider.SetFillAmountAsync(Completed, ease: timing.LevelBarFillEase, duration: timing.LevelBarFillTime);
    }
}
