using static RibbonRoom.BalanceShopConfigModel;

namespace Tests.RewardsTests;

public sealed partial class PlacesTests
{
    private static IEnumerable<RewardEntry> Plates => Node.Root.GetComponentsInChildren<DisplayedReward>().Select(plate => plate.Reward);

    private Place CalendarDay()
    {
        var day = CurrentGame.Features!.DailyCalendarHandler.GetDailyRewards()[0];
        return new(
            prizes => Write(day, prizes),
            () =>
            {
                Player.User.DailyReward = new(true);
                PopupManager.Open<CalendarPopup>(popup => popup.Initialize());
            },
            () => Plates,
            () =>
            {
                _game.Tap("Day1/Button");
                _game.RunFor(0.1f);
            }
        )
        {
            IsShownAfter = true,
        };
    }

    private Place CalendarBox()
    {
        var day = CurrentGame.Features!.DailyCalendarHandler.GetDailyRewards()[6];
        return CalendarDay() with
        {
            Deliver = prizes => Write(day, prizes),
            Open = () =>
            {
                Player.User.DailyReward = new(true) { TotalProgress = 6 };
                PopupManager.Open<CalendarPopup>(popup => popup.Initialize());
            },
            Take = () =>
            {
                _game.Tap("Day7/Button");
                Settle();
                if (_game.PopupName == nameof(RewardsShowPopup))
                    _game.Tap("ContinueButton");
            },
        };
    }

    private Place WheelsJackpot()
    {
        var wheel = PrizeWheelHandler.Current!;
        return new(
            prizes =>
            {
                PrizeWheelConfig.PrizeWheelJackpotConfig jackpot = new()
                {
                    Level = 1,
                    GemReward = AmountOf(prizes, 62),
                    EnergyReward = AmountOf(prizes, 61),
                    BoosterRewards = Boosters(prizes, (id, amount) => new LevelBoosterReward { ID = id, Amount = amount }),
                    ItemRewards = Items(prizes, DayItem),
                };
                wheel.WheelConfig = new()
                {
                    SpinDataList = [new() { ItemDataList = [new() { JackpotLevel = 1, Probability = 1 }] }],
                    JackpotHitLevels = [jackpot],
                };
                return Unless(jackpot, prizes);
            },
            () =>
            {
                Player.User.ResetPrizeWheelSpins();
                PopupManager.Open<PrizeWheelPopup>(popup => popup.Initialize());
            },
            () => Top<PrizeWheelPopup>() is { } popup ? wheel.GetRewards(popup.WinningSlice) : [],
            () =>
            {
                if (Top<PrizeWheelPopup>() is { } popup)
                    wheel.CompleteSpinAndGrantReward(
                        new(0, SpinPaymentKind.Nothing, IsGolden: false),
                        popup.WinningSlice,
                        hasStartedYesterday: false
                    );
            }
        );
    }

    private Place Trail()
    {
        var trail = EndlessTreasureHandler.Current!;
        return new(
            prizes =>
            {
                var step = trail.GetStep(0)!;
                step.ProductId = EndlessTreasureLayout.FreePackageID;
                return Write(step, prizes);
            },
            () => PopupManager.Open<EndlessTreasurePopup>(popup => popup.Initialize(), trail.PopupViewName),
            () => In(Top<EndlessTreasurePopup>().Node.GetComponentInChildren<EndlessTreasureStepCard>()!.RewardRow),
            () => trail.ClaimFreeStep()
        );
    }

    /// <summary>The check lets no step be sold that holds nothing.</summary>
    private Place TrailsSale()
    {
        var (trail, package) = (EndlessTreasureHandler.Current!, IAPController.GetPackagesConfig().GetEndlessPackages()[0]);
        return Trail() with
        {
            Deliver = prizes =>
            {
                trail.GetStep(0)!.ProductId = $"{package.ID}";
                return prizes.Length == 0 ? null : Write(trail.GetStep(0)!, prizes);
            },
            Take = () => PurchaseGranter.GrantPackage(package, PendingPurchase.CreatePendingPurchase(package, click: default), Player),
        };
    }

    /// <summary>What is marked for a chest lies in one on the trail only.</summary>
    private Place SeasonsPackedPresent()
    {
        var season = Season();
        return season with
        {
            Deliver = prizes =>
            {
                var present = (EndlessTreasureOfferData)season.Deliver(prizes)!;
                present.Items.ForEach(item => item.Chest = true);
                present.Boosters.ForEach(booster => booster.Chest = true);
                return present;
            },
        };
    }

    private Place Season()
    {
        var season = CurrentGame.Season!;
        var phase = season.TrackConfig.Phases[0];
        return new(
            prizes => Write(phase.Reward = new(), prizes),
            () =>
            {
                var record = season.SavedProgress;
                (record.Point, record.ClaimedRegularPhases) = (phase.TotalPoint, [SeasonPassItemEntity.FreePhaseID]);
                PopupManager.Open<SeasonPassTrackPopup>(popup => popup.Initialize(season));
            },
            () => In(Top<SeasonPassTrackPopup>().Node.GetComponentsInChildren<SeasonPassRewardTile>().Find(cell => cell.IsClaimable)?.Node),
            () => Top<SeasonPassTrackPopup>().ClaimReward(phase, isPaid: false)
        );
    }

