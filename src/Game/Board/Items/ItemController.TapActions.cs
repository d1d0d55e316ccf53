namespace RibbonRoom;

public partial class ItemController
{
    public override void OnTapped(bool isUnlocked)
    {
        if (isUnlocked)
            EventBus<ItemClicked>.Raise(new(PointerInput));
        else
            EventBus<LockedItemClicked>.Raise(new(PointerInput, PointerInput.CurrentInteractionStatus));
    }

    public void OnItemClicked()
    {
        var wasSelectedBefore = IsSelected;
        Log.RunAndLogErrors(RespondToClick);
        if (!wasSelectedBefore)
            return;
        if (!Entity.IsBubbled)
        {
            UseItem();
            return;
        }
        // An item in a bubble cannot be used. The info area has the buttons that remove the bubble.
        Log.RunAndLogErrors(() => Board.ScreenParts.SelectedItemInfoController?.HighlightVisibleButtons());
        if (SceneState == BoardSceneController.State.GAMEPLAY_ACTIVE)
            ShowWarning(BoardWarningType.BUBBLE);
    }

    public override bool OnLockedItemClicked()
    {
        if (PointerInput.CurrentInteractionStatus == ItemPointerInput.InteractionStatus.NONCLICKABLE)
            ShowBoosterNotUsableWarning();
        var selects = base.OnLockedItemClicked();
        if (selects && IsSelected && Entity.IsJelly)
            Log.RunAndLogErrors(() => Board.ScreenParts.SelectedItemInfoController?.HighlightVisibleButtons());
        return selects;
    }

    protected override void RespondToClick()
    {
        base.RespondToClick();
        MachineProgress.ShowWantedItem();
    }

    private void UseItem()
    {
        if (ItemsOfFeaturesWithoutConfig.FindItemSet(Entity.SetID) != null)
            return;
        switch (Data)
        {
            case EventCurrencyBoardItem:
                Board.CurrencyCollector.CollectEventCurrency(this);
                break;
            case CollectableBoardItem collectable:
                Board.CurrencyCollector.CollectCurrencyItem(this, collectable);
                break;
            case PickBoxBoardItem:
                PopupManager.Open<PickBoxSelectionPopup>(popup => popup.Initialize(this));
                break;
            case DailyChallengePickBoxBoardItem:
                if (CurrentGame.Features?.GetHandler<DailyChallengeDayHandler>(Data.FeatureID) != null)
                    PopupManager.Open<DailyChallengeRewardChoicePopup>(popup => popup.Initialize(this));
                break;
            default:
                Log.RunAndLogErrors(() => Board.ScreenParts.SelectedItemInfoController?.HighlightVisibleButtons());
                SpawnerTaps.UseSpawnerOrMachine();
                break;
        }
    }

    private void ShowBoosterNotUsableWarning()
    {
        if (!ItemRuntimeData.IsBoosterTargetingActive || ItemRuntimeData.TargetingBooster is not { } booster)
            return;
        var options = WarningText.Options.Default;
        var text = booster.GetNotUsableWarning();
        if (booster is PopBubbleBoosterData && Entity.IsSpecialTaskItem(Board.BoardData))
        {
            text = booster.GetNotUsableWarning(PopBubbleBoosterData.SpecialTaskWarningTextKeySuffix);
            options.WrapsText = true;
            options.Size = options.Size with { X = 400 };
        }
        Board.WarningTextPresenter.ShowWithOptions(Node.WorldPosition, text, options);
    }
}
