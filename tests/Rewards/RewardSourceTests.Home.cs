/*
 * Builds reward sources for the calendar, prize wheel, endless treasure, season pass, daily
 * challenge, makeover, inbox, card album and special offers. Each factory method returns delegates
 * that write rewards to a config, open its popup, read the rewards shown and claim them. The
 * helpers at the end sort reward entries by kind and convert them to the types of each config.
 * GetConfigIfItCanContainRewards then reports null if a lone reward found no place. Writing
 * changes the live game state, so it must happen before the popup is opened. Variants copy another
 * source and replace some of its delegates.
 */
using static RibbonRoom.ShopPackagesConfig;

namespace Tests.RewardsTests;

public sealed partial class RewardSourceTests
{
    /// <summary>
    /// The query runs anew on each enumeration, so it returns the plates that exist in the whole
    /// node tree at that moment.
    /// </summary>
    private static IEnumerable<RewardEntry> RewardsPoppedOutOfChest =>
        Node.Root.GetComponentsInChildren<PopOutReward>().Select(plate => plate.Reward);

    private RewardSource CreateDailyCalendarSource()
    {
        // The list starts at 0 and the buttons at 1, so index 0 belongs to the Day1 button tapped
        // below.
        var day = CurrentGame.Features!.DailyCalendar.GetDailyRewards()[0];
        return new(
            rewards => WriteRewardsToConfig(day, rewards),
            () =>
            {
                // Fresh progress makes the first day claimable again, whatever was claimed before.
                // It must be in place before the calendar opens.
                Player.User.DailyReward = new(true);
                PopupManager.Open<CalendarPopup>(popup => popup.Initialize());
            },
            () => RewardsPoppedOutOfChest,
            () =>
            {
                _game.Tap("Day1/Button");
                // The rewards pop out of the chest after the tap, so the game runs briefly to let
                // the plates appear. A much longer wait could miss them. For the same reason, this
                // source is read after its claim.
                _game.RunFor(0.1f);
            }
        )
        {
            AreRewardsShownAfterClaim = true,
        };
    }

    /// <summary>
    /// Takes over the way of reading the plates and the flag for reading after the claim, and
    /// replaces what depends on the day.
    /// </summary>
    private RewardSource CreateCalendarSurpriseBoxSource()
    {
        var day = CurrentGame.Features!.DailyCalendar.GetDailyRewards()[6];
        return CreateDailyCalendarSource() with
        {
            WriteRewardsToConfig = rewards => WriteRewardsToConfig(day, rewards),
            OpenView = () =>
            {
                // With a progress of 6 days, the seventh is next. It has index 6 in the list and
                // the button Day7.
                Player.User.DailyReward = new(true) { TotalProgress = 6 };
                PopupManager.Open<CalendarPopup>(popup => popup.Initialize());
            },
            ClaimRewards = () =>
            {
                _game.Tap("Day7/Button");
                // The presentation popup does not appear in every case, so the button is tapped
                // only if that popup is open once the rewards have landed.
                WaitUntilRewardsHaveLanded();
                if (_game.PopupName == nameof(RewardPresentationPopup))
                    _game.Tap("ContinueButton");
            },
        };
    }

