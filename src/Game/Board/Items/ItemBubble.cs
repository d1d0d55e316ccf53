/*
 * Runs the life of an item's bubble: Initialize shows it and notes its first gem price, and
 * PopIfExpired checks its countdown. A bubble ends either through RemoveFromSave, which keeps the
 * item, or through the bubble popper, which destroys both. The countdown itself lives in the
 * item's runtime data.
 */
namespace RibbonRoom;

/// <summary>The bubble around an item. Without help of the player, it disappears with the item when its time is over.</summary>
public sealed class ItemBubble(ItemController item, BoardData boardData, BoardTutorial tutorial, BubblePopper bubblePopper)
{
    private int BubbleLifetimeSeconds => boardData.BubblesConfig.BubbleTimeSeconds;

    private ItemEntity Entity => item.Entity;
    private BubbleCountdown Countdown => item.ItemRuntimeData.BubbleCountdown;

    public void ResumeCountdown(long pauseMilliseconds)
    {
        // A save is requested only if the countdown reports that it resumed.
        if (Countdown.TryResume(pauseMilliseconds))
            EventRaiser.RequestPlayerDataSave();
    }

    public void PauseCountdownWhileBoosterTargeting(bool isTargeting)
    {
        if (Countdown.PauseWhileBoosterTargeting(isTargeting))
            EventRaiser.RequestPlayerDataSave();
    }

    /// <summary>Removes the bubble from the save and leaves the item on the board.</summary>
    /// <returns>Shows and reports the change. Null if there is no bubble.</returns>
    public Action? RemoveFromSave(string reason)
    {
        // The null result lets a caller try this on an item without a bubble.
        if (!Entity.IsBubbled)
            return null;
        Entity.RemoveBubble();
        // The save data has already changed at this point, but the view, analytics and save
        // request wait until the caller invokes this action.
        return () =>
        {
            // Reporting and showing are wrapped separately, so an error logged in one does not
            // keep the other, the event or the save request from running.
            Log.RunAndLogErrors(() => ReportPoppedBubble(reason));
            Log.RunAndLogErrors(ShowWithoutBubble);
            EventBus<BoardEvents.BubbleDestroyed>.Raise(new());
            EventRaiser.RequestPlayerDataSave();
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
        item.Parts.Show<ItemBubbleView>();
        // Kept because the price is looked up again when the bubble pops, and the report contains
        // both values.
        item.ItemRuntimeData.InitialBubbleGemPrice = GetBubbleGemPrice();
    }

    private int GetBubbleGemPrice() => boardData.GetBubbleConfig(Entity.ToItemInfo()).ReqGemToSkip;

    /// <summary>Destroys the bubble and its item because the player does not want them.</summary>
    public void PopForPlayer() => bubblePopper.DestroyBubbleAndItem(item, isPoppedByPlayer: true);

    public void PopIfExpired()
    {
        // Either kind of pause holds back the expiry check and also the tutorial restart below.
        if (Countdown.IsPaused || Countdown.IsPausedForBooster)
            return;
        if (tutorial.KeepsBubbles)
        {
            // While the tutorial keeps bubbles, each check restarts the full lifetime, so the
            // bubble has all its time left when the tutorial lets go.
            Countdown.Restart(BubbleLifetimeSeconds);
            return;
        }
        // An expired bubble whose item is flying to a task is left alone; a later call can pop it
        // after the flight.
        if (!Countdown.HasExpired() || item.Locks.IsFlyingToTask)
            return;
        Log.RunAndLogErrors(() => ReportPoppedBubble("auto"));
        bubblePopper.DestroyBubbleAndItem(item);
        tutorial.NotifyOfExpiredBubble();
    }

    /// <summary>
    /// Sends the analytics event and also plays the pop sound, so each way of popping that reports
    /// here is heard too.
    /// </summary>
    private void ReportPoppedBubble(string reason)
    {
        // Whole seconds, rounded toward zero: 12,500 ms left gives 12, and 2,300 ms past the end
        // gives -2.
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