    private Place PartysJob()
    {
        var task = Day.Config.TaskConfigList[0];
        return new(
            prizes => Write(task.RewardData, prizes),
            OpenParty,
            () =>
                In(
                    Top<DailyChallengeDayPopup>()
                        .Node.GetComponentsInChildren<DailyChallengeTaskRow>()
                        .Find(row => row.Config == task)!
                        .Node
                ),
            () => Day.GrantReward(task.RewardData, "default")
        );
    }

    private Place PartysBigReward() =>
        new(
            prizes => Write(Day.Config.BigReward!, prizes),
            OpenParty,
            () => Top<DailyChallengeDayPopup>().BigRewardImages.Where(image => image.Node.Active).Select(image => image.Reward!),
            () => Day.GrantReward(Day.Config.BigReward!, "day")
        );

    private Place PartysWeek() =>
        new(
            prizes => Write(Day.Week!.Rewards[0], prizes),
            OpenParty,
            () => In(Top<DailyChallengeDayPopup>().WeekTrack.Node.GetComponentInChildren<DailyChallengeWeekStepView>()!.Node),
            () => Day.Week!.Rewards[0].GrantReward("test")
        );

    private static void OpenParty() => PopupManager.Open<DailyChallengeDayPopup>(popup => popup.Initialize(Day));

    private Place Makeover()
    {
        var task = _game.Master.MainBoardData.MetaData.FindActiveOrLastTask(Player.Meta)!;
        return new(
            prizes =>
            {
                var reward = Chest(prizes);
                BalanceConfig.GetActiveBalanceValues().BalanceLevelRewardConfig.XPShowConfig.ShowMetaTaskPopup = true;
                Player.Meta.BegunRewards = null;
                BalanceConfig.GetActiveBalanceValues().BalanceMetaTaskConfig.MetaCharacterRewardList =
                [
                    new()
                    {
                        CharacterLevel = task.Level,
                        TaskNo = task.TaskNo,
                        MetaCharacterReward = reward,
                    },
                ];
                return reward;
            },
            () => MetaTasksPopup.Open(),
            () => In(Top<MetaTasksPopup>().RewardsRow),
            () => MakeoverRewards.GrantTaskRewards(task)
        );
    }

    private static Place Letter()
    {
        CouponModel letter = new();
        return new(
            prizes =>
            {
                letter = new()
                {
                    CouponId = "letter",
                    Items = Items(prizes, (set, level, amount) => new CouponItemReward
                        {
                            SetId = set,
                            Level = level,
                            Quantity = amount,
                        }),
                    Boosters = Boosters(prizes, (id, amount) => new CouponBoosterReward { Id = id, Quantity = amount }),
                    Currencies = Currencies(prizes, (id, amount) => new CouponCurrencyReward { Id = id, Quantity = amount }),
                };
                return Unless(letter, prizes);
            },
            () => PopupManager.Open<InboxMailPopup>(popup => popup.Initialize(new(letter))),
            () => In(Top<InboxMailPopup>().RewardGridLayout),
            () => letter.GrantReward("inbox")
        );
    }

    private static Place StarShop() =>
        new(
            prizes =>
            {
                GameRangeBasedChestReward chest = new()
                {
                    ID = 1,
                    Items = Chest(prizes).Items,
                    Boosters = Chest(prizes).Boosters,
                    Collectables = Chest(prizes).Collectables,
                };
                Book.AlbumConfig.StarStoreConfig.ChestConfigs = [new() { Reward = chest }];
                return Unless(chest, prizes);
            },
            () => PopupManager.Open<CardAlbumStarStorePopup>(popup => popup.Initialize(Book)),
            () => In(Top<CardAlbumStarStorePopup>().ChestRow),
            () =>
            {
                foreach (var chest in Book.StarStoreChests)
                    Book.BuyStarStoreChest(chest);
            }
        );

    private static Place FullBook() =>
        new(
            prizes => Book.AlbumConfig.Reward = Chest(prizes),
            () => PopupManager.Open<CardAlbumMainPopup>(popup => popup.Initialize(Book)),
            () => In(Top<CardAlbumMainPopup>().AlbumRewards),
            () => Book.AlbumConfig.Reward.GrantReward("test")
        );

