namespace RibbonRoom;

// The two wrappings that the player can take off: the bubble, which runs out, and the jelly.
public partial class ItemController : IEventReceiver<CanvasEvent.StopBubbleTick>, IEventReceiver<CanvasEvent.ContinueBubbleTick>
{
    private static int BubbleTimeSeconds => CurrentGame.Balance.BalanceBubbleConfig.BubbleTimeSeconds;

    public void OnEvent(CanvasEvent.StopBubbleTick e) => ItemRuntimeData.BubbleLock |= Entity.IsBubbled;

    public void OnEvent(CanvasEvent.ContinueBubbleTick e)
    {
        if (!ItemRuntimeData.BubbleLock || !Entity.IsBubbled)
            return;
        PutOffBubble(e.ActiveTime);
        ItemRuntimeData.BubbleLock = false;
    }

    /// <summary>Frees the item from its bubble; the player keeps it.</summary>
    public void RemoveBubble(string trigger)
    {
        if (!Entity.IsBubbled)
            return;
        PopBubble(trigger);
        Entity.ShopRemainingChargingTick = 0;
        Movable.SetStatus(DraggableItem.Status.DEFAULT);
        DestroyItemBubble();
        Settle();
        ItemIcon.Squash(RestScale);
        BoardController.CreateBubbleBurst(GetCell());
        ArrangeSpawnerParticle();
        EventBus<BoardEvent.BubbleDestroyed>.Raise(new());
    }

    public void RemoveJelly(bool select = false)
    {
        if (!Entity.IsJelly)
            return;
        Settle();
        SoundRaiser.Raise(SoundController.Sounds.BoardItemRemoveJelly);
        var isNew = Board.ItemCollection?.TryAddToDiscoveredListCheckGemActive(Kind) == true;
        if (isNew && Board.IsWorthGreeting(this))
            Board.Greet(this, tutorialActive: false);
        Movable.SetStatus(DraggableItem.Status.DEFAULT);
        Entity.IsJelly = false;
        DestroyItemLock();
        GetCell().RestoreSorting();
        Board.MergeParticleController.CreateJellyDestroyParticle(Node.WorldPosition);
        if (select)
            GetCell().Select();
        if (Board.IsFull())
            Board.CountAsFull();
        ItemIcon.Squash(RestScale);
        EventBus<BoardEvent.JellyDestroyed>.Raise(new());
    }

    private void InitializeBubbleItem()
    {
        if (!Board.IsStepDone(TutorialIndex.PopBubble))
            RenewBubble();
        GetBubble();
        ItemRuntimeData.SpawnBubbleGemCount = BubbleGemPrice();
    }

    private void RenewBubble() => Entity.BubbleFinishAtTick = DateUtils.CurrentMillisecond() + BubbleTimeSeconds * 1000L;

    private int BubbleGemPrice()
    {
        Board.BoardData.GetItemBubbleData(Entity, out var bubble);
        return bubble?.ReqGemToSkip ?? 0;
    }

    private void CheckBubbleTime()
    {
        if (ItemRuntimeData.BubbleLock || ItemRuntimeData.IsBoosterPanelActive)
            return;
        if (!Board.IsStepDone(TutorialIndex.Bubble) || Board.IsStepActive(TutorialIndex.Dart, TutorialIndex.UseDart))
        {
            RenewBubble();
            return;
        }
        // Older records may hold the time of a pause apart.
        Entity.BubbleFinishAtTick += Math.Max(0, Entity.ShopRemainingChargingTick);
        Entity.ShopRemainingChargingTick = 0;
        var now = DateUtils.CurrentMillisecond();
        if (Entity.BubbleFinishAtTick > now || ItemRuntimeData.IsFlyingToTask)
            return;
        PopBubble("auto");
        Board.EndBubble(this);
        Board.FinishStep(TutorialIndex.PopBubble);
    }

    private void PopBubble(string trigger)
    {
        Entity.RemoveBubble();
        var remaining = (int)((Entity.BubbleFinishAtTick - DateUtils.CurrentMillisecond()) / 1000);
        EventBus<ReportEvent.BubbleItemPop>.Raise(
            new(
                BoardItemData: Data,
                Trigger: trigger,
                SpawnTrigger: Entity.BubbleSpawnTrigger,
                InitialTime: BubbleTimeSeconds,
                RemainingTime: remaining,
                SpawnGemCost: ItemRuntimeData.SpawnBubbleGemCount,
                PopGemCost: BubbleGemPrice()
            )
        );
        SoundRaiser.Raise(SoundController.Sounds.BoardItemBubblePop);
    }

    private void HoldBubbleForBoosterPanel(bool open)
    {
        if (!Entity.IsBubbled)
            return;
        var now = (long)(Device.SystemUptime * 1000);
        if (ItemRuntimeData.BoosterPanelOpenTick > 0)
            PutOffBubble(now - ItemRuntimeData.BoosterPanelOpenTick);
        ItemRuntimeData.BoosterPanelOpenTick = open ? now : 0;
    }

    /// <param name="milliseconds">By the uptime: when the clock is set, <see cref="BoardEntity.MoveEnds"/> has moved the end along.</param>
    private void PutOffBubble(long milliseconds)
    {
        Entity.BubbleFinishAtTick += milliseconds;
        Board.Save();
    }
}
