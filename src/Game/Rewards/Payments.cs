namespace VevazAzovaz.Rewards;

/// <summary>The one call by which a feature pays.</summary>
public static class Payments
{
    /// <summary>Pays a reward of any kind into the record, saves and reports it. The payment that comes back shows it to the player.</summary>
    /// <param name="trigger">What paid it, as reports name it.</param>
    /// <param name="eventRecord">Receives the event currency among the parts.</param>
    /// <param name="board">An event's board, which keeps the items that it knows, and whose own energy is paid.</param>
    public static Payment Pay(this IReward? reward, string trigger, RecurringEventEntity? eventRecord = null, EventBoard? board = null) =>
        new[] { reward }.Pay(trigger, eventRecord, board);

    /// <inheritdoc cref="Pay(IReward?, string, RecurringEventEntity?, EventBoard?)"/>
    public static Payment Pay(
        this IEnumerable<IReward?> rewards,
        string trigger,
        RecurringEventEntity? eventRecord = null,
        EventBoard? board = null
    )
    {
        List<Prize> paid = [];
        foreach (var part in rewards.SelectMany(AllParts))
        {
            // The amount is drawn afresh, and the reward stays as it is: it may belong to a configuration.
            int amount = part is ICountedReward counted ? counted.DrawQuantity() : part.GetAmount();
            if (Grant(part, amount, trigger, eventRecord, board) is { } given)
                paid.Add(given);
        }

        EventBusRaiser.SaveBoard();
        return new(paid);
    }

    /// <summary>The single things in a reward, down to the last chest.</summary>
    public static IEnumerable<IReward> AllParts(this IReward? reward) =>
        reward switch
        {
            null or GameEmptyReward => [],
            GameMainReward main => Flatten(
                main.Items,
                main.Collectables,
                main.Boosters,
                [main.UnlimitedEnergy],
                [main.EventCurrencyReward],
                main.SupRewards,
                main.RangeBasedChests,
                main.RewardBoxItems
            ),
            GameSupReward block => Flatten(
                block.Items,
                block.Collectables,
                block.Boosters,
                [block.UnlimitedEnergy],
                [block.EventCurrencyReward]
            ),
            IRewardBundle bundle => Flatten(bundle.Items, bundle.Collectables, bundle.Boosters),
            _ => [reward],
        };

    /// <summary>Writes a single thing into the record.</summary>
    /// <returns>What the player got, if that can be shown.</returns>
    public static Prize? Grant(IReward part, int amount, string trigger, RecurringEventEntity? eventRecord = null, EventBoard? board = null)
    {
        var player = Live.Player!;
        switch (part)
        {
            case GameItemReward item:
                return GrantItem(item.SetIDLevel, amount, trigger, board);
            case GameRewardBoxReward box:
                return GrantItem(box.SetIDLevel, amount, trigger, board);
            case GameCollectableReward { Id: (int)CollectableType.Energy } when amount > 0 && board is { Turn.UseDefaultEnergy: false }:
                Purse.Gain(CollectableType.Energy, amount, trigger, board.Turn);
                return Prize.Currency(board.Data.EnergySetID, amount);
            case GameCollectableReward currency when amount > 0 && Enum.IsDefined((CollectableType)currency.Id):
                Purse.Gain((CollectableType)currency.Id, amount, trigger);
                return Prize.Currency(currency.Id, amount);
            case GameBoosterReward booster when amount > 0 && player.User.Boosters.Exists(known => known.ID == booster.Id):
                player.User.ChangeBooster(booster.Id, amount, trigger, false);
                return Prize.Booster(booster.Id, amount);
            case GameUnlimitedEnergyReward energy when energy.DurationMs() is > 0 and var duration:
                player.AddUnlimitedEnergyDuration(duration);
                return Prize.UnlimitedEnergy(duration / 1000);
            case GameRecurringEventCurrencyReward when eventRecord != null:
                eventRecord.EventCurrency += amount;
                return null;
            default:
                LogManager.LogWarningAll($"'{trigger}' cannot pay {amount} of '{part.ToStringValue()}' ({part.RewardType})");
                return null;
        }
    }

    private static IEnumerable<IReward> Flatten(params IEnumerable<IReward?>?[] lists) =>
        lists.SelectMany(list => list ?? []).SelectMany(AllParts);

    private static Prize? GrantItem(string setIDLevel, int amount, string trigger, EventBoard? board)
    {
        var item = StringUtils.ParseSetIDAndLevelItemInfo(setIDLevel);
        if (amount > 0 && board?.Data.GetBoardItemDataFallback(item.SetID, item.Level, skipWarning: true) != null)
        {
            board.Turn.ChangeActiveRewards(board.Data, item.SetID, item.Level, amount, trigger);
            return Prize.Item(item.SetID, item.Level, amount);
        }

        if (amount < 1 || !UserEntity.IsKnownItem(item.SetID, item.Level, trigger))
            return null;
        Live.Player!.User.ChangeActiveRewards(item.SetID, item.Level, amount, trigger);
        return Prize.Item(item.SetID, item.Level, amount);
    }
}