    private RewardSource CreatePrizeWheelJackpotSource()
    {
        var wheel = PrizeWheelHandler.Current!;
        return new(
            rewards =>
            {
                // The jackpot has single numbers for gems and energy and no member for other
                // currencies. A lone reward of coins is therefore not written anywhere,
                // GetAllRewards finds nothing, and the method returns null instead of the config.
                PrizeWheelConfig.PrizeWheelJackpotConfig jackpot = new()
                {
                    Level = 1,
                    GemReward = GetRewardAmount(rewards, GemId),
                    EnergyReward = GetRewardAmount(rewards, EnergyId),
                    BoosterRewards = CreateBoosterConfigs(rewards, (id, amount) => new LevelUpBoosterReward { ID = id, Amount = amount }),
                    ItemRewards = CreateItemConfigs(rewards, CreateDailyRewardItem),
                };
                // The wheel gets one slice with probability 1 that points to jackpot level 1. The
                // spin thus has a certain result, and the view and the claim are about the jackpot
                // written above.
                wheel.WheelConfig = new()
                {
                    SpinDataList = [new() { ItemDataList = [new() { JackpotLevel = 1, Probability = 1 }] }],
                    JackpotHitLevels = [jackpot],
                };
                return GetConfigIfItCanContainRewards(jackpot, rewards);
            },
            () =>
            {
                // Spins used earlier are reset before the popup opens, so that the wheel starts
                // from a fresh state.
                Player.User.ResetPrizeWheelSpins();
                PopupManager.Open<PrizeWheelPopup>(popup => popup.Initialize());
            },
            () => GetOpenPopup<PrizeWheelPopup>() is { } popup ? wheel.GetSliceRewards(popup.WinningSlice) : [],
            () =>
            {
                // The spin is completed through the handler, without waiting for an animation. It
                // uses the slice that the popup has chosen, the same one the view delegate reads.
                // Without an open popup, nothing is granted.
                if (GetOpenPopup<PrizeWheelPopup>() is { } popup)
                    wheel.CompleteSpinAndGrantReward(
                        new(0, SpinPaymentKind.Nothing, IsGolden: false),
                        popup.WinningSlice,
                        isSpinFromYesterday: false
                    );
            }
        );
    }

    private RewardSource CreateEndlessTreasureStepSource()
    {
        // Only the trail is captured, not its step: claiming moves the trail forward, so the
        // upcoming step has to be looked up again for each write.
        var trail = EndlessTreasureHandler.Current!;
        return new(
            rewards =>
            {
                var step = trail.GetUpcomingStep(0)!;
                // Marks the step as free, because the claim below goes through
                // ClaimRewardsOfFreeStep. The variant for sale puts a package id in the same
                // place.
                step.ProductId = EndlessTreasureTrail.FreeStepProductId;
                return WriteRewardsToConfig(step, rewards);
            },
            () => PopupManager.Open<EndlessTreasurePopup>(popup => popup.Initialize(), trail.PopupViewName),
            () =>
                GetRewardsShownInNode(
                    GetOpenPopup<EndlessTreasurePopup>().Node.GetComponentInChildren<EndlessTreasureStepCard>()!.RewardRow
                ),
            () => trail.ClaimRewardsOfFreeStep()
        );
    }

    /// <summary>The content check forbids steps for sale without rewards.</summary>
    private RewardSource CreateEndlessTreasurePackageSource()
    {
        // The first package stands for any product: the step refers to it by its id, and the claim
        // grants it as a purchase would.
        var (trail, package) = (EndlessTreasureHandler.Current!, IAPController.GetPackagesConfig().GetEndlessTreasurePackages()[0]);
        return CreateEndlessTreasureStepSource() with
        {
            WriteRewardsToConfig = rewards =>
            {
                // The id is written as text and must match the package that the claim grants,
                // since it links the step to its rewards.
                trail.GetUpcomingStep(0)!.ProductId = $"{package.ID}";
                return rewards.Length == 0 ? null : WriteRewardsToConfig(trail.GetUpcomingStep(0)!, rewards);
            },
            ClaimRewards = () =>
                PurchaseGranter.GrantPackage(package, PendingPurchase.CreatePendingPurchase(package, click: default), Player),
        };
    }

    /// <summary>The season pass shows even the rewards of a chest individually.</summary>
    private RewardSource CreateSeasonPassChestSource()
    {
        var season = CreateSeasonPassStepSource();
        return season with
        {
            WriteRewardsToConfig = rewards =>
            {
                // The cast holds because the season source writes to a RewardBundleData and
                // returns that same object, never null.
                var present = (RewardBundleData)season.WriteRewardsToConfig(rewards)!;
                // Currencies are stored among the items of a bundle, so this loop marks them as
                // chest contents too.
                present.Items.ForEach(item => item.Chest = true);
                present.Boosters.ForEach(booster => booster.Chest = true);
                return present;
            },
        };
    }

