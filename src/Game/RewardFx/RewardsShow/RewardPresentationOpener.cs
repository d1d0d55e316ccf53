namespace RibbonRoom;

public static partial class RewardPresentationOpener
{
    private static RewardFlights RewardFlights => CurrentGame.RewardFlights;

    /// <summary>
    /// Shows rewards with the options of a feature. The rewards do not fly automatically: <paramref name="onClosing"/> has to start their
    /// flight.
    /// </summary>
    /// <param name="onClosing">Called exactly once, also if the presentation cannot open.</param>
    public static void OpenRewardPresentation(IEnumerable<RewardEntry> rewards, RewardPresentationOptions options, Action onClosing)
    {
        bool isOpen = false;
        RewardPresentationPopup.Open(new([.. rewards, .. options.RewardsForDisplayOnly], options, onClosing, () => isOpen = true));
        if (!isOpen)
            onClosing();
    }

    public static void OpenLevelUpPresentation(LevelUpChest chest, Action? onOpened)
    {
        // The chest can be requested twice: by the last flying experience star and by the end of the task animation.
        if (RewardPresentationPopup.IsLevelUpShown)
            return;
        if (!chest.IsFromEventBoard)
            CurrentGame.Player!.User.MarkPendingChestOpened();
        LevelUpPresentationOptions options = new(chest);
        RewardPresentationPopup.Open(new(options.GetRewardsInDisplayOrder(), options, options.OnPresentationClosed, onOpened));
    }

    /// <summary>Shows one reward. All queued rewards fly when the presentation closes.</summary>
    public static void OpenRewardPresentation(RewardEntry reward) =>
        RewardPresentationPopup.Open(new([reward], new(), () => RewardFlights.FlyQueuedRewards()));

    /// <summary>
    /// Shows an item that was bought from a shop shelf. Only currencies fly afterwards, because the shop hides the targets of items and
    /// boosters.
    /// </summary>
    public static void OpenRewardPresentation(ShelfSlot slot)
    {
        if (slot.OfferedReward.Kind == RewardKind.Collectable)
            RewardFlights.QueueRewards(slot.OfferedReward);
        OpenRewardPresentation(slot.OfferedReward);
    }
}
