/*
 * Builds the reward places of home screen features, from the calendar, prize wheel and season pass
 * to the inbox, card album and special offer. Each factory returns a place whose delegates write a
 * reward set into the live config, open the popup, read the shown rewards and claim them. The test
 * runs them in this order for set after set, so the delegates also have to undo the progress that
 * an earlier claim made. Variants copy a base place using a with expression and replace just the
 * delegates that differ. The helpers at the end translate reward entries into the config types of
 * the features.
 */
using static RibbonRoom.BalanceShopConfigModel;

namespace Tests.RewardsTests;

public sealed partial class RewardPlacesTests
{
    /// <summary>
    /// Searches from the root of the scene, so it doesn't matter which popup holds the pictures.
    /// The query is lazy and reads the nodes when it is enumerated.
    /// </summary>
    private static IEnumerable<RewardEntry> RewardsOfOpenShow =>
        Node.Root.GetComponentsInChildren<DisplayedReward>().Select(plate => plate.Reward);

    private Place CalendarDay()
    {
        // Element 0 belongs to the button named Day1. The same day object is overwritten in each
        // round.
        var day = CurrentGame.Features!.DailyCalendarHandler.GetDailyRewards()[0];
        return new(
            rewards => WriteRewards(day, rewards),
            () =>
            {
                // The previous round has claimed this day, so the calendar progress starts over
                // before the popup opens.
                Player.User.DailyReward = new(true);
                PopupManager.Open<CalendarPopup>(popup => popup.Initialize());
            },
            () => RewardsOfOpenShow,
            () =>
            {
                _game.Tap("Day1/Button");
                // The test counts the gains as soon as Claim returns, so the tap gets a moment to
                // take effect first.
                _game.RunFor(0.1f);
            }
        )
        {
            AreShownAfterClaim = true,
        };
    }

    /// <summary>
    /// Keeps the way of reading the rewards, and AreShownAfterClaim, from the first calendar day.
    /// Only the day, the progress and the claim differ.
    /// </summary>
    private Place CalendarBox()
    {
        var day = CurrentGame.Features!.DailyCalendarHandler.GetDailyRewards()[6];
        return CalendarDay() with
        {
            WriteConfig = rewards => WriteRewards(day, rewards),
            Open = () =>
            {
                // Six days of progress make the seventh day the next one. It is element 6 in the
                // config and Day7 on the screen.
                Player.User.DailyReward = new(true) { TotalProgress = 6 };
                PopupManager.Open<CalendarPopup>(popup => popup.Initialize());
            },
            Claim = () =>
            {
                _game.Tap("Day7/Button");
                Settle();
                // The continue button is tapped only if the show is open by now; otherwise the tap
                // on the day has already finished the claim.
                if (_game.PopupName == nameof(RewardsShowPopup))
                    _game.Tap("ContinueButton");
            },
        };
    }

    private Place PrizeWheelJackpot()
    {
        var wheel = PrizeWheelHandler.Current!;
        return new(
            rewards =>
            {
                // The jackpot has members for gems, energy, boosters and items. Other kinds of
                // reward are dropped here.
                PrizeWheelConfig.PrizeWheelJackpotConfig jackpot = new()
                {
                    Level = 1,
                    GemReward = AmountOf(rewards, Gem),
                    EnergyReward = AmountOf(rewards, Energy),
                    BoosterRewards = Boosters(rewards, (id, amount) => new LevelBoosterReward { ID = id, Amount = amount }),
                    ItemRewards = Items(rewards, CreateDayItem),
                };
                // The wheel gets a single slice with probability 1, so no other slice can win. Its
                // JackpotLevel of 1 must match the Level of the jackpot above, which links the
                // slice to these rewards.
                wheel.WheelConfig = new()
                {
                    SpinDataList = [new() { ItemDataList = [new() { JackpotLevel = 1, Probability = 1 }] }],
                    JackpotHitLevels = [jackpot],
                };
                // Coins alone leave the jackpot empty, so null is returned and the test skips that
                // set. The set of six keeps its gems, booster and chest, and just these are
                // expected, because the test takes its expectation from the returned record.
                return ReturnIfReadable(jackpot, rewards);
            },
            () =>
            {
                // Each round completes a spin, so the spins are reset before the wheel opens
                // again.
                Player.User.ResetPrizeWheelSpins();
                PopupManager.Open<PrizeWheelPopup>(popup => popup.Initialize());
            },
            () => GetOpenPopup<PrizeWheelPopup>() is { } popup ? wheel.GetRewards(popup.WinningSlice) : [],
            () =>
            {
                // Completes the spin directly, with no payment, for the slice that the popup has
                // chosen. The shown rewards are read from that same slice, so both sides of the
                // comparison refer to one result.
                if (GetOpenPopup<PrizeWheelPopup>() is { } popup)
                    wheel.CompleteSpinAndGrantReward(
                        new(0, SpinPaymentKind.Nothing, IsGolden: false),
                        popup.WinningSlice,
                        hasStartedYesterday: false
                    );
            }
        );
    }

