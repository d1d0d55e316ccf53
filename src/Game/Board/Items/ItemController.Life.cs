namespace VevazAzovaz.Board;

public partial class ItemController
{
    /// <summary>Binds the pooled object to a saved item and its definition.</summary>
    public void Initialize(
        BoardController board,
        BoardItemData boardItemData,
        ItemEntity itemEntity,
        bool isNewlyCreated,
        bool onBoardInitialize
    )
    {
        Board = board;
        if (isNewlyCreated)
            itemEntity.SpawnerState = SpawnerState.NON_INITIALIZED;
        ItemRuntimeData = new ItemRuntimeData
        {
            ItemEntity = itemEntity,
            BoardItemData = boardItemData,
            Name = boardItemData.Name,
            ItemPrice = board.BoardData.GetItemPrice(itemEntity),
            PreviousPosition = board.GetWorldPosition(itemEntity.BoardIndex),
            PreviousIndexForSellable = itemEntity.BoardIndex,
        };
        ItemParticleController.Initialize(board.DezovParticleController.BoardParticleFactory);
        ArrangeInitializationSortingStatus(false);
        if (onBoardInitialize)
            ItemParticleController.TryCreateLastLevelShiningParticle();

        ItemIcon.Initialize(this);
        ItemIcon.SetSprite(boardItemData.Image);
        ItemIcon.SetRenderer(!itemEntity.IsBoxed);
        ItemIcon.ResetPositionAndScale(RestScale);
        if (itemEntity.IsBubbled)
            InitializeBubbleItem();
        ResetMovable();

        CheckItemLock();
        SetCellSortingData();
        if (itemEntity.IsBoxed)
            GetBox();
        if (IsSpawner())
            EventBus<AnimationEvent.SpawnerHintAdd>.Raise(new(this));
        InitializeKind(onBoardInitialize);
        SetMaxLevelBadge();
        PreventRecharge(true);
        _initialized = true;
    }

    /// <summary>Empties the object and gives it back to the pool.</summary>
    /// <param name="undoDestroy">Leaves the board's position alone, which the seller has cleared and another item may have taken.</param>
    public void DestroyItem(bool undoDestroy)
    {
        if (!_initialized)
            return;
        _initialized = false;
        DOKill();
        if (ItemRuntimeData.DragLock)
            EndDrag();
        if (!undoDestroy && GetPosition() is { } position && position.Item == this)
            position.SetItemToNull();
        if (ItemRuntimeData.RemoveParticle.IsAlive())
            ItemRuntimeData.RemoveParticle!.Destroy();
        DestroyAllModules();
        ItemParticleController.Destroy();
        SetScale(1);
        Node.Rotation = 0;
        LiftShadow.Alpha = 0;
        ItemRuntimeData = new ItemRuntimeData();
        EventBus<BoardEvent.ItemRemoved>.Raise(new());
        Board.ObjectPool.Restore(Node);
    }

    /// <summary>Grows out of nothing where it stands.</summary>
    public void Appear()
    {
        SetScale(0);
        Kill(ref _lift, false);
        _lift = Node.ScaleTo(1, 0.3f).With(Ease.OutBack);
    }

    /// <summary>Up and down again by shifting the pivot, which leaves the position to whatever moves the item meanwhile.</summary>
    public Tween Hop(float height, float seconds) =>
        Tween.Progress(seconds, t => Node.Pivot = new Vector2(0.5f, 0.5f - 4 * height * t * (1 - t)), Node).With(Ease.Linear);

    public void Unbox(bool withAnimation)
    {
        Entity.IsBoxed = false;
        if (Entity.IsJelly)
            Board.ItemCollection?.TryAddToSeenElseWhereItemList(Kind);
        else
            Board.ItemCollection?.TryAddToDiscoveredListCheckGemActive(Kind);
        if (ItemRuntimeData.ProgressBarPresent)
            InitializeKind(true);
        Board.Save();
        if (!Entity.IsJelly)
            Movable.SetStatus(Movable.Status.DEFAULT);
        ItemIcon.SetRenderer(true);
        CheckItemLock();
        SetMaxLevelBadge();
        DestroyItemBox();
        if (withAnimation)
        {
            SoundHapticRaiser.Raise(SoundController.Sounds.GrassOpen);
            Effects.Play("BoxBurst", Node.WorldPosition);
        }
        OpenProgressiveDialogue();
    }

