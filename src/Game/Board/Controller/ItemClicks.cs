namespace RibbonRoom;

/// <summary>Handles clicks on items. The first click selects the item, and the next one uses it.</summary>
public sealed class ItemClicks(ItemSelection selection, CurrencyCollector currencyCollector, BoardScreenParts screenParts)
{
    public void ClickItem(ItemController item)
    {
        if (!item.IsOnBoard)
            return;
        var data = item.ItemRuntimeData;
        var wasSelectedBefore = selection.SelectedItem == item;
        Log.RunAndLogErrors(item.RespondToClick);
        if (wasSelectedBefore)
            UseItem(item);
        if (item.IsStillSameItem(data))
            selection.SelectPosition(item.GetBoardPosition());
    }

    /// <summary>Handles a click on an item that cannot be moved. Such an item can only be selected.</summary>
    public void ClickLockedItem(ItemController item)
    {
        if (!item.IsOnBoard || !item.TryRespondToClickWhileLocked())
            return;
        if (selection.SelectedItem == item && item.Entity.IsJelly)
            HighlightItemButtons();
        selection.SelectPosition(item.GetBoardPosition());
    }

    private void UseItem(ItemController item)
    {
        if (item.Entity.IsBubbled)
        {
            // An item in a bubble cannot be used. The info area has the buttons that remove the bubble.
            HighlightItemButtons();
            if (GameComponent.SceneState == BoardSceneController.State.GAMEPLAY_ACTIVE)
                item.ShowWarning(BoardWarningType.BUBBLE);
            return;
        }
        if (ItemsOfFeaturesWithoutConfig.FindItemSet(item.Entity.SetID) != null)
            return;
        switch (item.Data)
        {
            case EventCurrencyBoardItem:
                currencyCollector.CollectEventCurrency(item);
                break;
            case CollectableBoardItem collectable:
                currencyCollector.CollectCurrencyItem(item, collectable);
                break;
            case PickBoxBoardItem:
                PopupManager.Open<PickBoxSelectionPopup>(popup => popup.Initialize(item));
                break;
            case DailyChallengePickBoxBoardItem:
                if (CurrentGame.Features?.GetHandler<DailyChallengeDayHandler>(item.Data.FeatureID) != null)
                    PopupManager.Open<DailyChallengeRewardChoicePopup>(popup => popup.Initialize(item));
                break;
            default:
                HighlightItemButtons();
                item.SpawnerTaps.UseSpawnerOrMachine();
                break;
        }
    }

    private void HighlightItemButtons() => Log.RunAndLogErrors(() => screenParts.SelectedItemInfoController?.HighlightVisibleButtons());
}
