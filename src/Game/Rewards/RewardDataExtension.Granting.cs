using System.Diagnostics.CodeAnalysis;

namespace VevazAzovaz.Rewards;

/// <summary>Draws, grants and describes rewards of every kind.</summary>
/// <remarks>
/// A grant writes the amount it drew into the reward's Quantity. Unlimited energy and event currency are the caller's to pay.
/// </remarks>
public static partial class RewardDataExtension
{
    private static UserEntity User => Live.Player!.User;

    public static void ReceiveIReward(this IReward? reward, string trigger, bool saveBoard = true, bool sendUpdate = true)
    {
        switch (reward)
        {
            case GameMainReward main:
                main.ReceiveReward(trigger, saveBoard, sendUpdate);
                break;
            case GameItemReward item:
                item.ReceiveReward(trigger, false, false);
                break;
            case GameCollectableReward currency:
                currency.ReceiveReward(trigger, saveBoard, sendUpdate);
                break;
            case GameBoosterReward booster:
                booster.ReceiveReward(trigger, saveBoard, sendUpdate);
                break;
            case GameRewardBoxReward box:
                box.ReceiveReward(trigger, saveBoard, sendUpdate);
                break;
        }
    }

    public static ReceivedRewardResult ReceiveReward(
        this GameMainReward? reward,
        string trigger,
        bool saveBoard = true,
        bool sendUpdate = true
    )
    {
        var result = new ReceivedRewardResult(reward);
        if (reward == null)
            return result;
        foreach (var item in reward.Items ?? [])
            result.AddReward(item.ReceiveReward(trigger, saveBoard, sendUpdate));
        foreach (var currency in reward.Collectables ?? [])
            result.AddReward(currency.ReceiveReward(trigger, saveBoard, sendUpdate));
        foreach (var booster in reward.Boosters ?? [])
            result.AddReward(booster.ReceiveReward(trigger, saveBoard, sendUpdate));
        foreach (var block in reward.SupRewards ?? [])
            result.AddReward(block.ReceiveReward(trigger, saveBoard, sendUpdate));
        foreach (var chest in reward.RangeBasedChests ?? [])
            result.AddReward(chest.ReceiveReward(trigger, saveBoard, sendUpdate));
        result.AddReward(reward.RewardBoxItems.ReceiveReward(trigger, saveBoard || sendUpdate, false));
        return result;
    }

    /// <summary>Grants a further block or a chest.</summary>
    public static List<IReceivedRewardResult> ReceiveReward(
        this IRewardBundle? reward,
        string trigger,
        bool saveBoard = true,
        bool sendUpdate = true
    )
    {
        List<IReceivedRewardResult?> results =
        [
            .. reward?.Items?.Select(item => item.ReceiveReward(trigger, false, false)) ?? [],
            .. reward?.Collectables?.Select(currency => currency.ReceiveReward(trigger, saveBoard, sendUpdate)) ?? [],
            .. reward?.Boosters?.Select(booster => booster.ReceiveReward(trigger, saveBoard, false)) ?? [],
        ];
        return [.. results.OfType<IReceivedRewardResult>()];
    }

    public static ReceivedItemReward? ReceiveReward(
        this GameItemReward? reward,
        string trigger,
        bool saveBoard = true,
        bool sendUpdate = true
    ) => reward == null ? null : GiveItems(reward, reward.SetIDLevel, trigger, saveBoard, sendUpdate);

    public static ReceivedItemReward? ReceiveReward(
        this GameRewardBoxReward? reward,
        string trigger,
        bool saveBoard = true,
        bool sendUpdate = true
    ) => reward == null ? null : GiveItems(reward, reward.SetIDLevel, trigger, saveBoard, sendUpdate);

    [return: NotNullIfNotNull(nameof(reward))]
    public static ReceivedCurrencyRewardResult? ReceiveReward(
        this GameCollectableReward? reward,
        string trigger,
        bool saveBoard = true,
        bool sendUpdate = true
    )
    {
        if (reward == null)
            return null;
        Purse.Gain((CollectableType)reward.Id, reward.Quantity = Draw(reward), trigger, atOnce: sendUpdate);
        return new(reward.Id, reward.Quantity);
    }

