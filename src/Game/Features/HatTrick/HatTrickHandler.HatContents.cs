namespace RibbonRoom;

/// <summary>The possible contents of a hat. The big reward is the bunny, which completes the level.</summary>
public enum HatTrickRewardType
{
    BigReward = 1,
    SideReward = 2,
    Empty = 3,
}

/// <summary>The contents of an opened hat. They are already granted and saved.</summary>
public readonly record struct HatTrickHatContents(HatTrickRewardType RewardType, IReadOnlyList<RewardEntry> Rewards);

// The player spends a stick to open a hat, which contains the bunny, a side reward or nothing.
public partial class HatTrickHandler
{
    private const string HatRewardReasonForAnalytics = "hatreward";

    private HatTrickRewardType _openedHatRewardType = HatTrickRewardType.Empty;

    private RecurringEventStepData CurrentEventLevelData => Progress.CurrentStep!;

    public int GetCurrentEventLevel() => Math.Min(Progress.CurrentStepNumber, Progress.Steps.Count);

    public int GetEventLevelCount() => Progress.Steps.Count;

    public int GetHatCountOfCurrentEventLevel() => Content.GetHatSkinsOfEventLevel(GetCurrentEventLevel()).Count;

    public bool IsHatOpened(int hatIndex) => SavedHatTrick.PickedHats.Contains(hatIndex);

    public List<RewardEntry> CurrentEventLevelRewards =>
        CombineRewardsWithEventCurrency(CurrentEventLevelData, CurrentEventLevelData.EventCurrencyReward);

    public List<RewardEntry> GrandPrizeRewards => CombineRewardsWithEventCurrency(GrandPrize, GrandPrize?.EventCurrencyReward);

    /// <summary>
    /// Spends a stick, picks the contents of the hat and grants them, all in one save. If the hat contains the bunny, this also starts the
    /// next level or completes the round.
    /// </summary>
    public HatTrickHatContents OpenHat(int hatIndex) => CurrentGame.ChangeSaveOrRestore(() => SpendStickAndGrantHatContents(hatIndex));

    private HatTrickHatContents SpendStickAndGrantHatContents(int hatIndex)
    {
        SpendOneCurrencyUnit();
        if (!IsHatOpened(hatIndex))
            SavedHatTrick.PickedHats.Add(hatIndex);
        var rewardType = PickHatRewardType();
        // The reports of the rewards contain this type, so it must be set before they are granted.
        _openedHatRewardType = rewardType;
        var sideReward = rewardType == HatTrickRewardType.SideReward ? PickSideRewardInHat() : null;
        EventBus<AnalyticsEvents.HatOrTilePicked>.Raise(new(ID, $"{rewardType}", ""));
        List<RewardEntry> grantedRewards = [];
        if (rewardType == HatTrickRewardType.BigReward)
            grantedRewards = GrantRewardsAndCompleteEventLevel();
        else if (sideReward != null)
            grantedRewards = GrantSideRewardInHat(sideReward);
        SavePlayerData();
        return new(rewardType, grantedRewards);
    }

    private List<RewardEntry> GrantRewardsAndCompleteEventLevel()
    {
        var grantedRewards = CurrentEventLevelRewards;
        AddWonRewardsAndGrantSticks(
            CurrentEventLevelData.GrantReward(GetRewardReasonForAnalytics()),
            CurrentEventLevelData.EventCurrencyReward
        );
        CompleteEventLevel();
        return grantedRewards;
    }

    private List<RewardEntry> GrantSideRewardInHat(SmallRewardWithinStep sideReward)
    {
        var grantedRewards = CombineRewardsWithEventCurrency(sideReward, sideReward.EventCurrencyReward);
        AddWonRewardsAndGrantSticks(sideReward.GrantReward(GetRewardReasonForAnalytics()), sideReward.EventCurrencyReward);
        return grantedRewards;
    }

    /// <summary>Picks the contents of the hat that was just opened. If no other hat contained the bunny, the last one does.</summary>
    private HatTrickRewardType PickHatRewardType()
    {
        var openedCount = SavedHatTrick.PickedHats.Count;
        // If the config has changed, it may contain no chances for the player's level. The chances of the closest level are then used.
        var chances = extraConfig
            .RewardProbabilityConfigList.MinBy(level => Math.Abs(level.Level - Progress.CurrentStepNumber))
            ?.RewardProbabilities
            ?? [];
        var isLastHat = openedCount >= GetHatCountOfCurrentEventLevel();
        var isLastRowOfChances = chances.Count > 0 && openedCount >= chances.Count;
        if (isLastHat || isLastRowOfChances)
            return HatTrickRewardType.BigReward;
        var chance = chances.Find(row => row.TapNumber == openedCount);
        return chance == null ? HatTrickRewardType.Empty : PickRewardTypeByChance(chance);
    }

    private HatTrickRewardType PickRewardTypeByChance(HatTrickHatRewardProbability chance)
    {
        // The random number is never 0. Otherwise, the player could win something whose chance is 0.
        var roll = Math.Max(float.Epsilon, Rng.NextFloat);
        if (roll <= chance.BigReward)
            return HatTrickRewardType.BigReward;
        var hasSideRewards = CurrentEventLevelData.SupRewards is { Count: > 0 };
        if (hasSideRewards && roll <= chance.BigReward + chance.SideReward)
            return HatTrickRewardType.SideReward;
        return HatTrickRewardType.Empty;
    }

    /// <summary>Picks a side reward. No side reward is repeated until the player has found all of them.</summary>
    private SmallRewardWithinStep PickSideRewardInHat()
    {
        var sideRewards = CurrentEventLevelData.SupRewards;
        var pickedIndexes = SavedHatTrick.PickedSideRewards;
        var allIndexes = Enumerable.Range(0, sideRewards.Count).ToList();
        var unpickedIndexes = allIndexes.Except(pickedIndexes).ToList();
        var index = Rng.PickElement(unpickedIndexes.Count > 0 ? unpickedIndexes : allIndexes);
        if (!pickedIndexes.Contains(index))
            pickedIndexes.Add(index);
        return sideRewards[index];
    }

    private void AddWonRewardsAndGrantSticks(GrantedRewards grantedRewards, EventCurrencyReward? sticks)
    {
        SaveChanges.RunWhenComplete(() => _wonRewards.AddRange(grantedRewards.Rewards));
        GrantEventCurrency(sticks, HatRewardReasonForAnalytics);
    }
}