    /// <summary>Stops everything that moves the item, where it is.</summary>
    public override void DOKill()
    {
        KillItemRuntimeSequences();
        KillAnimationActiveLoops();
        Node.KillTweens();
        ItemIcon.DoKillTransform();
    }

    public void KillAnimationActiveLoops() => AnimationController.KillActiveLoops();

    public void KillPanelAnimation(bool completeKill) => Kill(ref ItemRuntimeData.PanelSpawnSequence, completeKill);

    public void KillDezovHintAnimation(bool completeKill) => Kill(ref ItemRuntimeData.DezovHintSequence, completeKill);

    public void KillItemRuntimeSequences()
    {
        KillPanelAnimation(false);
        KillDezovHintAnimation(false);
        Kill(ref ItemRuntimeData.ClickSequence, false);
        Kill(ref ItemRuntimeData.SpawnerHintSequence, false);
    }

    /// <summary>Lands the item if it is still on its way and ends its idle motions, so that something else may take it over.</summary>
    public void Settle()
    {
        KillPanelAnimation(true);
        Board.DezovHintAnimationController.DezovHintResetForClick(this);
        Kill(ref ItemRuntimeData.ClickSequence, true);
        Kill(ref ItemRuntimeData.SpawnerHintSequence, true);
    }

    private static void Kill(ref Tween? running, bool complete)
    {
        var tween = running;
        running = null;
        tween?.Kill(complete);
    }

    private void ResetMovable()
    {
        Movable.SetStatus(Entity.IsMovable() ? Movable.Status.DEFAULT : Movable.Status.LOCKED);
        Movable.SetInteractionStatus(Movable.InteractionStatus.ACTIVE);
    }

    private void InitializeKind(bool onBoardInitialize)
    {
        switch (Data)
        {
            case BoardItemChestSpawner:
                Board.ArrangeTreasureBoxNotifsOnBoard(this);
                break;
            case BoardItemProgressive progressive:
                InitializeItemProgressiveWithData(progressive, onBoardInitialize);
                break;
            case BoardItemPerishableSpawner { ChargeSetID: not 0 } perishable:
                InitializePerishableWithData(perishable);
                break;
            case BoardItemChargeable { HasProgressText: true } chargeable when !Entity.IsBoxed:
                GetProgressText().SetRatioText(Entity.ChargeAmount, chargeable.ChargeCountToCovertPerishable);
                break;
        }
    }

    private void InitializeItemProgressiveWithData(BoardItemProgressive data, bool onBoardInitialize)
    {
        var adaptor = data.GetConfigAdaptor()!;
        if (Entity.CurrentTaskIndex == 0 && !Board.IsStepDone(96))
            Entity.CurrentTaskIndex = 1;
        else if (Entity.CurrentTaskIndex == 0 || Entity.CurrentTaskIndex > adaptor.GetProgressiveGoalData().Count)
            Entity.CurrentTaskIndex = adaptor.GetTaskLoopStartIndex();
        ItemRuntimeData.CurrentGoal = adaptor.GetGoal(Entity.CurrentTaskIndex);
        ItemRuntimeData.ProgressBarPresent = true;
        var levels = Board.BoardData.GetBoardItemSetFallback(Entity.SetID, false)?.Items.Count ?? 1;
        ArrangeItemProgressBar(!Entity.IsBoxed, levels - 1, Entity.Level - 1);
        if (Board.IsEventBoard && !onBoardInitialize)
            OpenProgressiveDialogue();
    }

    private void InitializePerishableWithData(BoardItemPerishableSpawner data)
    {
        ItemRuntimeData.ProgressBarPresent = true;
        ArrangeItemProgressBar(!Entity.IsBoxed && data.HasProgressBar, DezovRules.CapacityOf(data), (int)Entity.CurrentCapacity);
        if (!Entity.IsBoxed && data.HasProgressText)
            GetProgressText().SetRatioText(data.ChargeCountToCovertPerishable, data.ChargeCountToCovertPerishable);
    }
}
