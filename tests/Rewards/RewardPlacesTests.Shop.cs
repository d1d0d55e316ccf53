/*
 * Builds the reward places of the story task, an album page, the daily supplies, the starter pack
 * and a plain slice of the prize wheel. Each write translates a reward set into the form that its
 * config needs, and null tells the test to skip a set that doesn't fit. The objects looked up at
 * the start of a factory are shared by its delegates in all rounds.
 */
namespace Tests.RewardsTests;

public sealed partial class RewardPlacesTests
{
    private RewardPlace CreateStoryTaskPlace()
    {
        var chapter = _game.Master.MainBoardData.StoryData!.SpecialTaskDataList[0];
        return new(
            rewards => WriteRewards(chapter.GetSpecialTaskConfig()!.Reward!, rewards),
            () =>
            {
                // The claim completes the task, so each round starts with new progress.
                Player.BoardTask.SpecialTaskEntity = new();
                SpecialTaskPopup.Open(chapter, SpecialTaskPopupStep.RewardInfo);
            },
            () =>
            {
                // The rows hold a picture and a text but no reward, so this works backwards: it
                // returns the configured rewards for which a row has the same sprite and caption.
                var frames = GetOpenPopup<SpecialTaskPopup>().RewardFramesParent.GetComponentsInChildren<TaskRewardRow>();
                return chapter
                    .Reward.GetValidEntries()
                    .Where(reward => frames.Exists(row => (row.Icon.Sprite, row.AmountText.Text) == (reward.Sprite, reward.Caption)));
            },
            () => SpecialTaskProgress.CompleteTask(chapter, Player)
        );
    }

    private static RewardPlace CreateCardAlbumPagePlace()
    {
        var page = CurrentAlbum.AlbumConfig.Categories[0];
        // The assignment returns the new reward, which becomes the record that the test compares
        // with.
        return new(
            rewards => page.Reward = CreateReward(rewards),
            () => PopupManager.Open<CardAlbumMainPopup>(popup => popup.Initialize(CurrentAlbum)),
            () => GetRewardsShownInNode(GetOpenPopup<CardAlbumMainPopup>().Node.GetComponentInChildren<CardAlbumPageView>()!.RewardRow),
            () => page.Reward.GrantReward("test")
        );
    }

    /// <summary>The content check allows exactly one reward in a slot.</summary>
    private static RewardPlace CreateDailySupplyPlace()
    {
        var shelf = DailySuppliesHandler.Current!;
        return new(
            rewards =>
            {
                if (rewards.Length != 1)
                    return null;
                // Each converter picks its own kind from the single reward, so at most one of the
                // three members is set and the others stay null.
                DailySuppliesItemConfig config = new()
                {
                    SlotID = 1,
                    ItemReward = ConvertItems(rewards, (set, level, amount) =>
                            new SupplyItemReward { SetIDLevel = $"{set}_{level}", Quantity = amount }
                        )
                        .FirstOrDefault(),
                    BoosterReward = ConvertBoosters(rewards, (id, amount) => new SupplyBoosterReward { ID = id, Quantity = amount })
                        .FirstOrDefault(),
                    CollectableReward = ConvertCurrencies(rewards, (id, amount) =>
                            new SupplyCollectableReward { ID = id, Quantity = amount }
                        )
                        .FirstOrDefault(),
                };
                // Unlimited energy fits none of the three members, so the config stays empty and
                // the set is skipped.
                if (!config.GetUnvalidatedEntries().Any())
                    return null;
                shelf.Slots.Clear();
                // The slot replaces all others, so Slots[0] is the one shown and sold. One
                // remaining piece is enough for the claim, and the next round adds a fresh slot.
                shelf.Slots.Add(new(config, new() { ID = 1, RemainingCount = 1 }));
                // Placeholders are not for sale.
                return shelf.Slots[0].IsAvailable ? config : null;
            },
            () => ShopPopup.Open(new(IsOpenedByPlayer: true, IsShopIconClick: true)),
            () => Node.Root.GetComponentsInChildren<ShelfCard>().Select(card => card.RewardView.Reward!),
            () => shelf.Slots[0].GrantRewardAndReportSale()
        );
    }

    private RewardPlace CreateStarterPackPlace()
    {
        // Looked up before the write below empties the list of tiered packages, and then kept for
        // all rounds.
        var pack = IAPController.GetPackagesConfig().FindStarterPack()!;
        return new(
            rewards =>
            {
                BalanceConfig.GetActiveBalanceValues().BalanceShopConfig.TieredPackageList = [];
                return WriteRewards(pack, rewards);
            },
            () => PopupManager.Open<StarterPackPopup>(popup => popup.Initialize()),
            () => GetRewardsShownInNode(GetOpenPopup<StarterPackPopup>()?.BundleView.RewardsParent),
            () =>
            {
                // The popup may stay closed for an empty pack. Then nothing is bought, and nothing
                // counts as shown.
                if (GetOpenPopup<StarterPackPopup>() != null)
                    PurchaseGranter.GrantPackage(pack, PendingPurchase.CreatePendingPurchase(pack, click: default), Player);
            }
        );
    }

    private static IReward? WriteRewards(ShopTieredPackage pack, RewardEntry[] rewards)
    {
        (pack.GemAmount, pack.EnergyAmount) = (GetAmount(rewards, GemId), GetAmount(rewards, EnergyId));
        // The filter by kind keeps the card pack, whose set ID is also 1, from being counted as
        // booster 1.
        pack.BoosterCountById = [GetAmount(rewards.Where(reward => reward.Kind == GameRewardType.Booster), 1)];
        pack.BundleItemsExtra = ConvertItems(rewards, (set, level, amount) => new PackageItem
            {
                SetID = set,
                LevelID = level,
                Amount = amount,
            });
        // Checks the contents derived from the pack, which are what the test expects the player to
        // get.
        return GetConfigIfRewardIsSupported(pack.Contents, rewards);
    }

    /// <summary>The content check allows exactly one reward on a slice.</summary>
    private RewardPlace CreatePrizeWheelSlicePlace()
    {
        // Opening, reading and claiming are those of the jackpot place; only the config differs.
        var wheel = PrizeWheelHandler.Current!;
        return CreatePrizeWheelJackpotPlace() with
        {
            WriteConfig = rewards =>
            {
                if (rewards.Length != 1)
                    return null;
                // A slice stores an item without its amount: three pink chests become set 170 and
                // level 1. The expected rewards come from the slice, so the lost amount does no
                // harm. IDs of other kinds fall back to 0.
                PrizeWheelItemData slice = new()
                {
                    Probability = 1,
                    GemAmount = GetAmount(rewards, GemId),
                    EnergyAmount = GetAmount(rewards, EnergyId),
                    BoosterID = ConvertBoosters(rewards, (id, _) => id).FirstOrDefault(),
                    SpawnerSetID = ConvertItems(rewards, (set, _, _) => set).FirstOrDefault(),
                    SpawnerLevelID = ConvertItems(rewards, (_, level, _) => level).FirstOrDefault(),
                };
                if (!slice.GetUnvalidatedEntries().Any())
                    return null;
                // As the only slice, with probability 1, it is certain to win.
                wheel.WheelConfig = new() { SpinDataList = [new() { ItemDataList = [slice] }] };
                return slice;
            },
        };
    }
}
