namespace RibbonRoom;

/// <summary>The main popup of the event: a wall of tiles, the items to find behind it, and the clues that were found so far.</summary>
public sealed partial class GuessWhoMainPopup : OwnCurrencyEventMainPopup
{
    public Node WallParent = null!;
    public Figure HammerFigure = null!;

    public Label EvidenceTitleText = null!;
    public Layout EvidenceRow = null!;

    public Layout ItemsToFindRow = null!;
    public ProgressBar ProgressBar = null!;
    public Label WallNumberText = null!;

    /// <summary>The chest with the rewards of the wall. A tap shows its contents.</summary>
    public Picture WallRewardsChestIcon = null!;
    public TooltipPanel WallRewardsTooltip = null!;
    public Layout WallRewardsLayout = null!;

    public GuessWhoEndScreen EndScreen = null!;

    /// <summary>Rows with more clues or items than this are scaled down.</summary>
    private const float MaxItemsInRowWithoutShrinking = 5;

    private Vector2 _itemsToFindRowSize;
    private GuessWhoWallView _wallView = null!;
    private bool _wasWallCompletedInPopup,
        _isActionWaitingForItemsToLand;

    private GuessWhoHandler GuessWhoHandler => (GuessWhoHandler)Handler;

    protected override Node? FindTutorialTarget(TutorialStepId step)
    {
        if (IsOpening)
            return null;
        return step switch
        {
            TutorialStepId.FeaturePurpose => WallParent,
            TutorialStepId.FeatureOpenOne => _wallView.TutorialTile,
            _ => base.FindTutorialTarget(step),
        };
    }

    public void OnWallRewardsChestClicked() => WallRewardsTooltip.OpenOrClose(WallRewardsChestIcon.Node.Parent!);

    public override void OnInfoClicked() => RunAfterFoundItemsLanded(base.OnInfoClicked);

    protected override void ShowContentForState()
    {
        base.ShowContentForState();
        _itemsToFindRowSize = ItemsToFindRow.Node.SizeRelativeToAnchors;
        EvidenceTitleText.Text = Handler.GetEventText("key_collect_evidence");
        for (var step = 1; step <= Handler.Progress.Steps.Count; step++)
            ViewFactory
                .Create<GuessWhoEvidenceCard>(nameof(GuessWhoEvidenceCard), EvidenceRow.Node)
                .Initialize(step, GuessWhoHandler.GetEvidenceSprite(step), isFound: step < Handler.Progress.CurrentStepNumber);
        ScaleRowToFit(EvidenceRow, EvidenceRow.Node.SizeRelativeToAnchors);
        _wallView = CreateWallView();
        UpdateItemsToFind();
    }

    protected override void ClosePopupOfTeaserOrActiveEvent() => RunAfterFoundItemsLanded(CloseAndShowSpecialOffer);

    /// <summary>Runs an action after the found items have landed in the list, for example closing the popup.</summary>
    private void RunAfterFoundItemsLanded(Action action)
    {
        if (_flyingItemCount == 0)
            action();
        else if (!_isActionWaitingForItemsToLand)
            Wait().FireAndForget();

        async Task Wait()
        {
            _isActionWaitingForItemsToLand = true;
            try
            {
                await Async.WaitUntil(() => _flyingItemCount == 0, DestroyToken);
            }
            finally
            {
                _isActionWaitingForItemsToLand = false;
            }
            // If the player has found the last item, input is blocked, because the popup shows the completed wall. The action is then not
            // run at all.
            if (!Pointer.IsBlocked)
                action();
        }
    }

    private void CloseAndShowSpecialOffer()
    {
        OpenSpecialOfferIfDue(EventOfferOpenReason.MainPopupClose);
        Close();
        if (!_wasWallCompletedInPopup)
            OpenHomeScreenIfEventEnded();
    }

    /// <summary>
    /// Makes the waiting rewards fly to their counters. This is done in OnDestroy, because it must happen however the popup was closed.
    /// </summary>
    protected override void OnDestroy()
    {
        base.OnDestroy();
        if (_wasWallCompletedInPopup && GameRoot.Instance is { Progress.IsMainSceneStarted: true })
            FlyingRewardsLayer.RunIfLayerExists(() => GrantedRewards.FlyQueuedRewards(OpenHomeScreenIfEventEnded));
    }

    /// <summary>If the event has ended, opens the home screen, where the event's end popup appears.</summary>
    private void OpenHomeScreenIfEventEnded()
    {
        if (Handler.EventState == RecurringEventState.Finished && CurrentGame.IsBoardShown)
            BoardSceneController.Instance?.ScreenNavigator.OpenMetaScreen();
    }

    private GuessWhoWallView CreateWallView()
    {
        var wall = ViewFactory.Create<GuessWhoWallView>(nameof(GuessWhoWallView), WallParent);
        wall.Initialize(GuessWhoHandler.CreateWallFromSave(), WallParent.Size, OnTileClicked);
        return wall;
    }

    private void UpdateItemsToFind()
    {
        var area = GuessWhoHandler.CurrentWall;
        ItemsToFindRow.Node.DestroyChildren();
        foreach (var kind in area.Items.GroupBy(item => item.ID))
            ViewFactory.Create<GuessWhoItemToFindView>(nameof(GuessWhoItemToFindView), ItemsToFindRow.Node).Initialize([.. kind]);
        ScaleRowToFit(ItemsToFindRow, _itemsToFindRowSize);
        ProgressBar.Initialize(area.Items.Count, area.GetFoundItemCount());
        ProgressBar.UpdateProgressText();
        WallNumberText.Text = $"{Math.Min(Handler.Progress.CurrentStepNumber, Handler.Progress.Steps.Count)}";
        WallRewardsLayout.Node.DestroyChildren();
        GuessWhoHandler.CurrentWallRewards.CreateRewardViews(WallRewardsLayout.Node);
    }

    private static void ScaleRowToFit(Layout row, Vector2 availableSize)
    {
        var scale = Math.Min(1, MaxItemsInRowWithoutShrinking / Math.Max(1, row.Node.ChildCount));
        row.Node.SetScale(scale);
        row.Node.SizeRelativeToAnchors = availableSize / scale;
    }
}
