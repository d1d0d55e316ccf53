/*
 * Describes the places outside the recurring events where prizes appear, such as the calendar,
 * wheel, offers, season, daily party, inbox and card book. Each Place writes the prizes into live
 * configuration objects, opens its popup, reads the prizes shown there and then takes them, in
 * that order. The generic helpers at the end turn one prize array into the record types of the
 * different configurations. A writer that returns null tells the caller that a lone prize found no
 * room in the record, so the place has nothing to show for it.
 */
using static RibbonRoom.BalanceShopConfigModel;

namespace Tests.RewardsTests;

public sealed partial class PlacesTests
{
    /// <summary>
    /// The search covers the whole node tree, because the plates need not belong to the popup that
    /// was opened.
    /// </summary>
    private static IEnumerable<RewardEntry> Plates => Node.Root.GetAllInChildren<AnimatedEpisodeReward>().Select(plate => plate.Prize);

    private Place CalendarDay()
    {
        var day = CurrentGame.Features!.DailyCalendarHandler.GetDailyRewardDataList()[0];
        return new(
            prizes => Write(day, prizes),
            () =>
            {
                // A new record forgets earlier claims, so that the first day can be taken again.
                Player.User.DailyReward = new(true);
                PopupManager.Open<CalendarPopup>(popup => popup.Initialize());
            },
            () => Plates,
            () =>
            {
                _game.Tap("Day1/Button");
                // The plates are read after this short step, which is why the place is marked as
                // shown only after taking.
                _game.Step(0.1f);
            }
        )
        {
            IsShownAfter = true,
        };
    }

