namespace RibbonRoom;

/// <summary>The bubble around an item. Without help of the player, it disappears with the item when its time is over.</summary>
public sealed class ItemBubble(ItemController item)
{
    private int BubbleLifetimeSeconds => Board.BoardData.BubblesConfig.BubbleTimeSeconds;

    private ItemEntity Entity => item.Entity;
    private BoardController Board => item.Board;

    public void PauseCountdown() => item.ItemRuntimeData.IsBubbleCountdownPaused |= Entity.IsBubbled;

    public void ResumeCountdown(long pauseMilliseconds)
    {
        if (!item.ItemRuntimeData.IsBubbleCountdownPaused || !Entity.IsBubbled)
            return;
        DelayBubbleExpiry(pauseMilliseconds);
        item.ItemRuntimeData.IsBubbleCountdownPaused = false;
    }

    /// <summary>Removes the bubble from the save and leaves the item on the board.</summary>
    /// <returns>Shows and reports the change. Null if there is no bubble.</returns>
    public Action? RemoveFromSave(string reason)
    {
        if (!Entity.IsBubbled)
            return null;
        Entity.IsBubbled = false;
        Entity.ShopRemainingChargingTick = 0;
        return () =>
        {
            Log.RunAndLogErrors(() => ReportPoppedBubble(reason));
            Log.RunAndLogErrors(ShowWithoutBubble);
            EventBus<BoardEvents.BubbleDestroyed>.Raise(new());
            Board.SavePlayerData();
        };
    }

    private void ShowWithoutBubble()
    {
        item.PointerInput.SetDragStatus(ItemPointerInput.DragStatus.DEFAULT);
        item.Parts.Hide<ItemBubbleView>();
        item.Animations.FinishAll();
        item.ItemIcon.PlaySquashAnimation(item.DefaultScale);
        BubblePopper.PlayBubbleBurstEffect(item.GetCell());
        item.UpdateSpawnerIndicators();
    }

    public void Initialize()
    {
        if (!Board.Tutorial.IsFirstBubblePopped)
            RestartBubbleCountdown();
        item.Parts.Show<ItemBubbleView>();
        item.ItemRuntimeData.InitialBubbleGemPrice = GetBubbleGemPrice();
    }

    private void RestartBubbleCountdown() =>
        Entity.BubbleFinishAtTick = DateUtils.GetCurrentUnixMilliseconds() + BubbleLifetimeSeconds * 1000L;

    private int GetBubbleGemPrice() => Board.BoardData.GetBubbleConfig(Entity.ToItemInfo()).ReqGemToSkip;

    public void PopIfExpired()
    {
        if (item.ItemRuntimeData.IsBubbleCountdownPaused || item.ItemRuntimeData.IsBoosterTargetingActive)
            return;
        if (Board.Tutorial.KeepsBubbles)
        {
            RestartBubbleCountdown();
            return;
        }
        ExtendBubbleCountdownBySavedPause();
        var hasExpired = Entity.BubbleFinishAtTick <= DateUtils.GetCurrentUnixMilliseconds();
        if (!hasExpired || item.ItemRuntimeData.IsFlyingToTask)
            return;
        Entity.IsBubbled = false;
        Log.RunAndLogErrors(() => ReportPoppedBubble("auto"));
        Board.BubblePopper.DestroyBubbleAndItem(item);
        Board.Tutorial.NotifyOfExpiredBubble();
    }

    // Older versions saved the pause of a bubble's countdown, but did not extend the countdown by it.
    private void ExtendBubbleCountdownBySavedPause()
    {
        Entity.BubbleFinishAtTick += Math.Max(0, Entity.ShopRemainingChargingTick);
        Entity.ShopRemainingChargingTick = 0;
    }

    private void ReportPoppedBubble(string reason)
    {
        var remainingSeconds = (int)((Entity.BubbleFinishAtTick - DateUtils.GetCurrentUnixMilliseconds()) / 1000);
        EventBus<AnalyticsEvents.BubblePopped>.Raise(
            new(
                BoardItemData: item.Data,
                Reason: reason,
                BubbleSpawnReason: Entity.BubbleSpawnTrigger,
                InitialLifetimeSeconds: BubbleLifetimeSeconds,
                RemainingLifetimeSeconds: remainingSeconds,
                InitialGemPrice: item.ItemRuntimeData.InitialBubbleGemPrice,
                CurrentGemPrice: GetBubbleGemPrice()
            )
        );
        SoundEffects.Play(SoundController.Sounds.BoardItemBubblePop);
    }

    public void PauseCountdownWhileBoosterTargeting(bool isTargeting)
    {
        if (!Entity.IsBubbled)
            return;
        var now = (long)(Device.SystemUptimeSeconds * 1000);
        if (item.ItemRuntimeData.BoosterTargetingStartMs > 0)
            DelayBubbleExpiry(now - item.ItemRuntimeData.BoosterTargetingStartMs);
        item.ItemRuntimeData.BoosterTargetingStartMs = isTargeting ? now : 0;
    }

    /// <param name="delayMs">
    /// The length of the delay. Must be measured by system uptime, because <see cref="SavedTimers.ShiftExpiryTimes"/> already corrects the
    /// bubble's end when the system clock changes.
    /// </param>
    private void DelayBubbleExpiry(long delayMs)
    {
        Entity.BubbleFinishAtTick += delayMs;
        Board.SavePlayerData();
    }
}
