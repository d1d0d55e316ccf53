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

    protected override void ShowContentForState()
    {
        base.ShowContentForState();
        RewardsForFindingBunnyText.Text = Handler.GetEventText("key_main_popup_bunny_reward");
        LevelBar.Initialize(HatTrickHandler);
        RunOrClose(ShowCurrentLevel(isPopupOpening: true));
    }

    /// <summary>
    /// Shows all won rewards together. After the last bunny, the home screen opens, because the next round or the end popup starts there.
    /// </summary>
    protected override void ClosePopupOfTeaserOrActiveEvent()
    {
        var goesHome = HatTrickHandler.IsRoundOfAllLevelsCompleted && CurrentGame.IsBoardShown;
        OpenSpecialOfferIfDue(EventOfferOpenReason.MainPopupClose);
        Close();
        HatTrickHandler.ShowWonRewards(goesHome);
    }

    private void OfferSticksIfNoneLeft()
    {
        if (!HatTrickHandler.DoesPlayerHaveEventCurrency())
            OpenSpecialOfferIfDue(EventOfferOpenReason.NoCurrencyTriggerAuto);
    }
}
