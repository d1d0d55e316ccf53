namespace RibbonRoom;

/// <summary>The doll's house: the room to play in, the shelf of furniture above and the bubble below. Time running out ends no room.</summary>
public sealed class MiniBoardProgressionMainPopup
    : RecurringEventStage,
        IEventReceiver<BaseMiniBoardRewardEvent.UpdateRewardAreaCount>,
        IEventReceiver<RecurringEvent.CloseInfoPopup>,
        IEventReceiver<MetaEvent.SpecialOfferEnded>
{
    public MiniBoardProgressionController MiniBoard = null!;
    public MiniBoardProgressionItemProgressController ItemProgress = null!;
    public MiniBoardRewardAreaController RewardArea = null!;

    /// <summary>Which of the rooms this is.</summary>
    public Label BoardStageText = null!;

    /// <summary>Leads back to where new furniture comes from; hidden while some waits here.</summary>
    public Button PlayButton = null!;
    public Label PlayText = null!;

    /// <summary>Leads to an offer, while there is one.</summary>
    public Button OfferButton = null!;

    private BaseCollectableController? _counters;

    private MiniBoardProgressionHandler House => (MiniBoardProgressionHandler)Handler;

    private bool IsBusy => MiniBoard.IsFrozen || MiniBoard.IsPaying;

    protected override Node? TargetOf(TutorialIndex step) =>
        IsOpening
            ? null
            : step switch
            {
                TutorialIndex.FeaturePurpose => RewardArea.Target ?? RewardArea.Node,
                TutorialIndex.FeaturePlayButton => PlayButton.Node,
                _ => base.TargetOf(step),
            };

    public void OnEvent(BaseMiniBoardRewardEvent.UpdateRewardAreaCount e)
    {
        if (e.EventID == Handler.ID && !MiniBoard.IsFrozen)
            ShowRoom();
    }

    /// <summary>
    /// Having read the help ends the lesson. Its last step would point at the way back to the main board, which is hidden while there is
    /// furniture to place.
    /// </summary>
    public void OnEvent(RecurringEvent.CloseInfoPopup e)
    {
        if (Handler.IsTutorialRunning && State != EventState.Finished)
            Handler.OnTutorialOpeningBoardScreen();
    }

    public void OnEvent(MetaEvent.SpecialOfferEnded e) => CheckOfferButton();

    public void OnOfferClicked() => Handler.Offer(SpecialOfferTriggerType.EventCurrencyButton);

    /// <summary>Nobody leaves, or reads the help, while something is on its way.</summary>
    public override void OnInfoClicked()
    {
        if (!IsBusy)
            base.OnInfoClicked();
    }

    protected override void ShowForm()
    {
        _counters = BaseCollectableController.OnScreen;
        _counters?.SetSortingLayerForSpecificElements(GetBaseSortingOrder() + 1, Counters);
        House.MendRoom();
        ItemProgress.Initialize(House);
        MiniBoard.Initialize(House);
        RewardArea.Initialize(MiniBoard);
        ShowRoom();
        CheckOfferButton();
    }

    protected override bool ClosesWithEvent(FeatureEndType featureEndType) => false;

    protected override void ActiveClose()
    {
        if (IsBusy)
            return;
        base.ActiveClose();
    }

    protected override void DefaultOnPlayButton()
    {
        if (IsBusy)
            return;
        base.DefaultOnPlayButton();
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        if (_counters.IsAlive())
            _counters.SetDefaultSortingLayerForSpecificElements(Counters);
    }

    private static readonly string[] Counters =
    [
        BaseCollectableController.ENERGY_BACKGROUND_KEY,
        BaseCollectableController.GEM_BACKGROUND_KEY,
        BaseCollectableController.COIN_BACKGROUND_KEY,
    ];

    private void CheckOfferButton() => OfferButton.Node.SetActive(Handler.HasOffer);

    private void ShowRoom()
    {
        BoardStageText.Text = Handler
            .Text("key_main_popup_board_stage")
            .Replace("[0]", $"{House.BoardIndex + 1}")
            .Replace("[1]", $"{House.TotalBoardCount}");
        PlayText.Text = Localizer.Text(IsRecurringEventAutoPopupWaiting() ? "key_ok" : "key_play");
        var isShown = House.GetActiveItemCount() == 0;
        if (isShown && !PlayButton.Node.Active)
            AnimationLoop.Named("PopIn").StartAnim(PlayButton.Node);
        PlayButton.Node.SetActive(isShown);
    }
}
