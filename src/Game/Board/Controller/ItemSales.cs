namespace RibbonRoom;

/// <summary>Sells items of the board and undoes the last sale. <see cref="LastSale"/> changes the save.</summary>
public sealed class ItemSales(
    LastSale lastSale,
    BoardGrid grid,
    ItemPlacer placer,
    ItemViews itemViews,
    ItemInputBlocks inputBlocks,
    ItemSelection selection,
    BoardActionReports reports,
    BoardTutorial tutorial
)
{
    private Tween? _disappearAnimation;

    public void SellItem(ItemController item)
    {
        if (tutorial.ActiveStep is { CanSellItems: false })
            return;
        item.Animations.FinishAll();
        item.GetCell().Deselect();
        tutorial.SkipSellingTutorialUnlessActive();
        inputBlocks.BlockItem(item);
        var inputBlock = tutorial.WillSaleCompleteStep ? InputBlocker.Block(item) : null;
        var position = item.GetBoardPosition();
        lastSale.SellItem(position.SavedPosition);
        position.ClearItemView();

        EventBus<BoardEvents.ItemSold>.Raise(new());
        SoundEffects.Play(SoundController.Sounds.ItemSell);
        Log.RunAndLogErrors(() =>
            reports.ReportItemAction(
                ItemPointerInput.BoardActionType.Drag,
                position.Coordinate,
                BoardActionReports.SellButtonNameForAnalytics,
                item.Data
            )
        );
        _disappearAnimation = item.RunningAnimations.StartAnimation(item.SoldItemDisappearAnimation, item.Node);
        if (_disappearAnimation == null)
            FinishSale(item, inputBlock);
        else
            _disappearAnimation.OnComplete(() => FinishSale(item, inputBlock));
    }

    /// <summary>Puts the sold item back on its cell or, if another item is there, on another free cell.</summary>
    /// <param name="sourceNode">The node from which the item flies to its cell.</param>
    public void UndoLastSale(Node sourceNode)
    {
        // Ends the animation now, because it would otherwise remove the restored item at its end.
        _disappearAnimation?.Complete();
        if (!lastSale.CanUndo || grid.PickFreePosition(lastSale.CellOfSoldItem) is not { } position)
            return;
        var item = lastSale.Undo(position);
        Log.RunAndLogErrors(() => tutorial.NotifyThatStepIsDone(TutorialStepId.UndoRemoval));
        Log.RunAndLogErrors(() => reports.CountBoardActionInSession(CountedBoardAction.Undo));
        placer.ShowItemFromOutside(item, ItemOrigin.FromBin, sourceNode);
        SoundEffects.PlaySoundOfButtonPress();
    }

    /// <summary>Makes the last sale final, because the player has clicked elsewhere. Ignored while the sold item disappears.</summary>
    public void EndUndoPeriod()
    {
        if (_disappearAnimation != null)
            return;
        if (tutorial.IsSellingStepActive)
        {
            LogManager.Log("ProcessNonUndo prevented. Tutorial active 43");
            return;
        }
        lastSale.EndUndoPeriod();
    }

    private void FinishSale(ItemController item, InputBlock? inputBlock)
    {
        _disappearAnimation = null;
        inputBlock?.Dispose();
        Log.RunAndLogErrors(tutorial.NotifyOfSoldItem);
        Log.RunAndLogErrors(() => reports.CountBoardActionInSession(CountedBoardAction.Remove));
        RemoveItemView(item);
        if (lastSale.CanUndo)
            tutorial.ExplainUndoingIfUnknown();
    }

    private void RemoveItemView(ItemController item)
    {
        EventBus<BoardEvents.ItemRemovalStarted>.Raise(new(item, IsStoredInInventory: false, IsSold: true));
        itemViews.DestroyView(item);
        // The selection is cleared, so that the next item on this cell is not selected automatically.
        if (selection.SelectedPosition is { Item: null })
            selection.ClearSelection();
        placer.SavePlayerDataAndRaiseItemRemovalFinished();
    }
}
