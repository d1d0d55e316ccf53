namespace RibbonRoom;

// The rewards area shows only its last entry, so the box that a step is waiting for is moved there.
public sealed partial class TutorialController
{
    private static readonly (TutorialIndex Step, int SetID)[] RewardsOfSteps =
    [
        (TutorialIndex.TakeFirstBox, ItemSetIDs.SportsDiscoveryBox),
        (TutorialIndex.TakeChest, ItemSetIDs.WelcomeChest),
        (TutorialIndex.BathroomBox, ItemSetIDs.BathroomDiscoveryBox),
        (TutorialIndex.GardenBox, ItemSetIDs.GardenDiscoveryBox),
        (TutorialIndex.CoffeeBox, ItemSetIDs.CoffeeDiscoveryBox),
        (TutorialIndex.SewingBox, ItemSetIDs.SewingDiscoveryBox),
        (TutorialIndex.SnackBox, ItemSetIDs.SnackDiscoveryBox),
    ];

    private List<RewardEntity> ActiveRewards => BoardEntity.User.ActiveRewards;

    /// <summary>Brings the reward of the earliest step still to come to the front, or else any discovery box.</summary>
    public void PrepareTutorialActiveRewardIfAvailable()
    {
        if (TutorialSteps.Count == 0)
            return;
        var wanted = RewardsOfSteps
            .Where(row => !BoardEntity.IsTutorialStepCompleted(row.Step))
            .Select(row => row.SetID)
            .Where(setID => ActiveRewards.Exists(reward => reward.SetID == setID))
            .Concat(ActiveRewards.Select(reward => reward.SetID).Where(BoardController.BoardData.DiscoveryBoxIdList.Contains))
            .FirstOrDefault();
        if (wanted != 0)
            PrepareTutorialActiveReward(wanted, 1);
    }

    public void PrepareTutorialActiveReward(int setID, int level)
    {
        if (setID == ItemSetIDs.SewingDiscoveryBox)
            PrepareTutorialActiveReward(ItemSetIDs.SnackDiscoveryBox, 1);
        if (ActiveRewards.Find(reward => (reward.SetID, reward.Level) == (setID, level)) is not { } wanted)
            return;
        ActiveRewards.Remove(wanted);
        ActiveRewards.Add(wanted);
        EventBus<EntityUpdateEvent.RewardAreaUIUpdate>.Raise(new());
    }
}
