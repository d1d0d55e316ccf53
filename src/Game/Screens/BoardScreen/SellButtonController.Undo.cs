/*
 * Carries a sale from its start through the undo period to its end. When a sale starts, the item's
 * data is stored, its cell is emptied and saved, the undo button appears and the removal animation
 * plays. After the animation, the button state decides whether the sale can still be undone or
 * becomes final. UndoSale puts the stored entity back on the board. The stored sale, the running
 * tween and the button state are shared by all these steps.
 */
namespace RibbonRoom;

public partial class SellButtonController
{
    private const string SellButtonNameForAnalytics = "trash";

    private UndoableSale? _undoableSale;
    private Tween? _itemRemovalTween;
    private InputBlock? _tutorialInputBlock;

    /// <summary>The data that is needed to restore a sold item after its view has returned to the pool.</summary>
    private sealed record UndoableSale(ItemEntity ItemEntity, BoardItemData ItemData);

    public void OnEvent(BoardEvents.ItemSaleStarted e)
    {
        var isSellTutorialActive = TutorialController.Instance.ActiveTutorialStepId == TutorialStepId.RemoveItem;
        // A sale outside the tutorial step marks both selling and undoing as completed, so neither
        // step is still pending afterwards.
        if (!isSellTutorialActive)
        {
            Tutorials.MarkStepCompleted(TutorialStepId.RemoveItem);
            Tutorials.MarkStepCompleted(TutorialStepId.UndoRemoval);
        }
        BoardController.SpawnerControl.BlockAutoSpawners();
        if (e.Item?.ItemRuntimeData is not { ItemEntity: { } entity } runtime)
            return;

        _undoableSale = new UndoableSale(entity, runtime.BoardItemData);
        // Holds input while the animation plays; FinishItemRemoval releases it.
        if (isSellTutorialActive && WillSaleCompleteSellTutorial())
            InputBlocker.Block(ref _tutorialInputBlock, this);
        ClearBoardPositionOfSoldItem(e.Item);
        ShowUndoButton();
        BoardController.Reports.ReportItemAction(
            ItemPointerInput.BoardActionType.Drag,
            entity.BoardIndex,
            SellButtonNameForAnalytics,
            _undoableSale.ItemData
        );
        PlayItemRemovalAnimation(e);
    }

    /// <summary>
    /// The view stays visible during its animation, so its input is blocked first. Saving at once
    /// means that the cell is already empty in the save before the animation ends.
    /// </summary>
    private void ClearBoardPositionOfSoldItem(ItemController item)
    {
        BoardController.ItemInputBlocks.BlockItem(item);
        item.GetBoardPosition().ClearItem();
        BoardController.SavePlayerData();
    }

    private void ShowUndoButton()
    {
        _buttonState = ButtonState.Undo;
        Node.SetActive(false);
        UndoButtonAnimation.ShowUndoButton(UndoButton);
    }

    private void PlayItemRemovalAnimation(BoardEvents.ItemSaleStarted e)
    {
        _itemRemovalTween = e.Item.RunningAnimations.StartAnimation(e.Item.SoldItemDisappearAnimation, e.Item.Node);
        // Without a tween there is no completion to wait for, so the removal finishes at once.
        if (_itemRemovalTween == null)
            FinishItemRemoval(e);
        else
            _itemRemovalTween.OnComplete(() => FinishItemRemoval(e));
    }

    private static bool WillSaleCompleteSellTutorial() =>
        !BoardController.IsEventBoard
        && Tutorials.IsStepPending(TutorialStepId.RemoveItem)
        && PlayerSave.IsTutorialStepCompleted(TutorialStepId.StoreItem)
        && PlayerSave.IsTutorialStepCompleted(TutorialStepId.OpenBag);

    private void FinishItemRemoval(BoardEvents.ItemSaleStarted e)
    {
        // Cleared first, so that a later UndoSale has no finished tween to complete.
        _itemRemovalTween = null;
        _tutorialInputBlock?.Dispose();
        if (IsUndoButtonShown())
            FinishUndoableSale(e.Item);
        else
            FinishIrreversibleSale(e.Item);
    }

    private void FinishIrreversibleSale(ItemController item)
    {
        BoardController.ItemTransfers.RemoveSoldItem(item);
        EndUndoPeriod();
        EventBus<BoardEvents.ItemSold>.Raise(new());
    }

    /// <summary>
    /// The stored sale is kept here, because the undo button is still shown and UndoSale needs the
    /// data.
    /// </summary>
    private static void FinishUndoableSale(ItemController item)
    {
        EventBus<BoardEvents.ItemSold>.Raise(new());
        BoardController.ItemTransfers.RemoveSoldItem(item);
        if (!BoardController.IsEventBoard && Tutorials.IsStepPending(TutorialStepId.UndoRemoval))
            Tutorials.RequestStep(TutorialStepId.UndoRemoval);
    }

    private void UndoSale()
    {
        if (SceneState != BoardSceneController.State.GAMEPLAY_ACTIVE || _undoableSale is not { } sale)
            return;
        // Ends the removal animation now, because it would otherwise remove the restored item at its end.
        _itemRemovalTween?.Complete();
        // Must be read after the tween is completed, because FinishItemRemoval may end the undo
        // period. The local sale keeps the data even if that clears the field.
        var canStillUndo = IsUndoButtonShown();
        if (canStillUndo)
        {
            // On a full board the method leaves before it changes the button state or forgets the
            // sale, so the player can free a cell and try again.
            if (BoardController.Grid.PickFreePosition(preferredCell: sale.ItemEntity.BoardIndex) is not { } position)
                return;
            BoardPositionEntity.SetItems((position, sale.ItemEntity));
            _buttonState = ButtonState.Off;
        }

        Log.RunAndLogErrors(() => Tutorials.NotifyOfStepActionDone(TutorialStepId.UndoRemoval));
        if (canStillUndo)
        {
            Log.RunAndLogErrors(() =>
                PlayerSave.CountBoardActionInSession(CountedBoardAction.Undo, BoardController.Session.GetBoardType())
            );
            EventBus<BoardEvents.UndoItemSale>.Raise(new(sale.ItemEntity));
        }
        Log.RunAndLogErrors(SoundEffects.PlaySoundOfButtonPress);
        ClearUndoableSale();
    }

    private void EndUndoPeriod()
    {
        // While the tutorial step for removing an item is active, the sale stays undoable: the
        // button and the stored data are left alone.
        if (TutorialController.Instance.ActiveTutorialStepId == TutorialStepId.RemoveItem)
        {
            LogManager.Log("ProcessNonUndo prevented. Tutorial active 43");
            return;
        }

        ClearUndoableSale();
        BoardController.ScreenParts.SelectedItemInfoController?.SetSelectedItem(FindSelectedItem());
    }

    private void ClearUndoableSale()
    {
        HideUndoButtonAnimated();
        _undoableSale = null;
    }

    public void HideUndoButtonAnimated()
    {
        _buttonState = ButtonState.Off;
        UndoButtonAnimation.HideUndoButton(UndoButton);
    }

    /// <summary>
    /// Unlike the animated variant, this stops running tweens and hides the button immediately. The
    /// stored sale remains in both cases; ClearUndoableSale drops it.
    /// </summary>
    public void HideUndoButton()
    {
        UndoButton.KillTweens();
        UndoButton.SetActive(false);
        _buttonState = ButtonState.Off;
    }
}
