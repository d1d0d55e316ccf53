namespace VevazAzovaz.Ui;

// Each grant pays the player, queues the flight, and lists what it gave in "granted".
public static partial class AnimationHelper
{
    private const string CalendarTrigger = "calendar";
    private const string SpecialTaskTrigger = "special_task";

    private static UserEntity User => MasterController.Instance.BoardEntity.User;

    private static bool HasPlayer => MasterController.Instance?.BoardEntity is not null;

    /// <summary>Currencies are only listed and queued here: the task pays them.</summary>
    public static void GetSpecialTaskReward(DailyRewardData? rewardData, EpisodeRewardData granted)
    {
        if (rewardData is null || !HasPlayer)
            return;
        var grant = new Grant(granted, true);
        foreach (var currency in rewardData.Currencies)
            grant.List(currency.Id, currency.Quantity);
        GrantGoods(rewardData, grant, SpecialTaskTrigger, SpecialTaskTrigger, static (_, _) => { });
    }

    public static void GetCalendarChestReward(DailyRewardData? rewardData, EpisodeRewardData granted)
    {
        if (rewardData is null || !HasPlayer)
            return;
        User.DailyReward.ProgressReward();
        var grant = new Grant(granted, true);
        foreach (var currency in rewardData.Currencies)
        {
            grant.Currency(currency.Id, currency.Quantity);
            if (currency.Id == (int)CollectableType.Energy)
                Claimed(currency.Quantity, "energy");
            if (currency.Id == (int)CollectableType.Gem)
                Claimed(currency.Quantity, "gem");
        }
        GrantGoods(rewardData, grant, CalendarTrigger, "", Claimed);
        EventBus<MetaEvent.CalendarRewardClaimed>.Raise(new());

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

    private static void GrantGoods(
        DailyRewardData data,
        Grant grant,
        string boosterTrigger,
        string itemTrigger,
        Action<long, string> claimed
    )
    {
        if (data.GameplayBoosters is [var booster, ..])
        {
            grant.Booster(booster.Id, booster.Quantity, boosterTrigger);
            claimed(booster.Quantity, $"booster_{booster.Id}");
        }
        if (data.UnlimitedEnergy is { Duration: > 0 } unlimited)
        {
            grant.UnlimitedEnergy(unlimited.Duration);
            claimed(unlimited.Duration, "unlimited_energy");
        }
        if (data.Item is { Quantity: > 0 } item)
        {
            User.ChangeActiveRewards(item.Id, item.Level, item.Quantity, itemTrigger);
            grant.ListItem(item.Id, item.Level, item.Quantity);
            claimed(item.Quantity, $"item_{item.Id}_{item.Level}");
        }
        if (data.SurpriseBox && SurpriseBoxOfLevel() is { } box)
        {
            User.ChangeActiveRewards(box.SetID, 1, itemTrigger, false);
            grant.ListItem(box.SetID, 1, 1);
            claimed(1, $"surprise_box_{box.SetID}");
        }
        EventBusRaiser.SaveBoard();
    }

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

    private sealed class Grant(EpisodeRewardData granted, bool queue)
    {
        private MasterAnimationController? Flights => queue ? MasterController.Instance.MasterAnimationController : null;

        public void Currency(int id, int amount)
        {
            var player = MasterController.Instance.BoardEntity;
            switch ((CollectableType)id)
            {
                case CollectableType.Gem:
                    User.ChangeGem(amount, false, true);
                    EventBusRaiser.FirebaseGemGet(player, amount, CalendarTrigger);
                    break;
                case CollectableType.Energy:
                    User.ChangeEnergy(amount, false, true);
                    EventBus<FirebaseEvent.EnergyGet>.Raise(new(player, amount, CalendarTrigger));
                    break;
                case CollectableType.Coin:
                    User.ChangeCoin(amount, false, true);
                    break;
            }
            List(id, amount);
        }

        public void List(int id, int amount)
        {
            Flights?.AddCollectableToWaitingAnimationList(id, amount);
            granted.AddCurrency(id, amount);
        }

        public void Booster(int id, int quantity, string trigger)
        {
            User.ChangeBooster(id, quantity, trigger, false);
            Flights?.AddBoosterToWaitingAnimationList(id, quantity);
            granted.AddBooster(id, quantity);
        }

        public void UnlimitedEnergy(long minutes)
        {
            MasterController.Instance.BoardEntity.AddUnlimitedEnergyDuration(minutes * 60_000);
            Flights?.AddUnlimitedEnergyToWaitingAnimationList(minutes * 60);
            granted.AddUnlimitedEnergy(minutes * 60);
        }

        public void ListItem(int set, int level, int quantity)
        {
            EventBusRaiser.RewardAreaUIUpdate();
            Flights?.AddItemToWaitingAnimationList(set, level, quantity);
            granted.AddItem(set, level, quantity);
        }
    }
}
