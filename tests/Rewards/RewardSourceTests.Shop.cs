/*
 * Builds the reward sources of the special task, the card album page, the daily supply, the
 * starter pack and a prize wheel slice. Each factory looks up its live config or handler once and
 * captures it in the delegates of a RewardSource. The delegates run later, when the shared check
 * calls them in the order write, open, read what is shown, claim. A write delegate returns null if
 * the place can't hold the given list, and the check then goes on to the next list.
 */
namespace Tests.RewardsTests;

public sealed partial class RewardSourceTests
{
    private RewardSource CreateSpecialTaskSource()
    {
        var chapter = CurrentGame.MainBoardData.StoryData!.SpecialTaskDataList[0];
        return new(
            rewards => WriteRewardsToConfig(chapter.GetSpecialTaskConfig()!.Reward!, rewards),
            () =>
            {
                // The check opens this popup once per accepted reward list, so a new entity
                // replaces the one that the previous claim worked on.
                Player.BoardTask.SpecialTaskEntity = new();
                SpecialTaskPopup.Open(chapter, SpecialTaskPopupPage.RewardInfo);
            },
            () =>
            {
                // The rows are matched by their look: a reward of the chapter counts as shown if
                // some row has both its sprite and its amount text. The right sprite with another
                // amount is no match.
                var frames = GetOpenPopup<SpecialTaskPopup>().RewardFramesParent.GetComponentsInChildren<TaskRewardRow>();
                return chapter
                    .PromisedOrConfiguredReward.GetValidRewards()
                    .Where(reward => frames.Exists(row => (row.Icon.Sprite, row.AmountText.Text) == (reward.Sprite, reward.AmountText)));
            },
            () => SpecialTaskSaveUpdater.CompleteTask(chapter, Player)
        );
    }

    private static RewardSource CreateCardAlbumPageSource()
    {
        var page = CurrentAlbum.AlbumConfig.Categories[0];
        // The value of the assignment is the written reward, so the check gets the same object
        // that the claim pays later.
        return new(
            rewards => page.Reward = CreateCombinedReward(rewards),
            () => PopupManager.Open<CardAlbumMainPopup>(popup => popup.Initialize(CurrentAlbum)),
            () => GetRewardsShownInNode(GetOpenPopup<CardAlbumMainPopup>().Node.GetComponentInChildren<CardAlbumPageView>()!.RewardRow),
            () => page.Reward.GrantReward("test")
        );
    }

    /// <summary>The content check allows exactly one reward in a slot.</summary>
    private static RewardSource CreateDailySupplySource()
    {
        var shelf = DailySuppliesHandler.Current!;
        return new(
            rewards =>
            {
                // Skips the empty list and the list of six, which leaves the eight single rewards.
                if (rewards.Length != 1)
                    return null;
                // FirstOrDefault leaves a field at its default if its helper yields nothing for
                // the reward. Three chests of set 170, level 1, become the item reward "170_1"
                // with quantity 3.
                DailySuppliesItemConfig config = new()
                {
                    SlotID = 1,
                    ItemReward = CreateItemConfigs(rewards, (set, level, amount) =>
                            new ConfiguredItemReward { SetIDLevel = $"{set}_{level}", Quantity = amount }
                        )
                        .FirstOrDefault(),
                    BoosterReward = CreateBoosterConfigs(rewards, (id, amount) => new BoosterReward { Id = id, Quantity = amount })
                        .FirstOrDefault(),
                    CollectableReward = CreateCurrencyConfigs(rewards, (id, amount) => new CollectableReward { Id = id, Quantity = amount })
                        .FirstOrDefault(),
                };
                // A reward that fits none of the three fields leaves the config empty, and null
                // makes the check skip it.
                if (!config.GetAllRewards().Any())
                    return null;
                // The old slots must go first: the availability test and the claim both look for
                // the new slot at index 0.
                shelf.Slots.Clear();
                shelf.Slots.Add(new(config, new() { ID = 1, RemainingCount = 1 }));
                // Placeholders are not for sale.
                return shelf.Slots[0].IsRewardAvailable ? config : null;
            },
            () => ShopPopup.Open(new(IsOpenedByPlayer: true, IsShopIconClick: true)),
            () => Node.Root.GetComponentsInChildren<ShelfSlotView>().Select(card => card.RewardView.Reward!),
            () => shelf.Slots[0].GrantRewardAndReportSale()
        );
    }

