namespace RibbonRoom;

public static partial class RewardsShowOpener
{
    private static RewardFlights RewardFlights => MasterController.Instance!.RewardFlights;

    /// <summary>Shows rewards with the options of a feature. The closing action has to start their flight.</summary>
    /// <param name="onClosing">Called exactly once, also if the show cannot open.</param>
    public static void OpenRewardsShow(IEnumerable<RewardEntry> rewards, RewardsShowOptions options, Action onClosing)
    {
        bool isOpen = false;
        RewardsShowPopup.Open(new([.. rewards, .. options.DisplayOnlyRewards], options, onClosing, () => isOpen = true));
        if (!isOpen)
            onClosing();
    }

    public static void OpenLevelUpShow(LevelUpChest chest, Action? onOpened)
    {
        // Both the last flying star and the end of the task animation can request the same chest.
        if (RewardsShowPopup.IsLevelUpShown)
            return;
        var user = CurrentGame.Player!.User;
        if (!chest.IsFromEventBoard && user.TempLevelUpPopupInfo.PrePopup)
        {
            user.TempLevelUpPopupInfo.PrePopup = false;
            EventBusRaiser.SaveBoard();
        }
        LevelUpShowOptions options = new(chest);
        RewardsShowPopup.Open(new(options.GetRewards(), options, options.OnShowDismissed, onOpened));
    }

    /// <summary>Shows one reward. All queued rewards fly when the show closes.</summary>
    public static void OpenRewardsShow(RewardEntry reward) =>
        RewardsShowPopup.Open(new([reward], new(), () => RewardFlights.FlyQueuedRewards()));

    /// <summary>Only currencies fly afterwards, because the targets of items and boosters are hidden behind the shop.</summary>
    public static void OpenRewardsShow(ShelfSlot slot)
    {
        if (slot.RewardOnSale.Kind == GameRewardType.Collectable)
            RewardFlights.QueueRewards(slot.RewardOnSale);
        OpenRewardsShow(slot.RewardOnSale);
    }
}