    private Place EndlessTreasureStep()
    {
        var trail = EndlessTreasureHandler.Current!;
        return new(
            rewards =>
            {
                var step = trail.GetStep(0)!;
                // The claim goes through ClaimFreeStep, so the step must carry the ID of the free
                // package.
                step.ProductId = EndlessTreasureLayout.FreePackageID;
                return WriteRewards(step, rewards);
            },
            () => PopupManager.Open<EndlessTreasurePopup>(popup => popup.Initialize(), trail.PopupViewName),
            () => GetRewardsBelow(GetOpenPopup<EndlessTreasurePopup>().Node.GetComponentInChildren<EndlessTreasureStepCard>()!.RewardRow),
            () => trail.ClaimFreeStep()
        );
    }

    /// <summary>The content check allows no empty step for sale, so this case is left out.</summary>
    private Place EndlessTreasurePackage()
    {
        var (trail, package) = (EndlessTreasureHandler.Current!, IAPController.GetPackagesConfig().GetEndlessPackages()[0]);
        return EndlessTreasureStep() with
        {
            WriteConfig = rewards =>
            {
                // Links the step to the package by its ID written as text, so that granting the
                // package pays the rewards of this step. Opening the popup and reading the rewards
                // stay as they are for the free step.
                trail.GetStep(0)!.ProductId = $"{package.ID}";
                return rewards.Length == 0 ? null : WriteRewards(trail.GetStep(0)!, rewards);
            },
            Claim = () => PurchaseGranter.GrantPackage(package, PendingPurchase.CreatePendingPurchase(package, click: default), Player),
        };
    }

    /// <summary>The season pass shows rewards individually even if they are marked to lie in a chest.</summary>
    private Place SeasonPassStepInChest()
    {
        var season = SeasonPassStep();
        return season with
        {
            WriteConfig = rewards =>
            {
                // The cast relies on WriteRewards returning the very step it was given. Currencies
                // are stored among the items too, so they are marked along with the real items,
                // while unlimited energy gets no mark.
                var present = (EndlessTreasureOfferData)season.WriteConfig(rewards)!;
                present.Items.ForEach(item => item.Chest = true);
                present.Boosters.ForEach(booster => booster.Chest = true);
                return present;
            },
        };
    }

    /// <summary>
    /// Each write puts a new reward object into the first phase, so chest marks from an earlier
    /// round can't remain.
    /// </summary>
    private Place SeasonPassStep()
    {
        var season = CurrentGame.Season!;
        var phase = season.TrackConfig.Phases[0];
        return new(
            rewards => WriteRewards(phase.Reward = new(), rewards),
            () =>
            {
                // The points reach exactly the total of the first phase, and the claimed list is
                // cut back to the free phase. This makes the first phase claimable again after the
                // previous round has claimed it.
                var record = season.SavedProgress;
                (record.Point, record.ClaimedRegularPhases) = (phase.TotalPoint, [SeasonPassItemEntity.FreePhaseID]);
                PopupManager.Open<SeasonPassTrackPopup>(popup => popup.Initialize(season));
            },
            () =>
                GetRewardsBelow(
                    GetOpenPopup<SeasonPassTrackPopup>()
                        .Node.GetComponentsInChildren<SeasonPassRewardTile>()
                        .Find(cell => cell.IsClaimable)
                        ?.Node
                ),
            () => GetOpenPopup<SeasonPassTrackPopup>().ClaimReward(phase, isPaid: false)
        );
    }