    public static ReceivedBoosterReward? ReceiveReward(
        this GameBoosterReward? reward,
        string trigger,
        bool saveBoard = true,
        bool sendUpdate = true
    )
    {
        if (reward == null)
            return null;
        User.ChangeBooster(reward.Id, reward.Quantity = Draw(reward), trigger, saveBoard);
        if (sendUpdate)
            EventBusRaiser.BoardUpdateUIBooster();
        return User.Boosters.Exists(booster => booster.ID == reward.Id) ? new(reward.Id, reward.Quantity) : null;
    }

    public static void ReceiveReward(this List<GameItemReward>? rewards, string trigger) =>
        rewards?.ForEach(reward => reward.ReceiveReward(trigger, false, false));

    public static void ReceiveReward(
        this List<GameCollectableReward>? rewards,
        string trigger,
        bool saveBoard = true,
        bool sendUpdate = true
    ) => rewards?.ForEach(reward => reward.ReceiveReward(trigger, saveBoard, sendUpdate));

    public static void ReceiveReward(
        this List<GameBoosterReward>? rewards,
        string trigger,
        bool saveBoard = true,
        bool sendUpdate = true
    ) => rewards?.ForEach(reward => reward.ReceiveReward(trigger, saveBoard, sendUpdate));

    public static List<IReceivedRewardResult> ReceiveReward(
        this List<GameRewardBoxReward>? rewards,
        string trigger,
        bool saveBoard = true,
        bool sendUpdate = true
    ) => [.. rewards?.Select(reward => reward.ReceiveReward(trigger, saveBoard, sendUpdate)).OfType<IReceivedRewardResult>() ?? []];

    public static void ReceiveReward(this GameRecurringEventCurrencyReward? reward, RecurringEventEntity eventEntity, string trigger) =>
        eventEntity.EventCurrency += reward?.Quantity ?? 0;

    /// <summary>Grants one piece of a bundle's extra, to the feature that claims its set or else to the won-items area.</summary>
    public static void ReceiveReward(this BundleItemExtra extra, string trigger)
    {
        if (FeatureClaiming(extra.SetID) is { } feature)
            feature.AddPurchaseRewardItemToEntity(extra.SetID, extra.LevelID, trigger);
        else
            User.ChangeActiveRewards(extra.SetID, extra.LevelID, trigger, false);
    }

    public static void ReceiveReward(this List<BundleItemExtra>? extras, string trigger)
    {
        foreach (var extra in extras ?? [])
            for (int i = 0; i < extra.Amount; i++)
                extra.ReceiveReward(trigger);
    }

    public static bool IsIapBundleItemFeaturePurchaseHandler(this BundleItemExtra extra) => FeatureClaiming(extra.SetID) != null;

    public static bool IsIapBundleItemFeaturePurchaseHandler(this GameItemReward reward) =>
        FeatureClaiming(reward.ToItemInfo().SetID) != null;

    private static IPurchaseRewardAreaHandler? FeatureClaiming(int setID) =>
        Live.Features?.GetHandlers<IPurchaseRewardAreaHandler>().Find(handler => handler.IsPurchaseRewardItemExists(setID));

    private static ReceivedItemReward? GiveItems(ICountedReward reward, string setIDLevel, string trigger, bool saveBoard, bool sendUpdate)
    {
        var item = StringUtils.ParseSetIDAndLevelItemInfo(setIDLevel);
        if (!UserEntity.IsKnownItem(item.SetID, item.Level, trigger))
            return null;
        User.ChangeActiveRewards(item.SetID, item.Level, reward.Quantity = Draw(reward), trigger);
        if (saveBoard)
            EventBusRaiser.SaveBoard(0);
        if (sendUpdate)
            EventBusRaiser.RewardAreaUIUpdate();
        return new(item, reward.Quantity);
    }
}
