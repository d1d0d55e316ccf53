namespace RibbonRoom;

/// <summary>The one door to the full-screen rewards show.</summary>
public static partial class RewardsShowOpener
{
    private static RewardFlights RewardFlights => MasterController.Instance!.RewardFlights;

    /// <summary>Shows rewards in a feature's own look, and lets the closing action send them on their way.</summary>
    /// <param name="onClosing">Runs exactly once, also when no show can be opened.</param>
    public static void OpenRewardsShow(IEnumerable<RewardEntry> rewards, RewardsShowOptions options, Action onClosing)
    {
        bool isOpen = false;
        RewardsShowPopup.Open(new([.. rewards, .. options.DisplayOnlyRewards], options, onClosing, () => isOpen = true));
        if (!isOpen)
            onClosing();
    }

    public static void OpenLevelUpShow(LevelUpChest chest, Action? onOpened)
    {
        // The last piece of experience and the end of the task's flight may both ask for the same chest.
        if (RewardsShowPopup.IsLevelUpShown)
            return;
        var user = CurrentGame.Player!.User;
        if (!chest.IsFromEventBoard && user.TempLevelUpPopupInfo.PrePopup)
        {
            user.TempLevelUpPopupInfo.PrePopup = false;
            EventBusRaiser.SaveBoard();
        }
        LevelUpShowOptions look = new(chest);
        RewardsShowPopup.Open(new(look.GetRewards(), look, look.OnShowDismissed, onOpened));
    }

    /// <summary>Then whatever waits may fly.</summary>
    public static void OpenRewardsShow(RewardEntry reward) =>
        RewardsShowPopup.Open(new([reward], new(), () => RewardFlights.FlyQueuedRewards()));

    /// <summary>Only currencies fly afterwards: the places of items and boosters are hidden behind the shop.</summary>
    public static void OpenRewardsShow(ShelfSlot slot)
    {
        if (slot.RewardOnSale.Kind == GameRewardType.Collectable)
            RewardFlights.QueueRewards(slot.RewardOnSale);
        OpenRewardsShow(slot.RewardOnSale);
    }
}