    private Place DailyChallengeTask()
    {
        // The task object also identifies its row in the popup, because the row is found by
        // comparing its config with this reference. The claim grants the reward data directly,
        // without completing the task.
        var task = CurrentChallenge.Config.TaskConfigList[0];
        return new(
            rewards => WriteRewards(task.RewardData, rewards),
            OpenParty,
            () =>
                GetRewardsBelow(
                    GetOpenPopup<DailyChallengeDayPopup>()
                        .Node.GetComponentsInChildren<DailyChallengeTaskRow>()
                        .Find(row => row.Config == task)!
                        .Node
                ),
            () => CurrentChallenge.GrantReward(task.RewardData, "default")
        );
    }

    /// <summary>
    /// This popup keeps the pictures of the big reward in a list of its own, so inactive ones are
    /// filtered out here.
    /// </summary>
    private Place DailyChallengeBigReward() =>
        new(
            rewards => WriteRewards(CurrentChallenge.Config.BigReward!, rewards),
            OpenParty,
            () => GetOpenPopup<DailyChallengeDayPopup>().BigRewardImages.Where(image => image.Node.Active).Select(image => image.Reward!),
            () => CurrentChallenge.GrantReward(CurrentChallenge.Config.BigReward!, "day")
        );

    /// <summary>
    /// The first week reward is written and granted, and it is read from the first step view found
    /// in the week track, so the two must stay in the same order.
    /// </summary>
    private Place DailyChallengeWeekStep() =>
        new(
            rewards => WriteRewards(CurrentChallenge.Week!.Rewards[0], rewards),
            OpenParty,
            () =>
                GetRewardsBelow(
                    GetOpenPopup<DailyChallengeDayPopup>().WeekTrack.Node.GetComponentInChildren<DailyChallengeWeekStepView>()!.Node
                ),
            () => CurrentChallenge.Week!.Rewards[0].GrantReward("test")
        );

    private static void OpenParty() => PopupManager.Open<DailyChallengeDayPopup>(popup => popup.Initialize(CurrentChallenge));

    private Place MakeoverTask()
    {
        // The task is looked up once, and both the config entry below and the claim refer to it.
        var task = _game.Master.MainBoardData.MetaData.FindActiveOrLastTask(Player.Meta)!;
        return new(
            rewards =>
            {
                var reward = CreateReward(rewards);
                BalanceConfig.GetActiveBalanceValues().BalanceLevelRewardConfig.XPShowConfig.ShowMetaTaskPopup = true;
                // Cleared so that rewards begun in an earlier round don't take the place of the
                // newly written ones.
                Player.Meta.BegunRewards = null;
                BalanceConfig.GetActiveBalanceValues().BalanceMetaTaskConfig.MetaCharacterRewardList =
                [
                    new()
                    {
                        // Level and number must equal those of the looked-up task, because they
                        // tie the reward to it. Replacing the whole list leaves no other entry
                        // that could match.
                        CharacterLevel = task.Level,
                        TaskNo = task.TaskNo,
                        MetaCharacterReward = reward,
                    },
                ];
                return reward;
            },
            () => MetaTasksPopup.Open(),
            () => GetRewardsBelow(GetOpenPopup<MetaTasksPopup>().RewardsRow),
            () => MakeoverRewards.GrantTaskRewards(task)
        );
    }

    private static Place InboxMail()
    {
        // The delegates share this variable and not the object in it, so opening and claiming use
        // the letter that the latest write has put here. The empty one is replaced before the
        // popup opens.
        CouponModel letter = new();
        return new(
            rewards =>
            {
                // Unlimited energy has no member in a letter. As the only reward it leaves the
                // letter empty, and the set is skipped.
                letter = new()
                {
                    CouponId = "letter",
                    Items = Items(rewards, (set, level, amount) => new CouponItemReward
                        {
                            SetId = set,
                            Level = level,
                            Quantity = amount,
                        }),
                    Boosters = Boosters(rewards, (id, amount) => new CouponBoosterReward { Id = id, Quantity = amount }),
                    Currencies = Currencies(rewards, (id, amount) => new CouponCurrencyReward { Id = id, Quantity = amount }),
                };
                return ReturnIfReadable(letter, rewards);
            },
            () => PopupManager.Open<InboxMailPopup>(popup => popup.Initialize(new(letter))),
            () => GetRewardsBelow(GetOpenPopup<InboxMailPopup>().RewardGridLayout),
            () => letter.GrantReward("inbox")
        );
    }