    /// <summary>
    /// Uses the first phase of the track and its free reward, as the claim says with
    /// isPaidPassReward.
    /// </summary>
    private RewardSource CreateSeasonPassStepSource()
    {
        var season = CurrentGame.Season!;
        var phase = season.TrackConfig.Phases[0];
        // Each write starts with a new reward object, so chest marks or unlimited energy set by an
        // earlier write cannot remain.
        return new(
            rewards => WriteRewardsToConfig(phase.Reward = new(), rewards),
            () =>
            {
                // The points are set to exactly what the phase needs, and the list of claimed
                // phases is reduced to the free phase. The tested phase is then reached but
                // unclaimed, so its tile can be found as claimable.
                var record = season.SavedSeasonProgress;
                (record.Point, record.ClaimedRegularPhases) = (phase.TotalPoint, [SavedSeasonEntity.FreePhaseId]);
                PopupManager.Open<SeasonPassTrackPopup>(popup => popup.Initialize(season));
            },
            () =>
                GetRewardsShownInNode(
                    GetOpenPopup<SeasonPassTrackPopup>()
                        .Node.GetComponentsInChildren<SeasonPassRewardTile>()
                        .Find(cell => cell.IsRewardClaimable)
                        ?.Node
                ),
            () => GetOpenPopup<SeasonPassTrackPopup>().ClaimReward(phase, isPaidPassReward: false)
        );
    }

    /// <summary>
    /// The row is found by comparing its config with the captured task, so the popup must be opened
    /// for the same day config. The rewards are written into the existing RewardData of the task
    /// instead of a new object.
    /// </summary>
    private RewardSource CreateDailyChallengeTaskSource()
    {
        var task = CurrentDailyChallenge.DayConfig.TaskConfigList[0];
        return new(
            rewards => WriteRewardsToConfig(task.RewardData, rewards),
            OpenDailyChallenge,
            () =>
                GetRewardsShownInNode(
                    GetOpenPopup<DailyChallengeDayPopup>()
                        .Node.GetComponentsInChildren<DailyChallengeTaskRow>()
                        .Find(row => row.Config == task)!
                        .Node
                ),
            () => CurrentDailyChallenge.GrantReward(task.RewardData, "default")
        );
    }

    /// <summary>
    /// The big reward has its own pictures instead of a common row. Inactive pictures are skipped,
    /// because the popup can have more of them than there are rewards.
    /// </summary>
    private RewardSource CreateDailyChallengeBigRewardSource() =>
        new(
            rewards => WriteRewardsToConfig(CurrentDailyChallenge.DayConfig.BigReward!, rewards),
            OpenDailyChallenge,
            () => GetOpenPopup<DailyChallengeDayPopup>().BigRewardViews.Where(image => image.Node.Active).Select(image => image.Reward!),
            () => CurrentDailyChallenge.GrantReward(CurrentDailyChallenge.DayConfig.BigReward!, "day")
        );

    /// <summary>
    /// The first reward view of the week bar has to correspond to the first entry of the week's
    /// rewards, which is the one written and granted here.
    /// </summary>
    private RewardSource CreateDailyChallengeWeekStepSource() =>
        new(
            rewards => WriteRewardsToConfig(CurrentDailyChallenge.WeekHandler!.Rewards[0], rewards),
            OpenDailyChallenge,
            () =>
                GetRewardsShownInNode(
                    GetOpenPopup<DailyChallengeDayPopup>().WeekRewardsBar.Node.GetComponentInChildren<DailyChallengeWeekRewardView>()!.Node
                ),
            () => CurrentDailyChallenge.WeekHandler!.Rewards[0].GrantReward("test")
        );

    /// <summary>
    /// Shared by the three daily challenge sources. The challenge is looked up when the popup
    /// opens, not when the source is created.
    /// </summary>
    private static void OpenDailyChallenge() => PopupManager.Open<DailyChallengeDayPopup>(popup => popup.Initialize(CurrentDailyChallenge));

