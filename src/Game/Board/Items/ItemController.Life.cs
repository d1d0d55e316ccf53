/*
 * Takes a pooled item object from binding to release, with unboxing in between. Initialize sets
 * the board and fresh runtime data, builds the looks, lets InitializeKind add what the item's type
 * needs and fills the item last. Unbox runs InitializeKind again, since several parts depend on
 * whether the item is boxed. DestroyItem clears the object and restores it to the pool, and
 * IsBound keeps that from happening twice.
 */
namespace RibbonRoom;

public partial class ItemController
{
    /// <summary>Binds the pooled object to a saved item and its definition.</summary>
    public void Initialize(BoardController board, BoardItemData boardItemData, ItemEntity itemEntity)
    {
        _board = board;
        _data = new ItemRuntimeData
        {
            ItemEntity = itemEntity,
            BoardItemData = boardItemData,
            Name = boardItemData.Name,
            ItemPrice = board.BoardData.GetItemPrice(itemEntity),
            PreviousPosition = board.GetWorldPosition(itemEntity.BoardIndex),
            PreviousIndexForSellable = itemEntity.BoardIndex,
        };
        ItemParticleController.Initialize(board.MergeParticleController.BoardParticleFactory);
        SetLanded(false);
        if (!board.IsInitialized)
            ItemParticleController.TryCreateLastLevelShiningParticle();

        ShowIcon();
        if (itemEntity.IsBubbled)
            InitializeBubbleItem();
        ResetMovable();

        CheckItemLock();
        SetCellSortingData();
        if (itemEntity.IsBoxed)
            GetBox();
        if (IsSpawner())
            Board.AddSpawner(this);
        // Items that arrive while the board is still loading do not open their dialogue.
        InitializeKind(speaks: board.IsInitialized);
        SetMaxLevelBadge();
        if (IsRechargeForbidden)
            LogManager.Log("SpawnerCharge won't be active. It is prevented in vesk config");
        IsBound = true;
        // Follows InitializeKind on purpose: a new perishable spawner with a charge set gets its
        // bar at 0 there, and PrepareCapacity then fills the item and updates the bar.
        PrepareCapacity();
        ArrangeSpawnerParticle();
    }

    /// <summary>For an item that could not be bound: only its picture, over the same saved item.</summary>
    public void InitializeStandIn(BoardController board, BoardItemData boardItemData, ItemEntity itemEntity)
    {
        // Strips the object first, because a failed binding may have left parts on it.
        Strip();
        SetScale(0);
        Initialize(board, new BoardItemPlaceholder(boardItemData), itemEntity);
    }

    /// <summary>Empties the object and gives it back to the pool.</summary>
    public void DestroyItem()
    {
        if (!IsBound)
            return;
        IsBound = false;
        // Tweens are stopped and a running drag is ended while the item's data is still in place;
        // the data is replaced further down.
        KillTweens();
        if (ItemRuntimeData.DragLock)
            EndDrag();
        // What was sold has left its cell already, and something else may lie there.
        if (GetPosition() is { } position && position.Item == this)
            position.Clear();
        if (ItemRuntimeData.RemoveParticle.IsAlive())
            ItemRuntimeData.RemoveParticle!.Destroy();
        Strip();
        _data = new ItemRuntimeData();
        Board.ObjectPool.Restore(Node);
    }

    public void Unbox(bool withAnimation)
    {
        // Cleared before anything else, because InitializeKind reads it to decide whether bars and
        // progress texts are shown.
        Entity.IsBoxed = false;
        // An item still in jelly is reported as seen elsewhere, and a free one as discovered.
        if (Entity.IsJelly)
            Board.ItemCollection?.TryAddToSeenElseWhereItemList(Kind);
        else
            Board.ItemCollection?.TryAddToDiscoveredListCheckGemActive(Kind);
        // Passes false because the dialogue is opened at the end of this method, once the box is
        // gone; true would open it here as well on an event board.
        InitializeKind(speaks: false);
        ArrangeSpawnerParticle();
        Board.Save();
        if (!Entity.IsJelly)
            Movable.SetStatus(DraggableItem.Status.DEFAULT);
        ItemIcon.SetShown(true);
        CheckItemLock();
        SetMaxLevelBadge();
        DestroyItemBox();
        if (withAnimation)
        {
            SoundRaiser.Raise(SoundController.Sounds.GrassOpen);
            Effects.Play(Board.BoardData.UnboxParticle, Node.WorldPosition);
        }
        OpenProgressiveDialogue();
    }

    private void InitializeKind(bool speaks)
    {
        switch (Data)
        {
            case BoardItemChestSpawner:
                Board.MarkWaitingChests(this);
                break;
            case BoardItemProgressive progressive:
                InitializeItemProgressiveWithData(progressive, speaks);
                break;
            case BoardItemPerishableSpawner { ChargeSetID: not 0 } perishable:
                InitializePerishableWithData(perishable);
                break;
            // A boxed item skips its progress text here and gets it when Unbox calls this method
            // again.
            case BoardItemChargeable { HasProgressText: true } chargeable when !Entity.IsBoxed:
                GetProgressText().SetRatioText(Entity.ChargeAmount, chargeable.ChargeCountToCovertPerishable);
                break;
        }
    }

    private void InitializeItemProgressiveWithData(BoardItemProgressive data, bool speaks)
    {
        var wishes = data.Config;
        // Index 0 means that no goal is chosen yet: it becomes 1 until the UseSewingMachine step
        // is done, and the loop start afterwards. Goals count from 1, so with 5 goals an index of
        // 5 is kept while 6 goes back to the loop start.
        if (Entity.CurrentTaskIndex == 0 && !Board.IsStepDone(TutorialIndex.UseSewingMachine))
            Entity.CurrentTaskIndex = 1;
        else if (Entity.CurrentTaskIndex == 0 || Entity.CurrentTaskIndex > wishes.ProgressiveItemGoals.Count)
            Entity.CurrentTaskIndex = wishes.GetLoopStart();
        ItemRuntimeData.CurrentGoal = data.GetGoal(Entity.CurrentTaskIndex);
        ItemRuntimeData.ProgressBarPresent = true;
        var levels = Board.BoardData.GetExactItemSet(Entity.SetID)?.Items.Count ?? 1;
        // Levels are shifted to start at zero: in a set of 6 items, level 3 gives 2 out of 5. A
        // missing set counts as one level.
        ArrangeItemProgressBar(!Entity.IsBoxed, levels - 1, Entity.Level - 1);
        if (Board.IsEventBoard && speaks)
            OpenProgressiveDialogue();
    }

    private void InitializePerishableWithData(BoardItemPerishableSpawner data)
    {
        ItemRuntimeData.ProgressBarPresent = true;
        ArrangeItemProgressBar(!Entity.IsBoxed && data.HasProgressBar, data.Config.ChargedCapacity, (int)Entity.CurrentCapacity);
        // Both numbers are the same, so the ratio starts out complete, unlike that of a chargeable
        // item, which shows its current charge.
        if (!Entity.IsBoxed && data.Config.HasProgressText)
            GetProgressText().SetRatioText(data.ChargeCountToCovertPerishable, data.ChargeCountToCovertPerishable);
    }
}
