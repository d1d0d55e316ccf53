namespace RibbonRoom;

public partial class SellButtonController
{
    private const string SellTargetNameInReports = "trash";

    private UndoableSale? _undoableSale;
    private Tween? _removalTween;
    private InputBlock? _tutorialInputBlock;

    /// <summary>The data that is needed to restore a sold item after its view has returned to the pool.</summary>
    private sealed record UndoableSale(ItemEntity ItemEntity, BoardItemData ItemData);

    public void OnEvent(BoardEvents.SellItem e)
    {
        var isTutorialSale = TutorialController.Instance.ActiveTutorialStepId == TutorialStepId.RemoveItem;
        if (!isTutorialSale)
        {
            Tutorials.MarkStepCompleted(TutorialStepId.RemoveItem);
            Tutorials.MarkStepCompleted(TutorialStepId.UndoRemoval);
        }
        BoardController.BlockAutoSpawners();
        if (e.Item?.ItemRuntimeData is not { ItemEntity: { } entity } runtime)
            return;

        _undoableSale = new UndoableSale(entity, runtime.BoardItemData);
        if (IsSellTutorialPending())
            InputBlocker.Block(ref _tutorialInputBlock, this);
        RemoveFromBoardPosition(e.Item);
        ShowUndoButton();
        BoardController.ReportItemAction(
            ItemPointerInput.BoardActionType.Drag,
            entity.BoardIndex,
            SellTargetNameInReports,
            _undoableSale.ItemData
        );
        PlayItemRemoval(e);
    }

    private void RemoveFromBoardPosition(ItemController item)
    {
        item.PointerInput.SetInteractionStatus(ItemPointerInput.InteractionStatus.NONCLICKABLE);
        item.GetBoardPosition().ClearItem();
        BoardController.SavePlayerData();
    }

    private void ShowUndoButton()
    {
        _buttonState = ButtonState.Undo;
        Node.SetActive(false);
        UndoButtonAnimation.ShowUndoButton(UndoButton);
    }

    private void PlayItemRemoval(BoardEvents.SellItem e)
    {
        _removalTween = e.Item.RunningAnimations.StartAnimation(e.Item.SellDisappearAnimation, e.Item.Node);
        if (_removalTween == null)
            FinishItemRemoval(e);
        else
            _removalTween.OnComplete(() => FinishItemRemoval(e));
    }

    private static bool IsSellTutorialPending() =>
        !BoardController.IsEventBoard
        && Tutorials.IsStepPending(TutorialStepId.RemoveItem)
        && PlayerSave.IsTutorialStepCompleted(TutorialStepId.StoreItem)
        && PlayerSave.IsTutorialStepCompleted(TutorialStepId.OpenBag);

    private void FinishItemRemoval(BoardEvents.SellItem e)
    {
        _removalTween = null;
        _tutorialInputBlock?.Dispose();
        if (!IsUndoButtonShown())
        {
            BoardController.RemoveSoldItem(e.Item);
            EndUndoPeriod();
            EventBus<BoardEvents.ItemSold>.Raise(new());
            return;
        }

        EventBus<BoardEvents.ItemSold>.Raise(new());
        BoardController.RemoveSoldItem(e.Item);
        BoardController.HighlightDeliverableItems();
        if (!BoardController.IsEventBoard && Tutorials.IsStepPending(TutorialStepId.UndoRemoval))
            Tutorials.RequestStep(TutorialStepId.UndoRemoval);
    }

    private void UndoSale()
    {
        if (SceneState != BoardSceneController.State.GAMEPLAY_ACTIVE || _undoableSale is not { } sale)
            return;
        // Otherwise the end of the removal animation would remove the restored item again.
        _removalTween?.Complete();
        Tutorials.NotifyStepDone(TutorialStepId.UndoRemoval);
        if (IsUndoButtonShown())
        {
            PlayerSave.CountSessionAction(SessionAction.Undo, BoardController.GetBoardType());
            _buttonState = ButtonState.Off;
            EventBus<BoardEvents.UndoItemSale>.Raise(new(sale.ItemEntity));
        }

        SoundEffects.PlayButtonPress();
        ClearUndoableSale();
    }

    private void EndUndoPeriod()
    {
        if (TutorialController.Instance.ActiveTutorialStepId == TutorialStepId.RemoveItem)
        {
            LogManager.Log("ProcessNonUndo prevented. Tutorial active 43");
            return;
        }

        ClearUndoableSale();
        BoardController.UpdateUnopenedChestMarks();
        BoardController.InfoAreaController?.SetSelectedItem(FindSelectedItem());
    }

    private void ClearUndoableSale()
    {
        HideUndoButtonAnimated();
        _undoableSale = null;
    }
}