    private RewardSource CreateMakeoverTaskSource()
    {
        // Falls back to the final task if the player has finished the others, so there is a task
        // to configure in either case.
        var task = CurrentGame.MainBoardData.MakeoverData.FindNextTaskOrElseFinalTask(Player.Meta)!;
        return new(
            rewards =>
            {
                // The reward is returned without a check for null, as it has members for items,
                // boosters, currencies and unlimited energy.
                var reward = CreateCombinedReward(rewards);
                BalanceConfig.GetActiveBalanceValues().LevelRewardsConfig.XPShowConfig.ShowMetaTaskPopup = true;
                // Rewards already begun are kept in the player's state, so they are cleared before
                // the new ones are configured.
                Player.Meta.BegunRewards = null;
                // The whole list is replaced by one entry with the level and number of the
                // captured task. The claim passes the same task, so it can find no other reward.
                BalanceConfig.GetActiveBalanceValues().MakeoverTasksConfig.MetaCharacterRewardList =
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
            () => MakeoverTaskPopup.Open(),
            () => GetRewardsShownInNode(GetOpenPopup<MakeoverTaskPopup>().RewardsRow),
            () => MakeoverRewardHandler.GrantTaskRewards(task)
        );
    }

    private static RewardSource CreateInboxMailSource()
    {
        // The delegates share this variable. Each write assigns a new coupon, and opening and
        // claiming use the latest one. The empty coupon merely serves until the first write.
        Coupon letter = new();
        return new(
            rewards =>
            {
                letter = new()
                {
                    CouponId = "letter",
                    Items = CreateItemConfigs(rewards, (set, level, amount) => new CouponItemReward
                        {
                            SetId = set,
                            Level = level,
                            Quantity = amount,
                        }),
                    Boosters = CreateBoosterConfigs(rewards, (id, amount) => new CouponBoosterReward { Id = id, Quantity = amount }),
                    Currencies = CreateCurrencyConfigs(rewards, (id, amount) => new CouponCurrencyReward { Id = id, Quantity = amount }),
                };
                return GetConfigIfItCanContainRewards(letter, rewards);
            },
            () => PopupManager.Open<InboxMailPopup>(popup => popup.Initialize(new(letter))),
            () => GetRewardsShownInNode(GetOpenPopup<InboxMailPopup>().RewardGridLayout),
            () => letter.GrantReward("inbox")
        );
    }

    /// <summary>
    /// A chest takes three lists from a combined reward but not its unlimited energy. A lone reward
    /// of that kind thus leaves the chest empty, and the write returns null.
    /// </summary>
    private static RewardSource CreateStarStoreChestSource() =>
        new(
            rewards =>
            {
                InstantChestReward chest = new()
                {
                    ID = 1,
                    Items = CreateCombinedReward(rewards).Items,
                    Boosters = CreateCombinedReward(rewards).Boosters,
                    Collectables = CreateCombinedReward(rewards).Collectables,
                };
                // The store is reduced to this one chest, so the row shows nothing else and the
                // loop in the claim buys just the rewards under test.
                CurrentAlbum.AlbumConfig.StarStoreConfig.ChestConfigs = [new() { Reward = chest }];
                return GetConfigIfItCanContainRewards(chest, rewards);
            },
            () => PopupManager.Open<CardAlbumStarStorePopup>(popup => popup.Initialize(CurrentAlbum)),
            () => GetRewardsShownInNode(GetOpenPopup<CardAlbumStarStorePopup>().ChestRow),
            () =>
            {
                foreach (var chest in CurrentAlbum.StarStoreChests)
                    CurrentAlbum.BuyStarStoreChest(chest);
            }
        );

    /// <summary>
    /// The assignment itself is the result of the write delegate: it stores the reward in the album
    /// and returns the same object.
    /// </summary>
    private static RewardSource CreateFullCardAlbumSource() =>
        new(
            rewards => CurrentAlbum.AlbumConfig.Reward = CreateCombinedReward(rewards),
            () => PopupManager.Open<CardAlbumMainPopup>(popup => popup.Initialize(CurrentAlbum)),
            () => GetRewardsShownInNode(GetOpenPopup<CardAlbumMainPopup>().AlbumRewardsParent),
            () => CurrentAlbum.AlbumConfig.Reward.GrantReward("test")
        );

    private RewardSource CreateSpecialOfferSource()
    {
        // The offer must exist under this name, and its first package is the one that is written,
        // shown and granted.
        var offer = SpecialOfferHandler.Current!.FindOfferConfig("double_treat")!;
        return new(
            rewards =>
            {
                // The package stores counts instead of a list of rewards, so several entries of
                // one kind are added up. Boosters are filtered first because GetRewardAmount
                // compares ids alone, and a currency could share the id 1. The list has one place,
                // so boosters with other ids are not written.
                offer.Packages[0].Rewards = new()
                {
                    GemAmount = GetRewardAmount(rewards, GemId),
                    EnergyAmount = GetRewardAmount(rewards, EnergyId),
                    BoosterCountById = [GetRewardAmount(rewards.Where(reward => reward.Kind == RewardKind.Booster), 1)],
                    BundleItemsExtra = CreateItemConfigs(rewards, (set, level, amount) => new PackageItem
                        {
                            SetID = set,
                            LevelID = level,
                            Amount = amount,
                        }),
                };
                // The check reads the contents derived from the offer, since these are what the
                // claim grants. They are computed again on each call and so reflect the rewards
                // just written.
                return GetConfigIfItCanContainRewards(ShopSpecialOfferPackage.GetPackageContents(offer, 0), rewards);
            },
            () =>
            {
                // An empty package is not offered. The cheat is skipped then, no popup opens, and
                // the view delegate passes null on instead of a row.
                if (!ShopSpecialOfferPackage.GetPackageContents(offer, 0).IsEmpty)
                    _game.CallCheat("ShowOffer");
            },
            () =>
                GetRewardsShownInNode(
                    GetOpenPopup<SpecialOfferPopup>()?.Node.GetComponentInChildren<SpecialOfferPackageView>()!.RewardsParent
                ),
            () => SpecialOfferHandler.GrantGift(ShopSpecialOfferPackage.GetPackageContents(offer, 0), "test")
        );
    }

    /// <summary>Returns null if the config has no member for its only reward.</summary>
    private static IReward? GetConfigIfItCanContainRewards(IReward config, RewardEntry[] rewards) =>
        rewards.Length == 1 && !config.GetAllRewards().Any() ? null : config;

    /// <summary>
    /// Equal ids add up, and a missing id gives 0: gem entries of 5 and 7 yield 12. The kind of
    /// reward is not compared.
    /// </summary>
    private static int GetRewardAmount(IEnumerable<RewardEntry> rewards, int rewardId) =>
        rewards.Where(reward => reward.Id == rewardId).Sum(reward => reward.Amount);

    /// <summary>
    /// Like the two methods below, this picks one kind of entry and keeps the order. Each entry
    /// becomes a config of its own, so duplicates are not combined. Other kinds are skipped, and
    /// without a match the list is empty. The callback lets configs with different member names
    /// share the filter.
    /// </summary>
    private static List<T> CreateCurrencyConfigs<T>(RewardEntry[] rewards, Func<int, int, T> createConfig) =>
        [.. rewards.Where(reward => reward.Kind == RewardKind.Collectable).Select(reward => createConfig(reward.Id, reward.Amount))];

    private static List<T> CreateBoosterConfigs<T>(RewardEntry[] rewards, Func<int, int, T> createConfig) =>
        [.. rewards.Where(reward => reward.Kind == RewardKind.Booster).Select(reward => createConfig(reward.Id, reward.Amount))];

    /// <summary>
    /// Items need the level as a third value, because set and level together identify an item.
    /// </summary>
    private static List<T> CreateItemConfigs<T>(RewardEntry[] rewards, Func<int, int, int, T> createConfig) =>
        [
            .. rewards
                .Where(reward => reward.Kind == RewardKind.Item)
                .Select(reward => createConfig(reward.Id, reward.ItemLevel, reward.Amount)),
        ];

    /// <summary>
    /// Passed as a callback for both the calendar and the jackpot, which use the same item type.
    /// </summary>
    private static DailyRewardItem CreateDailyRewardItem(int itemSetId, int level, int amount) =>
        new()
        {
            Id = itemSetId,
            Level = level,
            Quantity = amount,
        };

    /// <summary>
    /// Set and level are joined to one text, such as "11_2" for level 2 of set 11. Unlimited energy
    /// is written as level 1 whatever the amount of its entry, so the duration comes from the level
    /// and not from the given reward.
    /// </summary>
    private static CombinedReward CreateCombinedReward(RewardEntry[] rewards) =>
        new()
        {
            Items = CreateItemConfigs(rewards, (set, level, amount) =>
                new ConfiguredItemReward { SetIDLevel = $"{set}_{level}", Quantity = amount }
            ),
            Boosters = CreateBoosterConfigs(rewards, (id, amount) => new ConfiguredBoosterReward { Id = id, Quantity = amount }),
            Collectables = CreateCurrencyConfigs(rewards, (id, amount) => new ConfiguredCurrencyReward { Id = id, Quantity = amount }),
            UnlimitedEnergy = rewards.Any(reward => reward.Kind == RewardKind.UnlimitedEnergy) ? new() { Level = 1 } : null,
        };

    private static DailyRewardData WriteRewardsToConfig(DailyRewardData day, RewardEntry[] rewards)
    {
        day.Currencies = CreateCurrencyConfigs(rewards, (id, amount) => new CollectableReward { Id = id, Quantity = amount });
        day.GameplayBoosters = CreateBoosterConfigs(rewards, (id, amount) => new BoosterReward { Id = id, Quantity = amount });
        // The duration is in minutes and fixed at 5. The amount of the entry is not used, so a
        // test has to compare with five minutes.
        day.UnlimitedEnergy = rewards.Any(reward => reward.Kind == RewardKind.UnlimitedEnergy) ? new() { Duration = 5 } : null;
        // A day has room for one item, so the first is taken and further ones are dropped. Without
        // an item, the member becomes null and clears an earlier one.
        day.Item = CreateItemConfigs(rewards, CreateDailyRewardItem).FirstOrDefault();
        // The box would add a reward that is not among the given ones.
        day.SurpriseBox = false;
        return day;
    }

    private static RewardBundleData WriteRewardsToConfig(RewardBundleData step, RewardEntry[] rewards)
    {
        // A bundle has no list for currencies, so they are written as items of level 1 with the
        // currency id as set id. Five gems become set GemId, level 1, quantity 5. They follow the
        // real items in the list.
        step.Items = [.. CreateItemConfigs(rewards, Item), .. CreateCurrencyConfigs(rewards, (id, amount) => Item(id, 1, amount))];
        step.Boosters = CreateBoosterConfigs(rewards, (id, amount) => new BundledBoosterReward { Id = id, Quantity = amount });
        step.UnlimitedEnergy = rewards.Any(reward => reward.Kind == RewardKind.UnlimitedEnergy) ? new() { Level = 1 } : null;
        return step;

        static BundledItemReward Item(int set, int level, int amount) =>
            new()
            {
                SetId = set,
                Level = level,
                Quantity = amount,
            };
    }

    /// <summary>
    /// The random items and reward boxes are emptied first, so the reward contains nothing beyond
    /// the given entries. Unlimited energy is not written here; alone, it leads to null.
    /// </summary>
    private static IReward? WriteRewardsToConfig(DailyChallengeRewardData reward, RewardEntry[] rewards)
    {
        (reward.RangeBasedItems, reward.RewardBoxItems) = ([], []);
        reward.Items = CreateItemConfigs(rewards, (set, level, amount) => new DailyChallengeItemReward
            {
                SetId = set,
                Level = level,
                QuantityWeightList = Just(amount),
            });
        reward.Boosters = CreateBoosterConfigs(rewards, (id, amount) =>
            new DailyChallengeBoosterReward { Id = id, QuantityWeightList = Just(amount) }
        );
        reward.Collectables = CreateCurrencyConfigs(rewards, (id, amount) =>
            new DailyChallengeCollectableReward { Id = id, QuantityWeightList = Just(amount) }
        );
        return GetConfigIfItCanContainRewards(reward, rewards);

        // This config knows amounts only as weighted choices. A list with a single choice makes
        // the amount certain, so it can be compared with the given one.
        static List<DailyChallengeRewardAmountWeight> Just(int amount) => [new() { Amount = amount, Weight = 1 }];
    }
}
