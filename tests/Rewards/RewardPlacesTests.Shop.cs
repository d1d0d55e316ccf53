namespace Tests.RewardsTests;

public sealed partial class PlacesTests
{
    private Place StoryChapter()
    {
        var chapter = _game.Master.MainBoardData.StoryData!.SpecialTaskDataList[0];
        return new(
            prizes => Write(chapter.GetSpecialTaskConfig()!.Reward!, prizes),
            () =>
            {
                Player.BoardTask.SpecialTaskEntity = new();
                SpecialTaskPopup.Open(chapter, SpecialTaskPopupStep.RewardInfo);
            },
            () =>
            {
                var frames = Top<SpecialTaskPopup>().RewardFramesParent.GetComponentsInChildren<TaskRewardRow>();
                return chapter
                    .Reward.GetValidEntries()
                    .Where(prize => frames.Exists(row => (row.Icon.Sprite, row.AmountText.Text) == (prize.Sprite, prize.Caption)));
            },
            () => SpecialTaskProgress.CompleteTask(chapter, Player)
        );
    }

    private static Place AlbumPage()
    {
        var page = Book.AlbumConfig.Categories[0];
        return new(
            prizes => page.Reward = Chest(prizes),
            () => PopupManager.Open<CardAlbumMainPopup>(popup => popup.Initialize(Book)),
            () => In(Top<CardAlbumMainPopup>().Node.GetComponentInChildren<CardAlbumPageView>()!.RewardRow),
            () => page.Reward.GrantReward("test")
        );
    }

    /// <summary>The check lets nothing else stand in a slot than one thing.</summary>
    private static Place Supply()
    {
        var shelf = DailySuppliesHandler.Current!;
        return new(
            prizes =>
            {
                if (prizes.Length != 1)
                    return null;
                DailySuppliesItemConfig config = new()
                {
                    SlotID = 1,
                    ItemReward = Items(prizes, (set, level, amount) =>
                            new SupplyItemReward { SetIDLevel = $"{set}_{level}", Quantity = amount }
                        )
                        .FirstOrDefault(),
                    BoosterReward = Boosters(prizes, (id, amount) => new SupplyBoosterReward { ID = id, Quantity = amount })
                        .FirstOrDefault(),
                    CollectableReward = Currencies(prizes, (id, amount) => new SupplyCollectableReward { ID = id, Quantity = amount })
                        .FirstOrDefault(),
                };
                if (!config.GetUncheckedEntries().Any())
                    return null;
                shelf.Slots.Clear();
                shelf.Slots.Add(new(config, new() { ID = 1, RemainingCount = 1 }));
                // A stand-in is not for sale.
                return shelf.Slots[0].IsAvailable ? config : null;
            },
            () => ShopPopup.Open(new(IsOpenedByPlayer: true, IsShopIconClick: true)),
            () => Node.Root.GetComponentsInChildren<ShelfCard>().Select(card => card.Reward.Reward!),
            () => shelf.Slots[0].GrantAndReport()
        );
    }

    private Place StarterPack()
    {
        var pack = IAPController.GetPackagesConfig().FindStarterPack()!;
        return new(
            prizes =>
            {
                BalanceConfig.GetActiveBalanceValues().BalanceShopConfig.TieredPackageList = [];
                return Write(pack, prizes);
            },
            () => PopupManager.Open<StarterPackPopup>(popup => popup.Initialize()),
            () => In(Top<StarterPackPopup>()?.BundleView.RewardsParent),
            () =>
            {
                if (Top<StarterPackPopup>() != null)
                    PurchaseGranter.GrantPackage(pack, PendingPurchase.CreatePendingPurchase(pack, click: default), Player);
            }
        );
    }

    private static IReward? Write(ShopTieredPackage pack, RewardEntry[] prizes)
    {
        (pack.GemAmount, pack.EnergyAmount) = (AmountOf(prizes, 62), AmountOf(prizes, 61));
        pack.BoosterCountById = [AmountOf(prizes.Where(prize => prize.Kind == GameRewardType.Booster), 1)];
        pack.BundleItemsExtra = Items(prizes, (set, level, amount) => new PackageItem
            {
                SetID = set,
                LevelID = level,
                Amount = amount,
            });
        return Unless(pack.Contents, prizes);
    }

    /// <summary>The check lets nothing else stand on a slice than one thing.</summary>
    private Place WheelsSlice()
    {
        var wheel = PrizeWheelHandler.Current!;
        return WheelsJackpot() with
        {
            Deliver = prizes =>
            {
                if (prizes.Length != 1)
                    return null;
                PrizeWheelItemData slice = new()
                {
                    Probability = 1,
                    GemAmount = AmountOf(prizes, 62),
                    EnergyAmount = AmountOf(prizes, 61),
                    BoosterID = Boosters(prizes, (id, _) => id).FirstOrDefault(),
                    SpawnerSetID = Items(prizes, (set, _, _) => set).FirstOrDefault(),
                    SpawnerLevelID = Items(prizes, (_, level, _) => level).FirstOrDefault(),
                };
                if (!slice.GetUncheckedEntries().Any())
                    return null;
                wheel.WheelConfig = new() { SpinDataList = [new() { ItemDataList = [slice] }] };
                return slice;
            },
        };
    }
}
