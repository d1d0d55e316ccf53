namespace RibbonRoom;

/// <summary>What a hat can hold.</summary>
public enum HatTrickRewardType
{
    BigReward = 1,
    SideReward = 2,
    Empty = 3,
}

/// <summary>What a hat held. It is in the player's record already.</summary>
public readonly record struct HatTrickHatContents(HatTrickRewardType Type, IReadOnlyList<RewardEntry> Rewards);

// A stick opens a hat: the bunny, which wins the level, a side prize, or nothing.
public partial class HatTrickHandler
{
    private const string HatReason = "hatreward";

    private HatTrickRewardType _lastRewardType = HatTrickRewardType.Empty;

    private RecurringRewardData CurrentLevelReward => Rewards[Math.Min(Step, Rewards.Count) - 1];

    public int GetCurrentLevel() => Math.Min(Step, Rewards.Count);

    public int GetTotalLevelCount() => Rewards.Count;

    public int GetHatCountOfCurrentLevel() => Content.GetHats(GetCurrentLevel()).Count;

    public bool IsHatOpened(int index) => HatTrickExtraEntity.PickedHats.Contains(index);

    public List<RewardEntry> LevelRewards => GetRewardsWithEventCurrency(CurrentLevelReward, CurrentLevelReward.EventCurrencyReward);

    public List<RewardEntry> GrandRewards => GetRewardsWithEventCurrency(TopReward, TopReward?.EventCurrencyReward);

    /// <summary>
    /// Spends a stick on a hat, draws what it holds and pays it, all in one save. The bunny raises the level at once, and may complete the
    /// round.
    /// </summary>
    public HatTrickHatContents OpenHat(int index)
    {
        SpendOneEventCurrency();
        if (!IsHatOpened(index))
            HatTrickExtraEntity.PickedHats.Add(index);
        _lastRewardType = PickHatRewardType();
        var side = _lastRewardType == HatTrickRewardType.SideReward ? PickSideReward() : null;
        EventBus<ReportEvents.EventItemPicked>.Raise(new(ID, $"{_lastRewardType}", ""));
        HatTrickHatContents find = new(_lastRewardType, []);
        if (_lastRewardType == HatTrickRewardType.BigReward)
        {
            find = find with { Rewards = LevelRewards };
            AddWonRewards(CurrentLevelReward.GrantReward(GetStepRewardReason()), CurrentLevelReward.EventCurrencyReward);
            CompleteLevel();
        }
        else if (side != null)
        {
            find = find with { Rewards = GetRewardsWithEventCurrency(side, side.EventCurrencyReward) };
            AddWonRewards(side.GrantReward(GetSmallRewardReason(0)), side.EventCurrencyReward);
        }
        SaveBoard();
        return find;
    }

    /// <summary>The hat that is being opened counts already. The bunny is in the last one at the latest.</summary>
    private HatTrickRewardType PickHatRewardType()
    {
        var opened = HatTrickExtraEntity.PickedHats.Count;
        // Her round may have more levels than the next ones.
        var chances = extraConfig.RewardProbabilityConfigList.MinBy(level => Math.Abs(level.Level - Step))?.RewardProbabilities ?? [];
        if (opened >= GetHatCountOfCurrentLevel() || (chances.Count > 0 && opened >= chances.Count))
            return HatTrickRewardType.BigReward;
        if (chances.Find(row => row.TapNumber == opened) is not { } chance)
            return HatTrickRewardType.Empty;
        // Above 0, so that a chance of 0 never wins.
        var roll = Math.Max(float.Epsilon, Rng.NextFloat);
        return roll <= chance.BigReward ? HatTrickRewardType.BigReward
            : roll <= chance.BigReward + chance.SideReward && CurrentLevelReward.SupRewards is { Count: > 0 }
                ? HatTrickRewardType.SideReward
            : HatTrickRewardType.Empty;
    }

    /// <summary>No side prize comes a second time before all have come once.</summary>
    private SupReward PickSideReward()
    {
        var (all, found) = (CurrentLevelReward.SupRewards, HatTrickExtraEntity.PickedSideRewards);
        var open = Enumerable.Range(0, all.Count).Except(found).ToList();
        var index = Rng.PickItem(open.Count > 0 ? open : [.. Enumerable.Range(0, all.Count)]);
        if (!found.Contains(index))
            found.Add(index);
        return all[index];
    }

    private void AddWonRewards(GrantedRewards payment, EventCurrencyReward? sticks)
    {
        _wonRewards.AddRange(payment.Rewards);
        GrantEventCurrency(sticks, HatReason);
    }
}