    private Place CalendarBox()
    {
        // Index 6 is the seventh day, which matches a progress of 6 days and the button of Day7
        // below.
        var day = CurrentGame.Features!.DailyCalendarHandler.GetDailyRewardDataList()[6];
        // The copy keeps the reading function and the mark of the ordinary day, and replaces the
        // other three functions.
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
                // The show does not have to be open at this point, so the button is tapped only if
                // it is.
                if (_game.PopupName == nameof(RewardsShowAreaPopup))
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
                // Gems and energy are plain numbers here, picked by their ids 62 and 61, while
                // boosters and items have lists.
                BalanceJackpotConfigModel.BalanceJackpotHitModel jackpot = new()
                {
                    Level = 1,
                    GemReward = AmountOf(prizes, 62),
                    EnergyReward = AmountOf(prizes, 61),
                    BoosterRewards = Boosters(prizes, (id, amount) => new LevelBoosterReward { ID = id, Amount = amount }),
                    ItemRewards = Items(prizes, DayItem),
                };
                // The only entry of the only spin leads to jackpot level 1, so whatever the wheel
                // draws is the jackpot written above.
                wheel.BalanceJackpotConfig = new()
                {
                    SpinDataList = [new() { ItemDataList = [new() { JackpotLevel = 1, Probability = 1 }] }],
                    JackpotHitLevels = [jackpot],
                };
                return Unless(jackpot, prizes);
            },
            () =>
            {
                Player.User.ResetDailyJackpot();
                PopupManager.Open<PrizeWheelPopup>(popup => popup.Initialize());
            },
            () => Top<PrizeWheelPopup>() is { } popup ? wheel.PrizesOf(popup.DrawnPrize) : [],
            () =>
            {
                // The spin is completed with the prize that the popup drew, so the prizes granted
                // are the same ones that were read from it.
                if (Top<PrizeWheelPopup>() is { } popup)
                    wheel.CompleteSpin(new(0, SpinPrice.Nothing, IsGolden: false), popup.DrawnPrize, isOfYesterday: false);
            }
        );
    }

    private Place Trail()
    {
        var trail = EndlessTreasureOfferHandler.Current!;
        return new(
            prizes =>
            {
                var step = trail.GetStep(0)!;
                // The id is set on every delivery, because the place for the sale uses the same
                // step and gives it the id of a package.
                step.ProductId = EndlessLayout.FreePackageID;
                return Write(step, prizes);
            },
            () => PopupManager.Open<EndlessTreasureUIController>(popup => popup.Initialize(), trail.PopupView),
            () => In(Top<EndlessTreasureUIController>().Node.GetInChildren<EndlessOfferController>()!.Rewards),
            () => trail.Claim()
        );
    }

    /// <summary>The check lets no step be sold that holds nothing.</summary>
    private Place TrailsSale()
    {
        var (trail, package) = (EndlessTreasureOfferHandler.Current!, IAPController.GetIAPConfig().GetEndlessPackages()[0]);
        // Opening and reading stay as on the free trail, and only the id of the step and the way
        // to take it differ.
        return Trail() with
        {
            Deliver = prizes =>
            {
                trail.GetStep(0)!.ProductId = $"{package.ID}";
                return prizes.Length == 0 ? null : Write(trail.GetStep(0)!, prizes);
            },
            Take = () => PurchaseGrant.UpdateEntitiesAfterPurchaseSuccess(package, PendingPurchase.Write(package, click: default), Player),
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
                // The cast holds because the season's own function returns the reward object that
                // it has just written.
                var present = (EndlessTreasureOfferData)season.Deliver(prizes)!;
                // Currencies get the mark too, since the writer stores them among the items.
                present.Items.ForEach(item => item.Chest = true);
                present.Boosters.ForEach(booster => booster.Chest = true);
                return present;
            },
        };
    }

    private Place Season()
    {
        var season = CurrentGame.Season!;
        var phase = season.Rules.Phases[0];
        // A new reward for each delivery drops the chest marks that the packed variant may have
        // set on the last one.
        return new(
            prizes => Write(phase.Reward = new(), prizes),
            () =>
            {
                // The points are just enough for the first phase and no regular phase but the free
                // one is claimed, so its reward is waiting.
                var record = season.Record;
                (record.Point, record.ClaimedRegularPhases) = (phase.TotalPoint, [SeasonPassItemEntity.FreePhaseID]);
                PopupManager.Open<SeasonPassUIController>(popup => popup.Initialize(season));
            },
            () =>
                In(Top<SeasonPassUIController>().Node.GetAllInChildren<SeasonPassClaimableController>().Find(cell => cell.IsWaiting)?.Node),
            () => Top<SeasonPassUIController>().Claim(phase, withPass: false)
        );
    }

    private Place PartysJob()
    {
        var task = Day.Config.TaskConfigList[0];
        // The row is found by its configuration and not by its position, so the order of the rows
        // does not matter.
        return new(
            prizes => Write(task.RewardData, prizes),
            OpenParty,
            () => In(Top<DailyChallengeDayPopup>().Node.GetAllInChildren<DailyChallengeTaskItem>().Find(row => row.Config == task)!.Node),
            () => Day.ReceiveReward(task.RewardData, "default")
        );
    }

    private Place PartysBigReward() =>
        new(
            prizes => Write(Day.Config.BigReward!, prizes),
            OpenParty,
            () => Top<DailyChallengeDayPopup>().BigRewardItems.Where(image => image.Node.Active).Select(image => image.Prize!),
            () => Day.ReceiveReward(Day.Config.BigReward!, "day")
        );

    private Place PartysWeek() =>
        new(
            prizes => Write(Day.Week!.Rewards[0], prizes),
            OpenParty,
            () => In(Top<DailyChallengeDayPopup>().WeekTrack.Node.GetInChildren<DailyChallengeWeekStep>()!.Node),
            () => Day.Week!.Rewards[0].Pay("test")
        );

    private static void OpenParty() => PopupManager.Open<DailyChallengeDayPopup>(popup => popup.Initialize(Day));

    private Place Makeover()
    {
        var task = _game.Master.MainBoardData.MetaData.GetActiveMetaTaskItem(Player.Meta)!;
        return new(
            prizes =>
            {
                // The same object goes into the configuration and back to the caller. It has room
                // for items, boosters, currencies and unlimited energy, so no check for an empty
                // record is needed.
                var reward = Chest(prizes);
                BalanceConfig.GetBalanceConfig().BalanceLevelRewardConfig.XPShowConfig.ShowMetaTaskPopup = true;
                Player.Meta.BegunRewards = null;
                // The list is cut down to one entry, whose level and number are those of the
                // active task, so that the reward belongs to the task that is paid later.
                BalanceConfig.GetBalanceConfig().BalanceMetaTaskConfig.MetaCharacterRewardList =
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
            () => MetaCharacterHandler.Pay(task)
        );
    }

    private static Place Letter()
    {
        // Each delivery replaces this letter, and opening and taking use the variable, so they see
        // the latest one. Before a delivery it is empty.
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
                // A coupon has no place for unlimited energy here, so that prize alone leads to
                // null.
                return Unless(letter, prizes);
            },
            () => PopupManager.Open<InboxMailPopup>(popup => popup.Initialize(new(letter))),
            () => In(Top<InboxMailPopup>().RewardGridLayout),
            () => letter.Pay("inbox")
        );
    }

    private static Place StarShop() =>
        new(
            prizes =>
            {
                // Only three lists are taken over from the general chest, so unlimited energy is
                // left out and gives null when it is the sole prize.
                GameRangeBasedChestReward chest = new()
                {
                    ID = 1,
                    Items = Chest(prizes).Items,
                    Boosters = Chest(prizes).Boosters,
                    Collectables = Chest(prizes).Collectables,
                };
                Book.Album.StarStoreConfig.ChestConfigs = [new() { Reward = chest }];
                return Unless(chest, prizes);
            },
            () => PopupManager.Open<CardCollectionStarStorePopup>(popup => popup.Initialize(Book)),
            () => In(Top<CardCollectionStarStorePopup>().Chests),
            () =>
            {
                // The configuration holds a single chest after a delivery.
                foreach (var chest in Book.StarStoreChests)
                    Book.BuyStarStoreChest(chest);
            }
        );

    private static Place FullBook() =>
        new(
            prizes => Book.Album.Reward = Chest(prizes),
            () => PopupManager.Open<CardCollectionMainPopup>(popup => popup.Initialize(Book)),
            () => In(Top<CardCollectionMainPopup>().AlbumRewards),
            () => Book.Album.Reward.Pay("test")
        );

    private Place Offer()
    {
        var offer = SpecialOfferHandler.FindConfig("double_treat")!;
        return new(
            prizes =>
            {
                // Boosters are given by position here, and only the amount of id 1 is filled in.
                // They are filtered by kind first, because AmountOf looks at the id alone and
                // another kind could share it.
                offer.Packages[0].Rewards = new()
                {
                    GemAmount = AmountOf(prizes, 62),
                    EnergyAmount = AmountOf(prizes, 61),
                    BoosterCountById = [AmountOf(prizes.Where(prize => prize.Kind == GameRewardType.Booster), 1)],
                    BundleItemsExtra = Items(prizes, (set, level, amount) => new BundleItemExtra
                        {
                            SetID = set,
                            LevelID = level,
                            Amount = amount,
                        }),
                };
                // The check reads the contents of the package as the shop computes them, not the
                // record written above.
                return Unless(ShopTieredOfferPackage.ContentsOf(offer, 0), prizes);
            },
            () =>
            {
                // An empty offer is not opened, so the reading function has to cope with a missing
                // popup.
                if (!ShopTieredOfferPackage.ContentsOf(offer, 0).IsEmpty)
                    _game.CallCheat("ShowOffer");
            },
            () => In(Top<SpecialOfferPopup>()?.Node.GetInChildren<SpecialOfferRewardGroup>()!.RewardParent),
            () => SpecialOfferHandler.PayGift(ShopTieredOfferPackage.ContentsOf(offer, 0), "test")
        );
    }

    /// <summary>None where the record has no member for a kind.</summary>
    private static IReward? Unless(IReward record, RewardEntry[] prizes) => prizes.Length == 1 && !record.Parts().Any() ? null : record;

    /// <summary>
    /// Equal ids are added up, so 5 and 7 gems give 12, and an id that does not occur gives 0.
    /// </summary>
    private static int AmountOf(IEnumerable<RewardEntry> prizes, int id) => prizes.Where(prize => prize.Id == id).Sum(prize => prize.Amount);

    /// <summary>
    /// Keeps the order of the prizes and leaves the target type to the caller, which is how one
    /// helper serves so many configurations. The two below do the same for boosters and items.
    /// </summary>
    private static List<T> Currencies<T>(RewardEntry[] prizes, Func<int, int, T> make) =>
        [.. prizes.Where(prize => prize.Kind == GameRewardType.Collectable).Select(prize => make(prize.Id, prize.Amount))];

    private static List<T> Boosters<T>(RewardEntry[] prizes, Func<int, int, T> make) =>
        [.. prizes.Where(prize => prize.Kind == GameRewardType.Booster).Select(prize => make(prize.Id, prize.Amount))];

    /// <summary>
    /// Unlike the other two, items also need a level, so the function gets set, level and amount in
    /// that order.
    /// </summary>
    private static List<T> Items<T>(RewardEntry[] prizes, Func<int, int, int, T> make) =>
        [.. prizes.Where(prize => prize.Kind == GameRewardType.Item).Select(prize => make(prize.Id, prize.Level, prize.Amount))];

    private static DailyRewardItem DayItem(int set, int level, int amount) =>
        new()
        {
            Id = set,
            Level = level,
            Quantity = amount,
        };

    /// <summary>
    /// Items are named by one text here, so set 12 at level 3 becomes "12_3". Unlimited energy gets
    /// level 1, whatever the amount of the prize.
    /// </summary>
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
        // The duration is fixed, so only the presence of the energy comes from the prizes and not
        // its amount.
        day.UnlimitedEnergy = prizes.Any(prize => prize.Kind == GameRewardType.UnlimitedEnergy) ? new() { Duration = 5 } : null;
        // A day has room for one item, so the first is used and further ones are dropped.
        day.Item = Items(prizes, DayItem).FirstOrDefault();
        // The day must show its prizes openly and not as a surprise box left from the
        // configuration.
        day.SurpriseBox = false;
        return day;
    }

    private static EndlessTreasureOfferData Write(EndlessTreasureOfferData step, RewardEntry[] prizes)
    {
        // This record has no list for currencies, so they become items of level 1: 5 of id 62 are
        // stored as set 62, level 1, quantity 5.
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

        // The quantity is drawn from a weighted list, and a list with one entry makes the draw
        // certain.
        static List<QuantityWeight> Just(int amount) => [new() { Amount = amount, Weight = 1 }];
    }
}
