namespace RibbonRoom;

/// <summary>The bubble around an item. Without help of the player, it disappears with the item when its time is over.</summary>
public sealed class ItemBubble(ItemController item)
{
    private int BubbleLifetimeSeconds => Board.BoardData.BubblesConfig.BubbleTimeSeconds;

    private ItemEntity Entity => item.Entity;
    private BoardController Board => item.Board;
    private BubbleCountdown Countdown => item.ItemRuntimeData.BubbleCountdown;

    public void ResumeCountdown(long pauseMilliseconds)
    {
        if (Countdown.TryResume(pauseMilliseconds))
            Board.SavePlayerData();
    }

    public void PauseCountdownWhileBoosterTargeting(bool isTargeting)
    {
        if (Countdown.PauseWhileBoosterTargeting(isTargeting))
            Board.SavePlayerData();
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
            Countdown.Restart(BubbleLifetimeSeconds);
        item.Parts.Show<ItemBubbleView>();
        item.ItemRuntimeData.InitialBubbleGemPrice = GetBubbleGemPrice();
    }

    private int GetBubbleGemPrice() => Board.BoardData.GetBubbleConfig(Entity.ToItemInfo()).ReqGemToSkip;

    public void PopIfExpired()
    {
        if (Countdown.IsPaused || item.ItemRuntimeData.IsBoosterTargetingActive)
            return;
        if (Board.Tutorial.KeepsBubbles)
        {
            Countdown.Restart(BubbleLifetimeSeconds);
            return;
        }
        if (!Countdown.HasExpired() || item.ItemRuntimeData.IsFlyingToTask)
            return;
        Entity.IsBubbled = false;
        Log.RunAndLogErrors(() => ReportPoppedBubble("auto"));
        Board.BubblePopper.DestroyBubbleAndItem(item);
        Board.Tutorial.NotifyOfExpiredBubble();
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
}
