namespace RibbonRoom;

/// <summary>The one door to the full-screen rewards show.</summary>
public static partial class RewardsShowAreaRaiser
{
    private static RewardFlights Flights => MasterController.Instance!.Flights;

    /// <summary>Shows rewards in a feature's own look, and lets the closing action send them on their way.</summary>
    /// <param name="closing">Runs exactly once, also when no show can be opened.</param>
    public static void Raise(IEnumerable<RewardEntry> rewards, RewardsShowOptions look, Action closing)
    {
        bool isOpen = false;
        RewardsShowAreaPopup.Open(new([.. rewards, .. look.Keepsakes], look, closing, () => isOpen = true));
        if (!isOpen)
            closing();
    }

    public static void RaiseLevelUp(LevelChest chest, Action? opened)
    {
        // The last piece of experience and the end of the task's flight may both ask for the same chest.
        if (RewardsShowAreaPopup.IsLevelUpShown)
            return;
        var user = CurrentGame.Player!.User;
        if (!chest.IsEvent && user.TempLevelUpPopupInfo.PrePopup)
        {
            user.TempLevelUpPopupInfo.PrePopup = false;
            EventBusRaiser.SaveBoard();
        }
        LevelUpShowOptions look = new(chest);
        RewardsShowAreaPopup.Open(new(look.GetPrizes(), look, look.Dismiss, opened));
    }

    /// <summary>Then whatever waits may fly.</summary>
    public static void Raise(RewardEntry prize) => RewardsShowAreaPopup.Open(new([prize], new(), () => Flights.Fly()));

    /// <summary>Only currencies fly afterwards: the places of items and boosters are hidden behind the shop.</summary>
    public static void Raise(ShelfSlot slot)
    {
        if (slot.Prize.Kind == GameRewardType.Collectable)
            Flights.Keep(slot.Prize);
        Raise(slot.Prize);
    }
}