    private static Place CardStarShopChest() =>
        new(
            rewards =>
            {
                // CreateReward is used just for its converted lists, and its unlimited energy is
                // not taken over.
                GameRangeBasedChestReward chest = new()
                {
                    ID = 1,
                    Items = CreateReward(rewards).Items,
                    Boosters = CreateReward(rewards).Boosters,
                    Collectables = CreateReward(rewards).Collectables,
                };
                // The store config is reduced to this chest, because the claim buys every chest in
                // StarStoreChests and further ones would add to the gains.
                CurrentAlbum.AlbumConfig.StarStoreConfig.ChestConfigs = [new() { Reward = chest }];
                return ReturnIfReadable(chest, rewards);
            },
            () => PopupManager.Open<CardAlbumStarStorePopup>(popup => popup.Initialize(CurrentAlbum)),
            () => GetRewardsBelow(GetOpenPopup<CardAlbumStarStorePopup>().ChestRow),
            () =>
            {
                foreach (var chest in CurrentAlbum.StarStoreChests)
                    CurrentAlbum.BuyStarStoreChest(chest);
            }
        );

    /// <summary>
    /// No set is skipped here: CreateReward has a member for each kind of tested reward, and the
    /// assignment itself returns the record.
    /// </summary>
    private static Place CompleteCardAlbum() =>
        new(
            rewards => CurrentAlbum.AlbumConfig.Reward = CreateReward(rewards),
            () => PopupManager.Open<CardAlbumMainPopup>(popup => popup.Initialize(CurrentAlbum)),
            () => GetRewardsBelow(GetOpenPopup<CardAlbumMainPopup>().AlbumRewards),
            () => CurrentAlbum.AlbumConfig.Reward.GrantReward("test")
        );

    private Place SpecialOffer()
    {
        var offer = SpecialOfferHandler.FindOfferConfig("double_treat")!;
        return new(
            rewards =>
            {
                // BoosterCountById gets one element, the count of booster 1. The rewards are
                // filtered by kind first because AmountOf compares nothing but IDs: the card pack
                // has set ID 1 as well and would otherwise count as a booster.
                offer.Packages[0].Rewards = new()
                {
                    GemAmount = AmountOf(rewards, Gem),
                    EnergyAmount = AmountOf(rewards, Energy),
                    BoosterCountById = [AmountOf(rewards.Where(reward => reward.Kind == GameRewardType.Booster), 1)],
                    BundleItemsExtra = Items(rewards, (set, level, amount) => new PackageItem
                        {
                            SetID = set,
                            LevelID = level,
                            Amount = amount,
                        }),
                };
                // The expectation comes from the contents that the shop derives from the package,
                // not from the package itself.
                return ReturnIfReadable(ShopSpecialOfferPackage.GetPackageContents(offer, 0), rewards);
            },
            () =>
            {
                // An empty package isn't offered at all, so no popup is requested for it, and
                // reading the rewards copes with the missing popup.
                if (!ShopSpecialOfferPackage.GetPackageContents(offer, 0).IsEmpty)
                    _game.CallCheat("ShowOffer");
            },
            () => GetRewardsBelow(GetOpenPopup<SpecialOfferPopup>()?.Node.GetComponentInChildren<SpecialOfferPackageView>()!.RewardsParent),
            () => SpecialOfferHandler.GrantGift(ShopSpecialOfferPackage.GetPackageContents(offer, 0), "test")
        );
    }

    /// <summary>Returns null if the config has no member for the only reward.</summary>
    private static IReward? ReturnIfReadable(IReward record, RewardEntry[] rewards) =>
        rewards.Length == 1 && !record.GetUncheckedEntries().Any() ? null : record;

    /// <summary>
    /// Adds up all entries with this ID, whatever their kind, and returns 0 if there are none.
    /// </summary>
    private static int AmountOf(IEnumerable<RewardEntry> rewards, int id) =>
        rewards.Where(reward => reward.Id == id).Sum(reward => reward.Amount);

    private static List<T> Currencies<T>(RewardEntry[] rewards, Func<int, int, T> make) =>
        [.. rewards.Where(reward => reward.Kind == GameRewardType.Collectable).Select(reward => make(reward.Id, reward.Amount))];

    private static List<T> Boosters<T>(RewardEntry[] rewards, Func<int, int, T> make) =>
        [.. rewards.Where(reward => reward.Kind == GameRewardType.Booster).Select(reward => make(reward.Id, reward.Amount))];

