/*
 * Shows the current room together with the furniture shelf, the reward bubble and the buttons
 * around them. ShowContentForState repairs the saved room first and then initializes the three
 * parts from the same handler. Afterwards, events from the bus keep the room number, the play
 * button and the offer button up to date. Info, close and play clicks are dropped while the board
 * blocks moves or rewards are flying. The top bar counters are raised above the popup when the
 * content is shown and lowered again in OnDestroy.
 */
namespace RibbonRoom;

/// <summary>The doll's house with the current room. The popup stays open when the event ends.</summary>
public sealed class MiniBoardProgressionMainPopup
    : RecurringEventFullScreenPopup,
        IEventReceiver<MiniBoardRewardEvents.RewardBubbleItemsChanged>,
        IEventReceiver<RecurringEvent.CloseInfoPopup>,
        IEventReceiver<HomeScreenEvents.SpecialOfferEnded>
{
    public MiniBoardProgressionController MiniBoard = null!;
    public MiniBoardFurnitureShelf FurnitureShelf = null!;
    public MiniBoardRewardBubble RewardBubble = null!;

    public Label RoomNumberText = null!;

    /// <summary>Opens the main board. Hidden while items wait in the reward bubble.</summary>
    public Button PlayButton = null!;
    public Label PlayButtonText = null!;

    /// <summary>Opens the event's special offer. Hidden while there is none.</summary>
    public Button SpecialOfferButton = null!;

    /// <summary>
    /// Remembers the bar that was raised, so that OnDestroy lowers the same one. It stays null
    /// until the content is shown.
    /// </summary>
    private TopBarController? _topBar;

    private MiniBoardProgressionHandler ProgressionHandler => (MiniBoardProgressionHandler)Handler;

    private bool AreItemMovesBlockedOrRewardsFlying => MiniBoard.AreItemMovesBlocked || MiniBoard.AreRewardsFlying;

    /// <summary>
    /// Gives no target while the popup is still opening. The purpose step prefers a visible reward
    /// and falls back to the whole bubble if there is none.
    /// </summary>
    protected override Node? FindTutorialTarget(TutorialStepId step) =>
        IsOpening
            ? null
            : step switch
            {
                TutorialStepId.FeaturePurpose => RewardBubble.VisibleRewardNode ?? RewardBubble.Node,
                TutorialStepId.FeaturePlayButton => PlayButton.Node,
                _ => base.FindTutorialTarget(step),
            };

    public void OnEvent(MiniBoardRewardEvents.RewardBubbleItemsChanged e)
    {
        // Changes in other events are ignored. While moves are blocked, the room number and button
        // keep their old state, even if the save already contains the next room.
        if (e.EventID == Handler.ID && !MiniBoard.AreItemMovesBlocked)
            UpdateRoomNumberAndPlayButton();
    }

    /// <summary>
    /// Ends the tutorial early, because its last step would point at the play button, which is hidden while items wait in the bubble.
    /// </summary>
    public void OnEvent(RecurringEvent.CloseInfoPopup e)
    {
        if (Handler.IsTutorialRunning && ShownEventState != RecurringEventState.Finished)
            OnPlayClickedDuringTutorial();
    }

    public void OnEvent(HomeScreenEvents.SpecialOfferEnded e) => UpdateSpecialOfferButton();

    public void OnSpecialOfferClicked() => OpenSpecialOfferIfDue(EventOfferOpenReason.EventCurrencyButton);

    /// <summary>Does nothing while the room changes or rewards are flying.</summary>
    public override void OnInfoClicked()
    {
        if (!AreItemMovesBlockedOrRewardsFlying)
            base.OnInfoClicked();
    }

    protected override void ShowContentForState()
    {
        _topBar = TopBarController.CurrentTopBar;
        _topBar?.RaiseElementsAbovePopup(GetBaseSortingOrder() + 1, TopBarCounterKeys);
        // Must come before the parts are initialized: it may empty the saved cells and move their
        // items into the reward bubble, which also decides whether the play button is shown.
        ProgressionHandler.ResetRoomIfCellsMissing();
        FurnitureShelf.Initialize(ProgressionHandler);
        MiniBoard.Initialize(ProgressionHandler);
        RewardBubble.Initialize(MiniBoard);
        UpdateRoomNumberAndPlayButton();
        UpdateSpecialOfferButton();
    }

    protected override bool ShouldCloseWhenEventEnds(EventEndReason endReason) => false;

    protected override void ClosePopupOfTeaserOrActiveEvent()
    {
        // The click is dropped and not remembered, so the player has to click again once the board
        // is idle.
        if (AreItemMovesBlockedOrRewardsFlying)
            return;
        base.ClosePopupOfTeaserOrActiveEvent();
    }

    protected override void OnPlayClickedDuringEvent()
    {
        if (AreItemMovesBlockedOrRewardsFlying)
            return;
        base.OnPlayClickedDuringEvent();
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        // The bar is null if the content was never shown, and it may have been destroyed before
        // this popup.
        if (_topBar.IsAlive())
            _topBar.LowerElementsBehindPopup(TopBarCounterKeys);
    }

    /// <summary>
    /// Used for both raising and lowering, so that no counter stays above after the popup is gone.
    /// </summary>
    private static readonly string[] TopBarCounterKeys =
    [
        TopBarController.EnergyPanelName,
        TopBarController.GemPanelName,
        TopBarController.CoinPanelName,
    ];

    private void UpdateSpecialOfferButton() => SpecialOfferButton.Node.SetActive(HasSpecialOffer);

    private void UpdateRoomNumberAndPlayButton()
    {
        // The index starts at zero, so the first of five rooms fills the placeholders with 1 and
        // 5.
        RoomNumberText.Text = Handler
            .GetEventText("key_main_popup_board_stage")
            .Replace("[0]", $"{ProgressionHandler.RoomIndex + 1}")
            .Replace("[1]", $"{ProgressionHandler.RoomCount}");
        PlayButtonText.Text = Localizer.GetText(WillAnotherEventPopupOpen() ? "key_ok" : "key_play");
        var mustPlaceItemsFirst = ProgressionHandler.GetRewardBubbleItemCount() > 0;
        var isPlayButtonShown = !mustPlaceItemsFirst;
        // This method runs on every accepted change of the bubble, so the animation starts only
        // when the button goes from hidden to shown. The check has to come before SetActive, which
        // would hide that difference.
        if (isPlayButtonShown && !PlayButton.Node.Active)
            AnimationPreset.GetByName("PopIn").StartAnimation(PlayButton.Node);
        PlayButton.Node.SetActive(isPlayButtonShown);
    }
}
