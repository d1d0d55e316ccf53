namespace RibbonRoom;

/// <summary>Moves the reward that a step needs to the end of the list, because the rewards area shows only the last one.</summary>
public static class TutorialRewardOrder
{
    private static readonly (TutorialStepId Step, int SetID)[] RewardItemSetIdsByStep =
    [
        (TutorialStepId.TakeFirstBox, ItemSetIDs.SportsDiscoveryBox),
        (TutorialStepId.TakeChest, ItemSetIDs.WelcomeChest),
        (TutorialStepId.BathroomBox, ItemSetIDs.BathroomDiscoveryBox),
        (TutorialStepId.GardenBox, ItemSetIDs.GardenDiscoveryBox),
        (TutorialStepId.CoffeeBox, ItemSetIDs.CoffeeDiscoveryBox),
        (TutorialStepId.SewingBox, ItemSetIDs.SewingDiscoveryBox),
        (TutorialStepId.SnackBox, ItemSetIDs.SnackDiscoveryBox),
    ];

    private static PlayerSave PlayerSave => CurrentGame.Player!;
    private static List<WonItemEntity> RewardsAreaItems => PlayerSave.User.ActiveRewards;

    /// <summary>Makes the rewards area show the reward that the next step needs, or a discovery box if no step needs a reward.</summary>
    public static void ShowRewardForNextStep()
    {
        if (TutorialController.Instance.Steps.IsEmpty)
            return;
        var wantedSetId = FindItemSetIdOfNextReward() ?? FindItemSetIdOfDiscoveryBox();
        if (wantedSetId != null)
            ShowReward(wantedSetId.Value, 1);
    }

    public static void ShowReward(int itemSetId, int level)
    {
        // The step about the snack box follows the one about the sewing box, so the snack box must appear when the sewing box is taken.
        if (itemSetId == ItemSetIDs.SewingDiscoveryBox)
            ShowReward(ItemSetIDs.SnackDiscoveryBox, 1);
        var wantedReward = RewardsAreaItems.Find(reward => reward.SetID == itemSetId && reward.Level == level);
        if (wantedReward == null)
            return;
        RewardsAreaItems.Remove(wantedReward);
        RewardsAreaItems.Add(wantedReward);
        EventBus<PlayerDataEvents.UpdateRewardsArea>.Raise(new());
    }

    private static int? FindItemSetIdOfNextReward()
    {
        foreach (var (step, setID) in RewardItemSetIdsByStep)
            if (!PlayerSave.IsTutorialStepCompleted(step) && RewardsAreaItems.Exists(reward => reward.SetID == setID))
                return setID;
        return null;
    }

    private static int? FindItemSetIdOfDiscoveryBox() =>
        RewardsAreaItems.Find(reward => CurrentGame.ShownBoard!.BoardData.DiscoveryBoxIdList.Contains(reward.SetID))?.SetID;
}
