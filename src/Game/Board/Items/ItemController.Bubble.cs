/*
 * Runs an item's bubble from countdown to bursting, and takes off its jelly. PopExpiredBubble
 * compares BubbleFinishAtTick with the clock, and both removal on request and expiry go through
 * RemoveAndReportBubble. A pause does not stop a timer: DelayBubbleEnd moves the end later by the
 * length of the pause and saves. Until that happens, the pause and targeting flags in
 * ItemRuntimeData hold off the expiry.
 */
namespace RibbonRoom;

// The bubble and the jelly around an item.
public partial class ItemController
    : IEventReceiver<CanvasEvents.PauseBubbleCountdowns>,
        IEventReceiver<CanvasEvents.ResumeBubbleCountdowns>
{
    private static int BubbleLifetimeSeconds => CurrentGame.Balance.BalanceBubbleConfig.BubbleTimeSeconds;

    /// <summary>
    /// The |= keeps a pause that is already set and leaves an item without a bubble unpaused.
    /// </summary>
    public void OnEvent(CanvasEvents.PauseBubbleCountdowns e) => ItemRuntimeData.IsBubblePaused |= Entity.IsBubbled;

    public void OnEvent(CanvasEvents.ResumeBubbleCountdowns e)
    {
        // An item that got its bubble after the pause began has no flag, so its end is not moved.
        if (!ItemRuntimeData.IsBubblePaused || !Entity.IsBubbled)
            return;
        DelayBubbleEnd(e.PauseMilliseconds);
        ItemRuntimeData.IsBubblePaused = false;
    }

    /// <summary>Removes the bubble and leaves the item on the board.</summary>
    public void RemoveBubble(string reason)
    {
        if (!Entity.IsBubbled)
            return;
        RemoveAndReportBubble(reason);
        // A stored pause belongs to the bubble just removed and must not lengthen a later one.
        Entity.ShopRemainingChargingTick = 0;
        DraggableItem.SetDragStatus(DraggableItem.DragStatus.DEFAULT);
        HideBubble();
        FinishMotions();
        ItemIcon.PlayLandingSquash(DefaultScale);
        BoardController.PlayBubbleBurst(GetCell());
        UpdateSpawnerMarks();
        EventBus<BoardEvents.BubbleDestroyed>.Raise(new());
    }

    public void RemoveJelly(bool isSelected = false)
    {
        if (!Entity.IsJelly)
            return;
        FinishMotions();
        SoundEffects.Play(SoundController.Sounds.BoardItemRemoveJelly);
        // Without a collection the comparison yields false, so no discovery text appears.
        var isNew = Board.ItemCollection?.TryMarkFound(UnarchivedItemInfo) == true;
        if (isNew && Board.ShouldShowDiscoveryText(this))
            Board.ShowDiscoveryText(this, tutorialActive: false);
        DraggableItem.SetDragStatus(DraggableItem.DragStatus.DEFAULT);
        Entity.IsJelly = false;
        HideJelly();
        GetCell().ResetFrameSorting();
        Board.MergeParticleController.PlayJellyBreakEffect(Node.WorldPosition);
        if (isSelected)
            GetCell().Select();
        if (Board.IsFull())
            Board.IncrementFullBoardCount();
        ItemIcon.PlayLandingSquash(DefaultScale);
        EventBus<BoardEvents.JellyDestroyed>.Raise(new());
    }

    private void InitializeBubble()
    {
        // Until the PopBubble step is done, initializing the item gives its bubble a full lifetime
        // again.
        if (!Board.IsTutorialStepDone(TutorialStepId.PopBubble))
            RestartBubbleCountdown();
        ShowBubble();
        ItemRuntimeData.InitialBubbleGemPrice = GetBubbleGemPrice();
    }

    /// <summary>
    /// The long factor keeps the product from overflowing int; 60 seconds become 60000 ms.
    /// </summary>
    private void RestartBubbleCountdown() =>
        Entity.BubbleFinishAtTick = DateUtils.GetCurrentUnixMilliseconds() + BubbleLifetimeSeconds * 1000L;

    private int GetBubbleGemPrice()
    {
        Board.BoardData.GetBubbleConditions(Entity, out var bubble);
        return bubble?.ReqGemToSkip ?? 0;
    }

    private void PopExpiredBubble()
    {
        if (ItemRuntimeData.IsBubblePaused || ItemRuntimeData.IsBoosterTargetingActive)
            return;
        // While the tutorial needs the bubble, this moves its end to a full lifetime from now, so
        // it cannot expire.
        if (!Board.IsTutorialStepDone(TutorialStepId.Bubble) || Board.IsTutorialStepActive(TutorialStepId.Dart, TutorialStepId.UseDart))
        {
            RestartBubbleCountdown();
            return;
        }
        // Saves of older versions may contain the length of a pause that was not yet added to the bubble's end.
        var pauseMsOfOldSave = Math.Max(0, Entity.ShopRemainingChargingTick);
        Entity.BubbleFinishAtTick += pauseMsOfOldSave;
        Entity.ShopRemainingChargingTick = 0;
        // The stored pause must be added before this comparison. An end at 10000 with a pause of
        // 4000 becomes 14000, so the bubble survives a check at 12000.
        var now = DateUtils.GetCurrentUnixMilliseconds();
        if (Entity.BubbleFinishAtTick > now || ItemRuntimeData.IsFlyingToTask)
            return;
        RemoveAndReportBubble("auto");
        Board.DestroyBubbleAndItem(this);
        Board.FinishTutorialStep(TutorialStepId.PopBubble);
    }

    private void RemoveAndReportBubble(string reason)
    {
        Entity.RemoveBubble();
        // The cast and division drop fractions: 2999 ms left is reported as 2 seconds.
        var remaining = (int)((Entity.BubbleFinishAtTick - DateUtils.GetCurrentUnixMilliseconds()) / 1000);
        EventBus<ReportEvents.BubblePopped>.Raise(
            new(
                BoardItemData: Data,
                Reason: reason,
                SpawnReason: Entity.BubbleSpawnTrigger,
                InitialSeconds: BubbleLifetimeSeconds,
                RemainingSeconds: remaining,
                InitialGemPrice: ItemRuntimeData.InitialBubbleGemPrice,
                CurrentGemPrice: GetBubbleGemPrice()
            )
        );
        SoundEffects.Play(SoundController.Sounds.BoardItemBubblePop);
    }

    private void SetBubblePausedForBoosterTargeting(bool isTargeting)
    {
        if (!Entity.IsBubbled)
            return;
        var now = (long)(Device.SystemUptime * 1000);
        // Targeting from uptime 5000 to 12500 delays the end by 7500 ms. If targeting is reported
        // again while active, the time so far is added and the start moves to now, so no time
        // counts twice.
        if (ItemRuntimeData.BoosterTargetingStartMs > 0)
            DelayBubbleEnd(now - ItemRuntimeData.BoosterTargetingStartMs);
        ItemRuntimeData.BoosterTargetingStartMs = isTargeting ? now : 0;
    }

    /// <param name="milliseconds">
    /// The length of the delay. Must be measured by system uptime, because <see cref="BoardEntity.ShiftExpiryTimes"/> already corrects the
    /// bubble's end when the system clock changes.
    /// </param>
    private void DelayBubbleEnd(long milliseconds)
    {
        Entity.BubbleFinishAtTick += milliseconds;
        Board.Save();
    }
}
