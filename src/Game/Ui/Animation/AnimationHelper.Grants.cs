/*
 * Pays the reward bundles of the daily calendar and of special tasks. Both payers handle
 * currencies themselves and leave boosters, unlimited energy, items and surprise boxes to
 * PayGoods. PayGoods calls back after each payment, which lets the calendar raise a claim event
 * while special tasks pass an empty callback. Payments run through Pay into List, which queues the
 * flight if wanted, fills the caller's list and has the reward area updated.
 */
namespace VevazAzovaz.Ui;

// Each grant pays the player, queues the flight, and lists what it gave in "granted".
public static partial class AnimationHelper
{
    private const string CalendarTrigger = "calendar";
    private const string SpecialTaskTrigger = "special_task";

    /// <summary>
    /// Reads through the controller and the board without a null check, so test HasPlayer first
    /// where either may be absent.
    /// </summary>
    private static UserEntity User => MasterController.Instance.BoardEntity.User;

    private static bool HasPlayer => MasterController.Instance?.BoardEntity is not null;

    /// <summary>Pays all that a story chapter holds. It flies when the player has opened the chapter's chest.</summary>
    public static List<Prize> PaySpecialTaskReward(DailyRewardData rewardData)
    {
        List<Prize> paid = [];
        // A null currency list counts as empty. With flies set to false, nothing joins the waiting
        // animations.
        foreach (var currency in rewardData.Currencies ?? [])
            Pay(new GameCollectableReward { Id = currency.Id, Quantity = currency.Quantity }, SpecialTaskTrigger, paid, flies: false);
        PayGoods(rewardData, SpecialTaskTrigger, paid, static (_, _) => { }, flies: false);
        return paid.AddUp();
    }

    public static void GetCalendarChestReward(DailyRewardData? rewardData, List<Prize> granted)
    {
        if (rewardData is null || !HasPlayer)
            return;
        // Runs before the first claim is raised, so the events report TotalProgress as it stands
        // after this call.
        User.DailyReward.ProgressReward();
        foreach (var currency in rewardData.Currencies)
        {
            Pay(new GameCollectableReward { Id = currency.Id, Quantity = currency.Quantity }, CalendarTrigger, granted);
            // Energy and gems raise a claim event; any other currency is paid without one.
            if (currency.Id == (int)CollectableType.Energy)
                Claimed(currency.Quantity, "energy");
            if (currency.Id == (int)CollectableType.Gem)
                Claimed(currency.Quantity, "gem");
        }
        PayGoods(rewardData, CalendarTrigger, granted, Claimed);

        // Integer division and remainder split the ID into sevens: 16 reports 2 and 2, while 7
        // reports 1 and 0.
        void Claimed(long amount, string amountType) =>
            EventBus<FirebaseEvent.CalendarRewardClaimed>.Raise(
                new(
                    $"{amount}",
                    amountType,
                    User.DailyReward.TotalProgress,
                    "calendar_daily",
                    rewardData.ID / 7,
                    rewardData.Rewarded,
                    false,
                    rewardData.ID % 7
                )
            );
    }

    /// <summary>The amount and the kind of a gift, as reports name them.</summary>
    public static (string Amount, string Type) ClaimOf(Prize prize) =>
        prize.Kind switch
        {
            GameRewardType.UnlimitedEnergy => ($"{prize.Amount / 60}", "unlimited_energy"),
            GameRewardType.Booster => ($"{prize.Amount}", $"booster_{prize.Id}"),
            GameRewardType.Item => ($"{prize.Amount}", $"item_{prize.Id}_{prize.Level}"),
            _ => ($"{prize.Amount}", prize.Id == (int)CollectableType.Gem ? "gem" : "energy"),
        };

    private static void PayGoods(DailyRewardData data, string trigger, List<Prize> granted, Action<long, string> claimed, bool flies = true)
    {
        // The pattern fails on a null or empty list, and otherwise takes the first booster.
        if (data.GameplayBoosters is [var booster, ..])
        {
            Pay(new GameBoosterReward { Id = booster.Id, Quantity = booster.Quantity }, trigger, granted, flies);
            claimed(booster.Quantity, $"booster_{booster.Id}");
        }
        // The payment is in seconds but the claim keeps the duration as authored: 15 pays 900 and
        // reports 15. ClaimOf divides by 60 for the same reason.
        if (data.UnlimitedEnergy is { Duration: > 0 } unlimited)
        {
            Pay(new GameUnlimitedEnergyReward { Seconds = unlimited.Duration * 60 }, trigger, granted, flies);
            claimed(unlimited.Duration, "unlimited_energy");
        }
        if (data.Item is { Quantity: > 0 } item)
        {
            Pay(new GameItemReward { SetIDLevel = $"{item.Id}_{item.Level}", Quantity = item.Quantity }, trigger, granted, flies);
            claimed(item.Quantity, $"item_{item.Id}_{item.Level}");
        }
        // The level is looked up only when the flag is set, and a level without a surprise box
        // pays nothing here.
        if (data.SurpriseBox && SurpriseBoxOfLevel() is { } box)
        {
            Pay(new GameItemReward { SetIDLevel = $"{box.SetID}_1", Quantity = 1 }, trigger, granted, flies);
            claimed(1, $"surprise_box_{box.SetID}");
        }
    }

    /// <summary>
    /// Turns the current level's regular rewards into board items and keeps the last one that is a
    /// surprise box, or null if none is.
    /// </summary>
    private static BoardItemSurpriseBox? SurpriseBoxOfLevel()
    {
        var boardData = MasterController.Instance.MainBoardData;
        return boardData
            .GetLevelData()
            .GetCurrentLevelData(User, false)
            .RegularRewards.Select(reward => boardData.GetBoardItemData(reward.ItemSet, reward.ItemLevel, true))
            .OfType<BoardItemSurpriseBox>()
            .LastOrDefault();
    }

    /// <summary>
    /// Lists the prizes that the payment answers with, not the reward that was asked for.
    /// </summary>
    private static void Pay(IReward reward, string trigger, List<Prize> granted, bool flies = true) =>
        List(reward.Pay(trigger).Prizes, granted, flies);

    private static void List(IReadOnlyList<Prize> paid, List<Prize> granted, bool flies = true)
    {
        if (flies)
            MasterController.Instance.MasterAnimationController.AddToWaiting(paid);
        granted.AddRange(paid);
        EventBusRaiser.RewardAreaUIUpdate();
    }
}
