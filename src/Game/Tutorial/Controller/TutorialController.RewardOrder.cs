namespace RibbonRoom;

// The rewards area shows only its last entry, so the box that a step is waiting for is moved there.
public sealed partial class TutorialController
{
    private static readonly (TutorialStepId Step, int SetID)[] RewardSetIdsOfSteps =
    [
        (TutorialStepId.TakeFirstBox, ItemSetIDs.SportsDiscoveryBox),
        (TutorialStepId.TakeChest, ItemSetIDs.WelcomeChest),
        (TutorialStepId.BathroomBox, ItemSetIDs.BathroomDiscoveryBox),
        (TutorialStepId.GardenBox, ItemSetIDs.GardenDiscoveryBox),
        (TutorialStepId.CoffeeBox, ItemSetIDs.CoffeeDiscoveryBox),
        (TutorialStepId.SewingBox, ItemSetIDs.SewingDiscoveryBox),
        (TutorialStepId.SnackBox, ItemSetIDs.SnackDiscoveryBox),
    ];

    private List<RewardEntity> ActiveRewards => BoardEntity.User.ActiveRewards;

    /// <summary>Brings the reward of the earliest step still to come to the front, or else any discovery box.</summary>
    public void MoveTutorialRewardToTop()
    {
        if (StepsById.Count == 0)
            return;
        var wanted = RewardSetIdsOfSteps
            .Where(row => !BoardEntity.IsTutorialStepCompleted(row.Step))
            .Select(row => row.SetID)
            .Where(setID => ActiveRewards.Exists(reward => reward.SetID == setID))
            .Concat(ActiveRewards.Select(reward => reward.SetID).Where(BoardController.BoardData.DiscoveryBoxIdList.Contains))
            .FirstOrDefault();
        if (wanted != 0)
            MoveRewardToTop(wanted, 1);
    }

    public void MoveRewardToTop(int setID, int level)
    {
        if (setID == ItemSetIDs.SewingDiscoveryBox)
            MoveRewardToTop(ItemSetIDs.SnackDiscoveryBox, 1);
        if (ActiveRewards.Find(reward => (reward.SetID, reward.Level) == (setID, level)) is not { } wanted)
            return;
        ActiveRewards.Remove(wanted);
        ActiveRewards.Add(wanted);
        EventBus<EntityUpdateEvents.UpdateRewardsArea>.Raise(new());
    }
}
