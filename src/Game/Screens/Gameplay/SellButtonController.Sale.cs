/*
 * Carries a removal from the trial event to its end or its undo. The trial takes the item off the
 * board, saves, shows the undo button and plays the disappearing animation; FinishRemoval then
 * destroys the view. The undo stays open until ProcessUndo restores the item or ProcessNonUndo
 * gives it up, and both end in CloseSale. _sale marks an open sale, _removal a running animation.
 */
namespace RibbonRoom;

public partial class SellButtonController
{
    private const string TrashName = "trash";

    private Sale? _sale;
    private Tween? _removal;
    /// <summary>
    /// Taken when the sell lesson is running and released in FinishRemoval, so input is blocked
    /// just for the animation.
    /// </summary>
    private InputBlock? _lessonHold;

    /// <summary>What it takes to put an item back after its view has returned to the pool.</summary>
    private sealed record Sale(ItemEntity Entity, BoardItemData Data);

    public void OnEvent(BoardEvent.SellItemTrial e)
    {
        if (TutorialController.Instance.ActiveIndex != TutorialIndex.RemoveItem)
        {
            Lessons.Skip(TutorialIndex.RemoveItem);
            Lessons.Skip(TutorialIndex.UndoRemoval);
        }

        // Comes before the item check, so spawners are blocked even when there is nothing to
        // remove.
        BoardController.BlockAutoSpawners();
        if (e.Item?.ItemRuntimeData is not { ItemEntity: { } entity } runtime)
            return;

        // Entity and data are captured before the cell is cleared, because undo and the report
        // below need them.
        _sale = new Sale(entity, runtime.BoardItemData);
        if (IsSellLessonRunning())
            ScreenInput.Hold(ref _lessonHold, this);
        e.Item.Movable.SetInteractionStatus(DraggableItem.InteractionStatus.NONCLICKABLE);
        // The cell is emptied before saving, so the saved board no longer holds the item even
        // while its view is still animating.
        e.Item.GetPosition().Clear();
        BoardController.Save();
        _state = ButtonState.Undo;
        Node.SetActive(false);
        ScaleAnimController.OpenUndoButton(UndoButton);

        BoardController.ReportAction(DraggableItem.BoardActionType.Drag, entity.BoardIndex, TrashName, _sale.Data);

        _removal = e.Item.AnimationController.StartLoop(e.Item.SellDisappearLoop, e.Item.Node);
        // Without an animation no completion callback would come, so the removal finishes right
        // away.
        if (_removal == null)
            FinishRemoval(e);
        else
            _removal.OnComplete(() => FinishRemoval(e));
    }

    private static bool IsSellLessonRunning() =>
        !BoardController.IsEventBoard
        && Lessons.IsPending(TutorialIndex.RemoveItem)
        && Player.IsTutorialStepCompleted(TutorialIndex.StoreItem)
        && Player.IsTutorialStepCompleted(TutorialIndex.OpenBag);

    private void FinishRemoval(BoardEvent.SellItemTrial e)
    {
        // Cleared first, so that IsRemoving is already false for the listeners of the events
        // below.
        _removal = null;
        _lessonHold?.Dispose();
        // The undo was withdrawn during the animation, for example by a merge, so the sale is
        // closed for good.
        if (!IsUndoUp())
        {
            BoardController.DestroyItemViaSell(e.Item);
            ProcessNonUndo();
            EventBus<BoardEvent.RemoveItemViaSellComplete>.Raise(new());
            return;
        }

        EventBus<BoardEvent.RemoveItemViaSellComplete>.Raise(new());
        BoardController.DestroyItemViaSell(e.Item);
        BoardController.LightDoneableCells();
        if (!BoardController.IsEventBoard && Lessons.IsPending(TutorialIndex.UndoRemoval))
            Lessons.Start(TutorialIndex.UndoRemoval);
    }

    private void ProcessUndo()
    {
        if (GameState != SceneController.State.GAMEPLAY_ACTIVE || _sale is not { } sale)
            return;
        // The old view must be gone before the item comes back, or the end of its removal would take the new one along.
        _removal?.Complete();
        Lessons.Finish(TutorialIndex.UndoRemoval);
        // Completing the removal may have run FinishRemoval. The local copy of the sale survives
        // that, but the item comes back only if the undo is still on offer.
        if (IsUndoUp())
        {
            Player.CountInSession(SessionAction.Undo, BoardController.GetBoardType());
            _state = ButtonState.Off;
            EventBus<BoardEvent.UndoItemSell>.Raise(new(sale.Entity));
        }

        SoundRaiser.RaiseButtonPress();
        CloseSale();
    }

    private void ProcessNonUndo()
    {
        // While the removal lesson is active, the undo stays up, so a tap elsewhere cannot end the
        // sale.
        if (TutorialController.Instance.ActiveIndex == TutorialIndex.RemoveItem)
        {
            LogManager.Log("ProcessNonUndo prevented. Tutorial active 43");
            return;
        }

        CloseSale();
        BoardController.MarkWaitingChests();
        BoardController.InfoAreaController?.ShowItemInfo(GetSelectedItem());
    }

    private void CloseSale()
    {
        ResetButtons();
        _sale = null;
    }
}
