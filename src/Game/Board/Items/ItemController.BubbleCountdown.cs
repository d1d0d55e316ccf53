/*
 * Counts down an item's bubble and pops it on request or on expiry. RemoveBubbleFromSave changes
 * the saved fields at once and returns an action that reports, shows and saves the change, so its
 * caller must invoke that action. PopExpiredBubble removes and reports the bubble directly. The
 * countdown is an end time in Unix milliseconds, and DelayBubbleExpiry makes up for a pause by
 * moving it later.
 */
namespace RibbonRoom;

// The bubble around an item.
public partial class ItemController
    : IEventReceiver<ScreenEvents.PauseBubbleCountdowns>,
        IEventReceiver<ScreenEvents.ResumeBubbleCountdowns>
{
    private static int BubbleLifetimeSeconds => CurrentGame.Balance.BubblesConfigOfShownBoard.BubbleTimeSeconds;

    /// <summary>
    /// An item without a bubble keeps its flag as it was, so the resume event does not extend a
    /// bubble that appears during the pause.
    /// </summary>
    public void OnEvent(ScreenEvents.PauseBubbleCountdowns e) => ItemRuntimeData.IsBubbleCountdownPaused |= Entity.IsBubbled;

    public void OnEvent(ScreenEvents.ResumeBubbleCountdowns e)
    {
        if (!ItemRuntimeData.IsBubbleCountdownPaused || !Entity.IsBubbled)
            return;
        DelayBubbleExpiry(e.PauseMilliseconds);
        ItemRuntimeData.IsBubbleCountdownPaused = false;
    }

    /// <summary>Removes the bubble from the save and leaves the item on the board.</summary>
    /// <returns>Shows and reports the change. Null if there is no bubble.</returns>
    public Action? RemoveBubbleFromSave(string reason)
    {
        if (!Entity.IsBubbled)
            return null;
        // The fields change before the action exists, so the saved state is right even while the
        // display still shows the bubble.
        Entity.IsBubbled = false;
        Entity.ShopRemainingChargingTick = 0;
        return () =>
        {
            FollowUp.Run(() => ReportPoppedBubble(reason));
            FollowUp.Run(ShowWithoutBubble);
            EventBus<BoardEvents.BubbleDestroyed>.Raise(new());
            Board.SavePlayerData();
        };
    }

    private void ShowWithoutBubble()
    {
        PointerInput.SetDragStatus(ItemPointerInput.DragStatus.DEFAULT);
        HideBubble();
        // Running animations end before the squash starts, so that they do not compete for the
        // icon.
        FinishItemAnimations();
        ItemIcon.PlaySquashAnimation(DefaultScale);
        BubblePopper.PlayBubbleBurstEffect(GetCell());
        UpdateSpawnerIndicators();
    }

    private void InitializeBubble()
    {
        if (!Board.Tutorial.IsStepDone(TutorialStepId.PopBubble))
            RestartBubbleCountdown();
        ShowBubble();
        ItemRuntimeData.InitialBubbleGemPrice = GetBubbleGemPrice();
    }

    private void RestartBubbleCountdown() =>
        Entity.BubbleFinishAtTick = DateUtils.GetCurrentUnixMilliseconds() + BubbleLifetimeSeconds * 1000L;

    private int GetBubbleGemPrice() => Board.BoardData.GetBubbleConfig(Entity.ToItemInfo()).ReqGemToSkip;

    private void PopExpiredBubble()
    {
        if (ItemRuntimeData.IsBubbleCountdownPaused || ItemRuntimeData.IsBoosterTargetingActive)
            return;
        // The property pattern is false when no step is active, so the bubble may then expire.
        var isNeededByTutorial = !Board.Tutorial.IsStepDone(TutorialStepId.Bubble) || Board.Tutorial.ActiveStep is { KeepsBubbles: true };
        if (isNeededByTutorial)
        {
            RestartBubbleCountdown();
            return;
        }
        // This must come before the expiry check, or a bubble with a saved pause would pop too
        // early by that length.
        ExtendBubbleCountdownBySavedPause();
        var hasExpired = Entity.BubbleFinishAtTick <= DateUtils.GetCurrentUnixMilliseconds();
        // An item on its way to a task keeps its bubble for now; a later call can still pop it.
        if (!hasExpired || ItemRuntimeData.IsFlyingToTask)
            return;
        // Clearing the flag first lets the report and the destruction see an item without a
        // bubble.
        Entity.IsBubbled = false;
        FollowUp.Run(() => ReportPoppedBubble("auto"));
        Board.BubblePopper.DestroyBubbleAndItem(this);
        Board.Tutorial.NotifyThatStepIsDone(TutorialStepId.PopBubble);
    }

    // Older versions saved the pause of a bubble's countdown, but did not extend the countdown by it.
    private void ExtendBubbleCountdownBySavedPause()
    {
        // Max ignores a negative value, and the reset below keeps a pause from being added again
        // on the next call: 4000 moves the end by 4000 once.
        Entity.BubbleFinishAtTick += Math.Max(0, Entity.ShopRemainingChargingTick);
        Entity.ShopRemainingChargingTick = 0;
    }

    private void ReportPoppedBubble(string reason)
    {
        // After expiry the difference is zero or negative; 1500 ms overdue gives -1, because the
        // cast cuts toward zero.
        var remainingSeconds = (int)((Entity.BubbleFinishAtTick - DateUtils.GetCurrentUnixMilliseconds()) / 1000);
        EventBus<AnalyticsEvents.BubblePopped>.Raise(
            new(
                BoardItemData: Data,
                Reason: reason,
                BubbleSpawnReason: Entity.BubbleSpawnTrigger,
                InitialLifetimeSeconds: BubbleLifetimeSeconds,
                RemainingLifetimeSeconds: remainingSeconds,
                InitialGemPrice: ItemRuntimeData.InitialBubbleGemPrice,
                CurrentGemPrice: GetBubbleGemPrice()
            )
        );
        SoundEffects.Play(SoundController.Sounds.BoardItemBubblePop);
    }

    private void PauseBubbleCountdownWhileBoosterTargeting(bool isTargeting)
    {
        if (!Entity.IsBubbled)
            return;
        // Uptime is turned into milliseconds to match BubbleFinishAtTick, though the two count
        // from different origins; only differences of uptime may be added to the end.
        var now = (long)(Device.SystemUptimeSeconds * 1000);
        // A start of 0 means that no targeting is being timed. Without this check, the first event
        // would add the whole uptime to the countdown.
        if (ItemRuntimeData.BoosterTargetingStartMs > 0)
            DelayBubbleExpiry(now - ItemRuntimeData.BoosterTargetingStartMs);
        ItemRuntimeData.BoosterTargetingStartMs = isTargeting ? now : 0;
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