    private RewardSource CreateStarterPackSource()
    {
        var pack = IAPController.GetPackagesConfig().FindStarterPack()!;
        return new(
            rewards =>
            {
                // The pack was looked up before this list is emptied, so the delegates keep their
                // reference to it.
                BalanceConfig.GetActiveBalanceValues().ShopPackagesConfig.TieredPackageList = [];
                return WriteRewardsToConfig(pack, rewards);
            },
            () => PopupManager.Open<StarterPackPopup>(popup => popup.Initialize()),
            () => GetRewardsShownInNode(GetOpenPopup<StarterPackPopup>()?.OfferedPackageView.RewardsParent),
            () =>
            {
                // Without an open popup nothing is paid, and a null node gives no shown rewards
                // either. A pack that isn't offered thus fails the check for a list with rewards.
                if (GetOpenPopup<StarterPackPopup>() != null)
                    PurchaseGranter.GrantPackage(pack, PendingPurchase.CreatePendingPurchase(pack, click: default), Player);
            }
        );
    }

    /// <summary>
    /// Assigns its fields anew on each call, because the same pack object takes one list after
    /// another and must keep nothing of the previous one. The list of six gives 5 gems, one booster
    /// and three chests of set 170.
    /// </summary>
    private static IReward? WriteRewardsToConfig(ShopTieredPackage pack, RewardEntry[] rewards)
    {
        (pack.GemAmount, pack.EnergyAmount) = (GetRewardAmount(rewards, GemId), GetRewardAmount(rewards, EnergyId));
        // The helper selects by a plain number, so other kinds are filtered out first: 1 is a
        // booster id here, but also the set of the card packs.
        pack.BoosterCountById = [GetRewardAmount(rewards.Where(reward => reward.Kind == RewardKind.Booster), 1)];
        pack.BundleItemsExtra = CreateItemConfigs(rewards, (set, level, amount) => new PackageItem
            {
                SetID = set,
                LevelID = level,
                Amount = amount,
            });
        return GetConfigIfItCanContainRewards(pack.Contents, rewards);
    }

    /// <summary>The content check allows exactly one reward on a slice.</summary>
    private RewardSource CreatePrizeWheelSliceSource()
    {
        var wheel = PrizeWheelHandler.Current!;
        // Opening, reading and claiming stay those of the jackpot source. Only the write delegate
        // is replaced.
        return CreatePrizeWheelJackpotSource() with
        {
            WriteRewardsToConfig = rewards =>
            {
                if (rewards.Length != 1)
                    return null;
                // Only the ids of a booster or an item are copied, not the amounts. The comparison
                // still holds, since the check takes the expected rewards from the returned slice
                // and not from the list.
                PrizeWheelSliceData slice = new()
                {
                    Probability = 1,
                    GemAmount = GetRewardAmount(rewards, GemId),
                    EnergyAmount = GetRewardAmount(rewards, EnergyId),
                    BoosterID = CreateBoosterConfigs(rewards, (id, _) => id).FirstOrDefault(),
                    SpawnerSetID = CreateItemConfigs(rewards, (set, _, _) => set).FirstOrDefault(),
                    SpawnerLevelID = CreateItemConfigs(rewards, (_, level, _) => level).FirstOrDefault(),
                };
                if (!slice.GetAllRewards().Any())
                    return null;
                // One spin with one slice leaves the wheel no other place to stop, so the prize is
                // known beforehand.
                wheel.WheelConfig = new() { SpinDataList = [new() { ItemDataList = [slice] }] };
                return slice;
            },
        };
    }
}
