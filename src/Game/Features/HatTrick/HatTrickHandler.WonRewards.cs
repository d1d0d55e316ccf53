namespace RibbonRoom;

// What the open popup has brought so far. It is paid already; the popup shows it all together as it closes.
public partial class HatTrickHandler
{
    private readonly List<RewardEntry> _wonRewards = [];

    /// <summary>One for each kind, with its sum. Sticks have a counter of their own.</summary>
    public List<RewardEntry> WonRewards => _wonRewards.GetValidEntries().MergeEqualEntries();

    /// <param name="opensHomeAfterwards">When the last prize has landed, or at once if there is none: the next round or the farewell waits there.</param>
    public void ShowWonRewards(bool opensHomeAfterwards)
    {
        GrantedRewards won = new(_wonRewards);
        _wonRewards.Clear();
        var isCycleCompleted = IsCycleCompleted;
        IsCycleCompleted = false;
        if (won.Rewards.Count == 0)
            Continue();
        else
            won.ShowThenFly(
                new() { RibbonColor = RibbonColor.Purple, TitleKey = $"{GetTextTableName()}/key_rewards_screen" },
                onAllLanded: Continue
            );

        void Continue()
        {
            if (isCycleCompleted)
                IsPopupRequestedByPlayer = true;
            if (opensHomeAfterwards)
                SceneController.Instance?.ScreenNavigator.OpenMetaScreen();
        }
    }
}
