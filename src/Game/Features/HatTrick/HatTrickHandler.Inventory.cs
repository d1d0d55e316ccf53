namespace RibbonRoom;

// What the open popup has brought so far. It is paid already; the popup shows it all together as it closes.
public partial class HatTrickHandler
{
    private readonly List<RewardEntry> _won = [];

    /// <summary>One for each kind, with its sum. Sticks have a counter of their own.</summary>
    public List<RewardEntry> WonPrizes => _won.Read().AddUp();

    /// <param name="goesHome">When the last prize has landed, or at once if there is none: the next round or the farewell waits there.</param>
    public void ShowRewardsArea(bool goesHome)
    {
        GrantedRewards won = new(_won);
        _won.Clear();
        var isCycleCompleted = IsCycleCompleted;
        IsCycleCompleted = false;
        if (won.Prizes.Count == 0)
            Continue();
        else
            won.Show(
                new() { Ribbon = HeaderAnimationType.Purple, Title = $"{GetRecurringEventTableName()}/key_rewards_screen" },
                landed: Continue
            );

        void Continue()
        {
            IsAsked |= isCycleCompleted;
            if (goesHome)
                SceneController.Instance?.ScreenNavigator.OpenMetaScreen();
        }
    }
}
