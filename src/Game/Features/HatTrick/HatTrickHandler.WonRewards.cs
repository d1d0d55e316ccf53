namespace RibbonRoom;

// The rewards that were won since the main popup was opened. They are already granted, and are shown together when the popup closes.
public partial class HatTrickHandler
{
    private readonly List<RewardEntry> _wonRewards = [];

    /// <summary>The won rewards. Equal rewards are added up. Sticks are not included, because they have their own counter.</summary>
    public List<RewardEntry> WonRewards => _wonRewards.GetValidRewards().CombineEqualRewards();

    /// <param name="opensHomeScreenAfterwards">
    /// True to open the home screen, where the next round or the end popup starts. It opens when the last reward has landed, or immediately
    /// if there is no reward.
    /// </param>
    public void ShowWonRewards(bool opensHomeScreenAfterwards)
    {
        var won = GetAndClearWonRewards();
        var isCycleCompleted = IsRoundOfAllLevelsCompleted;
        IsRoundOfAllLevelsCompleted = false;
        if (won.Rewards.Count == 0)
            ContinueAfterRewards();
        else
            won.ShowThenFly(
                new() { RibbonColor = RibbonColor.Purple, TitleKey = $"{GetTextTableName()}/key_rewards_screen" },
                onAllLanded: ContinueAfterRewards
            );

        void ContinueAfterRewards()
        {
            if (isCycleCompleted)
                Invitation.OpenBeforeOtherFeatures();
            if (opensHomeScreenAfterwards)
                BoardSceneController.Instance?.ScreenNavigator.OpenMetaScreen();
        }
    }

    private GrantedRewards GetAndClearWonRewards()
    {
        GrantedRewards won = new(_wonRewards);
        _wonRewards.Clear();
        return won;
    }
}