    /// <summary>
    /// For items, the ID of a reward is the ID of its set: three pink chests of level 1 arrive as
    /// make(170, 1, 3).
    /// </summary>
    private static List<T> Items<T>(RewardEntry[] rewards, Func<int, int, int, T> make) =>
        [.. rewards.Where(reward => reward.Kind == GameRewardType.Item).Select(reward => make(reward.Id, reward.Level, reward.Amount))];

    private static DailyRewardItem CreateDayItem(int set, int level, int amount) =>
        new()
        {
            Id = set,
            Level = level,
            Quantity = amount,
        };

    /// <summary>
    /// Set and level are joined into one key, so set 170 at level 1 becomes 170_1. Unlimited energy
    /// is written as level 1 whatever amount the entry has, which works because the test compares
    /// against this record and not against the entry.
    /// </summary>
    private static GameMainReward CreateReward(RewardEntry[] rewards) =>
        new()
        {
            Items = Items(rewards, (set, level, amount) => new GameItemReward { SetIDLevel = $"{set}_{level}", Quantity = amount }),
            Boosters = Boosters(rewards, (id, amount) => new GameBoosterReward { Id = id, Quantity = amount }),
            Collectables = Currencies(rewards, (id, amount) => new GameCollectableReward { Id = id, Quantity = amount }),
            UnlimitedEnergy = rewards.Any(reward => reward.Kind == GameRewardType.UnlimitedEnergy) ? new() { Level = 1 } : null,
        };

    /// <summary>
    /// Returns the day itself and never null, so the calendar tries all sets, including the empty
    /// one.
    /// </summary>
    private static DailyRewardData WriteRewards(DailyRewardData day, RewardEntry[] rewards)
    {
        day.Currencies = Currencies(rewards, (id, amount) => new DailyRewardCurrency { Id = id, Quantity = amount });
        day.GameplayBoosters = Boosters(rewards, (id, amount) => new DailyRewardGameplayBooster { Id = id, Quantity = amount });
        // The duration is fixed and not taken from the entry. Null removes the energy of the
        // previous round.
        day.UnlimitedEnergy = rewards.Any(reward => reward.Kind == GameRewardType.UnlimitedEnergy) ? new() { Duration = 5 } : null;
        // A day has room for one item, so the first is taken, or null if there is none.
        day.Item = Items(rewards, CreateDayItem).FirstOrDefault();
        day.SurpriseBox = false;
        return day;
    }

    private static EndlessTreasureOfferData WriteRewards(EndlessTreasureOfferData step, RewardEntry[] rewards)
    {
        // This config has no list for currencies, so they become items of level 1 with the
        // currency ID as set ID: 5 gems turn into Item(Gem, 1, 5).
        step.Items = [.. Items(rewards, Item), .. Currencies(rewards, (id, amount) => Item(id, 1, amount))];
        step.Boosters = Boosters(rewards, (id, amount) => new EndlessTreasureBooster { Id = id, Quantity = amount });
        step.UnlimitedEnergy = rewards.Any(reward => reward.Kind == GameRewardType.UnlimitedEnergy) ? new() { Level = 1 } : null;
        return step;

        static EndlessTreasureItem Item(int set, int level, int amount) =>
            new()
            {
                SetId = set,
                Level = level,
                Quantity = amount,
            };
    }

    /// <summary>
    /// Items by range and reward boxes are emptied first, because they would add rewards beyond the
    /// tested ones.
    /// </summary>
    private static IReward? WriteRewards(DailyChallengeRewardData reward, RewardEntry[] rewards)
    {
        (reward.RangeBasedItems, reward.RewardBoxItems) = ([], []);
        // Quantities are drawn from weighted lists here. Just builds a list with a single choice,
        // so an amount of 3 always yields 3 and the expected rewards can be compared exactly.
        reward.Items = Items(rewards, (set, level, amount) => new ChallengeItemReward
            {
                SetId = set,
                Level = level,
                QuantityWeightList = Just(amount),
            });
        reward.Boosters = Boosters(rewards, (id, amount) => new ChallengeBoosterReward { Id = id, QuantityWeightList = Just(amount) });
        reward.Collectables = Currencies(rewards, (id, amount) =>
            new ChallengeCollectableReward { Id = id, QuantityWeightList = Just(amount) }
        );
        return ReturnIfReadable(reward, rewards);

        static List<QuantityWeight> Just(int amount) => [new() { Amount = amount, Weight = 1 }];
    }
}