    private Place Offer()
    {
        var offer = SpecialOfferHandler.FindOfferConfig("double_treat")!;
        return new(
            prizes =>
            {
                offer.Packages[0].Rewards = new()
                {
                    GemAmount = AmountOf(prizes, 62),
                    EnergyAmount = AmountOf(prizes, 61),
                    BoosterCountById = [AmountOf(prizes.Where(prize => prize.Kind == GameRewardType.Booster), 1)],
                    BundleItemsExtra = Items(prizes, (set, level, amount) => new PackageItem
                        {
                            SetID = set,
                            LevelID = level,
                            Amount = amount,
                        }),
                };
                return Unless(ShopSpecialOfferPackage.GetPackageContents(offer, 0), prizes);
            },
            () =>
            {
                if (!ShopSpecialOfferPackage.GetPackageContents(offer, 0).IsEmpty)
                    _game.CallCheat("ShowOffer");
            },
            () => In(Top<SpecialOfferPopup>()?.Node.GetComponentInChildren<SpecialOfferPackageView>()!.RewardsParent),
            () => SpecialOfferHandler.GrantGift(ShopSpecialOfferPackage.GetPackageContents(offer, 0), "test")
        );
    }

    /// <summary>None where the record has no member for a kind.</summary>
    private static IReward? Unless(IReward record, RewardEntry[] prizes) =>
        prizes.Length == 1 && !record.GetUncheckedEntries().Any() ? null : record;

    private static int AmountOf(IEnumerable<RewardEntry> prizes, int id) =>
        prizes.Where(prize => prize.Id == id).Sum(prize => prize.Amount);

    private static List<T> Currencies<T>(RewardEntry[] prizes, Func<int, int, T> make) =>
        [.. prizes.Where(prize => prize.Kind == GameRewardType.Collectable).Select(prize => make(prize.Id, prize.Amount))];

    private static List<T> Boosters<T>(RewardEntry[] prizes, Func<int, int, T> make) =>
        [.. prizes.Where(prize => prize.Kind == GameRewardType.Booster).Select(prize => make(prize.Id, prize.Amount))];

    private static List<T> Items<T>(RewardEntry[] prizes, Func<int, int, int, T> make) =>
        [.. prizes.Where(prize => prize.Kind == GameRewardType.Item).Select(prize => make(prize.Id, prize.Level, prize.Amount))];

    private static DailyRewardItem DayItem(int set, int level, int amount) =>
        new()
        {
            Id = set,
            Level = level,
            Quantity = amount,
        };

    private static GameMainReward Chest(RewardEntry[] prizes) =>
        new()
        {
            Items = Items(prizes, (set, level, amount) => new GameItemReward { SetIDLevel = $"{set}_{level}", Quantity = amount }),
            Boosters = Boosters(prizes, (id, amount) => new GameBoosterReward { Id = id, Quantity = amount }),
            Collectables = Currencies(prizes, (id, amount) => new GameCollectableReward { Id = id, Quantity = amount }),
            UnlimitedEnergy = prizes.Any(prize => prize.Kind == GameRewardType.UnlimitedEnergy) ? new() { Level = 1 } : null,
        };

    private static DailyRewardData Write(DailyRewardData day, RewardEntry[] prizes)
    {
        day.Currencies = Currencies(prizes, (id, amount) => new DailyRewardCurrency { Id = id, Quantity = amount });
        day.GameplayBoosters = Boosters(prizes, (id, amount) => new DailyRewardGameplayBooster { Id = id, Quantity = amount });
        day.UnlimitedEnergy = prizes.Any(prize => prize.Kind == GameRewardType.UnlimitedEnergy) ? new() { Duration = 5 } : null;
        day.Item = Items(prizes, DayItem).FirstOrDefault();
        day.SurpriseBox = false;
        return day;
    }

    private static EndlessTreasureOfferData Write(EndlessTreasureOfferData step, RewardEntry[] prizes)
    {
        step.Items = [.. Items(prizes, Item), .. Currencies(prizes, (id, amount) => Item(id, 1, amount))];
        step.Boosters = Boosters(prizes, (id, amount) => new EndlessTreasureBooster { Id = id, Quantity = amount });
        step.UnlimitedEnergy = prizes.Any(prize => prize.Kind == GameRewardType.UnlimitedEnergy) ? new() { Level = 1 } : null;
        return step;

        static EndlessTreasureItem Item(int set, int level, int amount) =>
            new()
            {
                SetId = set,
                Level = level,
                Quantity = amount,
            };
    }

    private static IReward? Write(DailyChallengeRewardData reward, RewardEntry[] prizes)
    {
        (reward.RangeBasedItems, reward.RewardBoxItems) = ([], []);
        reward.Items = Items(prizes, (set, level, amount) => new ChallengeItemReward
            {
                SetId = set,
                Level = level,
                QuantityWeightList = Just(amount),
            });
        reward.Boosters = Boosters(prizes, (id, amount) => new ChallengeBoosterReward { Id = id, QuantityWeightList = Just(amount) });
        reward.Collectables = Currencies(prizes, (id, amount) =>
            new ChallengeCollectableReward { Id = id, QuantityWeightList = Just(amount) }
        );
        return Unless(reward, prizes);

        static List<QuantityWeight> Just(int amount) => [new() { Amount = amount, Weight = 1 }];
    }
}
