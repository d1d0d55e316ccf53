namespace RibbonRoom;

/// <summary>
/// The main popup of the event: shelves of hats, a stick that opens them, and a bag with the rewards that were won so far.
/// </summary>
public sealed partial class HatTrickMainPopup : OwnCurrencyEventMainPopup
{
    public HatTrickLevelBar LevelBar = null!;

    /// <summary>The label for the rewards of this level's bunny.</summary>
    public Label RewardsForFindingBunnyText = null!;
    public Layout RewardsForFindingBunnyLayout = null!;

    public Node ShelvesParent = null!;
    public Figure HatTappingStick = null!;

    public Button WonRewardsButton = null!;
    public TooltipPanel WonRewardsTooltip = null!;
    public Layout WonRewardsLayout = null!;

    public HatTrickRewardPanel LevelRewardPanel = null!;
    public HatTrickRewardPanel GrandPrizePanel = null!;

    /// <summary>The bunny, which jumps out of its hat and later into the level bar.</summary>
    public Figure BunnyIcon = null!;
    public Picture ChestIcon = null!;

    private HatTrickHandler HatTrickHandler => (HatTrickHandler)Handler;

    private HatTrickAnimationData AnimationTiming => HatTrickHandler.Content.AnimationData;

    protected override Node? FindTutorialTarget(TutorialStepId step)
    {
        if (!_canOpenHats)
            return null;
        return step switch
        {
            TutorialStepId.FeaturePurpose => ShelvesParent,
            TutorialStepId.FeatureChoice => TutorialHat,
            _ => base.FindTutorialTarget(step),
        };
    }

    public void OnWonRewardsClicked()
    {
        var wonRewards = HatTrickHandler.WonRewards;
        if (wonRewards.Count == 0)
        {
            ShowHintText("key_inventory_empty", WonRewardsButton.Node.WorldPosition);
            return;
        }
        ResizeWonRewardsTooltip(wonRewards.Count);
        WonRewardsLayout.Node.DestroyChildren();
        wonRewards.CreateRewardViews(WonRewardsLayout.Node);
        WonRewardsTooltip.OpenOrClose(WonRewardsButton.Node);
    }

    protected override void ShowContentForState()
    {
        base.ShowContentForState();
        RewardsForFindingBunnyText.Text = Handler.GetEventText("key_main_popup_bunny_reward");
        LevelBar.Initialize(HatTrickHandler);
        ShowCurrentLevel(isPopupOpening: true).FireAndForget();
    }

    /// <summary>
    /// Shows all won rewards together. After the last bunny, the home screen opens, because the next round or the end popup starts there.
    /// </summary>
    protected override void ClosePopupOfTeaserOrActiveEvent()
    {
        var goesHome = HatTrickHandler.IsCycleOfLevelsCompleted && CurrentGame.IsBoardShown;
        Handler.OpenSpecialOfferIfDue(EventOfferOpenReason.MainPopupClose);
        Close();
        HatTrickHandler.ShowWonRewards(goesHome);
    }

    /// <summary>Resizes the panel of the bag. A row has room for three to five rewards. Further rewards need more rows.</summary>
    private void ResizeWonRewardsTooltip(int rewardCount)
    {
        const int MinColumns = 3,
            MaxColumns = 5,
            ItemSize = 150,
            MinWidth = 492,
            MinHeight = 226;
        var addedColumns = Math.Clamp(rewardCount, MinColumns, MaxColumns) - MinColumns;
        var addedRows = (rewardCount - 1) / MaxColumns;
        WonRewardsTooltip.Node.SizeDelta = new(MinWidth + addedColumns * ItemSize, MinHeight + addedRows * ItemSize);
    }

    private void OfferSticksIfNoneLeft()
    {
        if (!HatTrickHandler.HasEventCurrency())
            Handler.OpenSpecialOfferIfDue(EventOfferOpenReason.NoCurrencyTriggerAuto);
    }
}
