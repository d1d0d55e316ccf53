/*
 * Looks for values in one configuration object that contradict each other or make a feature
 * useless, and words the first finding as a short message. FindErrorInValues is the entry to all
 * of it: a type switch whose simple conditions stand in the patterns, while conditions that need a
 * search or a calculation call a helper below. A helper returns null or false when it finds
 * nothing, which makes the switch move on to its next arm. Nothing is stored between calls, though
 * the results also depend on CurrentGame.MainBoardData for boosters and on the current UTC year
 * for AnchorYear.
 */
namespace Workbench;

// Finds errors within a single configuration object. Missing members are reported by <see cref="RequiredContentAttribute"/> instead.
internal static partial class ConfigValueChecks
{
    /// <summary>
    /// Sets how far a WeekPart may reach: 2 * 7 = 14 for StartDay and DurationDays together. A part
    /// with StartDay 4 and DurationDays 12 comes to 16, and the message says that it is cut after
    /// 14 - 4 = 10 days.
    /// </summary>
    private const int DaysInWeek = 7;

    /// <summary>
    /// The first matching arm decides, so general arms must not move above the special ones they
    /// depend on. Worked cases: bank values of 100, 0 and 5 contain a 0 but add up to 105, so they
    /// are reported, while three zeros mean that there is no bank. Steps that need 10, 0 and 20
    /// points are mixed, and FindIndex gives 1, so the message names step 2. With SeasonsPerCycle 4
    /// and five Seasons, ElementAtOrDefault(4) finds the fifth, which is beyond the cycle.
    /// Customers.Values.Max() runs only after Count is known to be above 0, as it throws on an
    /// empty collection.
    /// </summary>
    private static string? FindErrorInValues(object config) =>
        config switch
        {
            PackageEntry { PriceCent: < 1 } => "it has no price",
            PackageEntry entry
                when entry.OwnContents.Boosters.FirstOrDefault(sold => CurrentGame.MainBoardData.GetBoosterItemData(sold.BoosterID) == null)
                    is { } sold => $"there is no booster {sold.BoosterID}",
            ShelfSlotConfig { IsPriceValid: false } => "it has no price",
            ShelfSlotConfig { Type: ShelfSlotPriceType.Free, GemCost: > 0 } =>
                "it is free in spite of its price: a Type of 2 asks for gems",
            BalanceEnergyRefillCostModel refill when EnergyPopup.GetRefillPrice(refill, paidRefills: 100) < 1 =>
                "a refill costs nothing, sooner or later",
            SafeData safe when safe.GemRewardConsecutive.Count == 0 != (safe.MinMaxGems.Count == 0) =>
                "there is no safe without GemRewardConsecutive and MinMaxGems",
            DailySuppliesItemConfig slot when slot.GetUncheckedEntries().Count() != 1 => "a slot sells one thing",
            HotSalesConfig { Disable: false, Slots.Count: > 0, HasItemsToSell: false } => "a sale needs slots, and things to sell",
            HotSalesConfig { GemRefreshCap: > 0, RefreshGemPrice: < 1 } => "new goods cost nothing",
            _ when FindDuplicateLevel(config) is { } level => $"it has two rows for level {level}",
            BalanceCalendarConfigModel { ChestConfigList.Count: 0 } or BalanceCalendarConfigModel { DailyRewardDataList.Count: 0 } =>
                "without gifts and chests there is no calendar: if that is meant, qr_calendar_config switches it off by \"Disabled\": true",
            SeasonPassConfig { SeasonPasses.Count: 0 } =>
                "without any season nobody gets what she has earned in hers: \"Enabled\": false ends a season and pays",
            DailyRewardUnlimitedEnergy { Duration: > 24 * 60 } energy =>
                $"it gives energy without limit for {energy.Duration / 60} hours: a Duration of 5 is five minutes",
            BalanceCalendarConfigModel.BalanceCalendarChestModel { CanOpen: false } =>
                "it never opens: it lacks a table that it draws from (count, kinds, minutes, gems, energy, booster, item set, level)",
            BalanceCalendarConfigModel.BalanceCalendarChestModel chest when CalendarChestPicker.CanGiveEmptyReward(chest.ChestData) =>
                "a table that it draws from lacks a Value",
            BalanceRewardedAdConfigModelItem ads when ads.RewardedAdEnergyRewardList.Exists(energy => energy < 1) =>
                "one of its clips brings no energy",
            PrizeWheelConfig wheels when FindEmptyJackpot(wheels) is { } jackpot => $"nothing is in jackpot {jackpot}",
            PrizeWheelItemData slice when CountRewardKinds(slice) != 1 => "a slice of the wheel holds one kind of thing",
            TaskCurrencyReward { CurrencyType: not (CurrencyType.COIN or CurrencyType.GEM) } =>
                "a customer in a hurry pays only coins and gems",
            TimeLimitedTaskLevelRange bucket when bucket.TaskRewards.Length != bucket.TaskGoals.Length =>
                "each task needs its pay, and each pay a task",
            ItemLinkConfig { ArchiveLevel: > 0, ArchiveReward: null } => "who trades it in gets nothing",
            RecurringEventConfigItem { ID: > 0 and not FeatureIDs.MiniBoardProgression, Disable: false, Rewards.Count: 0 } =>
                "an event needs steps",
            RecurringEventConfigItem track
                when track.CurrencyRewardEconomy.Exists(points => points < 1)
                    || track.BoardTaskEventPointEconomy is { Count: > 0 } customers && customers.Values.Max() < 1 =>
                "what is to bring points brings none",
            RecurringEventConfigItem { ID: FeatureIDs.Rush } rush
                when rush.Rewards.Exists(step => step.SupRewards.Exists(prize => prize.NeededPoint < 1)) => "its small prizes need points",
            // Events without points need none in any step.
            RecurringEventConfigItem track when track.Rewards.Select(step => step.NeededPoint > 0).Distinct().Count() > 1 =>
                $"step {track.Rewards.FindIndex(step => step.NeededPoint < 1) + 1} needs no points",
            _ when HasNoPointSource(config) => "nothing can be earned in it",
            SeasonPassJsonData { SuperPassActive: true, SuperPointMultiplier: <= 0 } => "who buys its super pass earns no points",
            SeasonPassJsonData season
                when new[] { season.BonusBankTotalGem, season.BonusBankPerPhasePoint, season.BonusBankPhaseGainedGem } is var bank
                    && bank.Contains(0)
                    && bank.Sum() > 0 => "its bank never fills",
            CardPackConfig { UseReplace: true, UseGemForReplace: true } packs when packs.SlotGemPrices.DefaultIfEmpty().Min() < 1 =>
                "cards are drawn anew for nothing",
            EventBoardConfigItem { Disabled: false, UseDefaultEnergies: false, SpecialEnergyInitialCount: < 1 } =>
                "players begin without energy",
            DailyChallengeConfig parties
                when parties.Weeks.Any() && parties.Days.SelectMany(day => day.GetAllTasks()).Any(job => job.WeeklyPoint < 1) =>
                "some of its jobs bring no WeeklyPoint",
            ChestConfig chest when chest.ChargeTime > 0 != chest.GemSkipAmount > 0 =>
                "it needs both a ChargeTime and a GemSkipAmount, or neither: then it opens at once",
            LevelUpReward chest
                when chest.MaxCoinCount < chest.MinCoinCount
                    || chest.MaxGemCount < chest.MinGemCount
                    || chest.MaxEnergyCount < chest.MinEnergyCount => "it holds less at most than at least",
            PerishableConfig { SpawnedItems.Count: 0 } box when !box.UseIndexedSpawn || box.IndexedSpawnedItems.Count == 0 =>
                "it gives nothing",
            MiniBoardProgressionExtraConfigItem house when house.ConversionDataList.Exists(left => left.ItemSetIDLevel == "") =>
                "what is left over of a nameless piece is worth nothing",
            PickBoxConfig box when box.GetChoices(1).Any(table => table is not { Count: > 0 }) => "one of its three choices is missing",
            CalendarEventSlot { IsBoardEvent: false, EventID: < 1 } => "it names no event",
            SeasonPassJsonData { ArePhasesInOrder: false } => "its phases need the numbers from 1 on, each once",
            SeasonPassJsonData season when season.Phases.Find(phase => phase.TotalPoint < 1) is { } phase =>
                $"phase {phase.PhaseID} needs no points",
            FeatureCalendarConfig { WeeklyRotation: null } =>
                "without WeeklyRotation no event and no offer ever comes: name all, or begin with \"$base\": \"default_feature_calendar_config\"",
            FeatureCalendarConfig calendar when FindUnreachableWeek(calendar) is { } lost =>
                $"a week {lost} never comes: the cycle has one each from 0 to {calendar.WeeklyRotation!.CycleWeeks - 1}",
            FeatureCalendarConfig { DefaultBoardEventIndexes: [var first, ..] } calendar
                when !calendar.WeeklyRotation!.Weeks.Exists(week => week.FullWeekEvents?.Exists(slot => slot.IsBoardEvent) == true) =>
                $"board week {first} never comes: no FullWeekEvents of its Weeks hold an IsBoardEvent. If that is meant so, empty DefaultBoardEventIndexes",
            SeasonalCycleConfig { Seasons.Count: > 0 } cycle when !HasValidStartDate(cycle) =>
                "its first season begins on no date, or at no hour",
            SeasonalCycleConfig { Seasons.Count: > 0 } and ({ SeasonDurationDays: < 1 } or { SeasonsPerCycle: < 1 }) =>
                "its seasons last no time, or there are none in a cycle",
            SeasonalCycleConfig { Seasons.Count: > 0 } cycle
                when TimeSpan.FromSeconds(cycle.EndGapSeconds).TotalDays >= cycle.SeasonDurationDays =>
                $"its seasons end before they begin: EndGapSeconds is the pause within their {cycle.SeasonDurationDays} days",
            SeasonalCycleConfig cycle when cycle.Seasons.ElementAtOrDefault(cycle.SeasonsPerCycle) is { } lost =>
                $"{lost.ContentLabel} never comes: SeasonsPerCycle is {cycle.SeasonsPerCycle}, and there are {cycle.Seasons.Count} Seasons",
            SeasonalCycleConfig { Seasons.Count: > 0 } cycle when cycle.AnchorYear > DateTime.UtcNow.Year + 1 =>
                $"until {cycle.AnchorYear} it has no season",
            WeekPart part when part.StartDay + part.DurationDays > 2 * DaysInWeek =>
                $"it is cut after {2 * DaysInWeek - part.StartDay} days: a turn reaches into the next week at most",
            YearlyPeriod { StartMonth: < 1 or > 12 }
            or YearlyPeriod { EndMonth: < 1 or > 12 }
            or YearlyPeriod { StartDay: < 1 or > 31 }
            or YearlyPeriod { EndDay: < 1 or > 31 } => "it begins or ends on no day of the year",
            FeatureCalendarConfig { SeasonPassCycle: null }
            or FeatureCalendarConfig { CardCollectionCycle: null }
            or FeatureCalendarConfig { OfferCalendar: null } =>
                "it lacks a SeasonPassCycle, CardCollectionCycle or OfferCalendar: write {} for what is not to come, or begin with \"$base\"",
            OfferCalendarConfig offers when FindOfferWithoutDates(offers) is { } offer =>
                $"{offer} never comes: it has no dates in SeasonalDateRanges",
            OfferCalendarConfig offers when FindEmptyOfferList(offers) is { } list => $"{list} stands for a list of offers, which is empty",
            DynamicBoardTaskConfig { Enabled: true, BoardTaskLevelConfigList: null or [] } => "without a table of levels nobody comes",
            DynamicBoardTaskConfig { Enabled: true, ItemCoin: null or { Dict.Count: 0 } } => "customers pay only half without ItemCoin",
            DynamicBoardTaskConfig { Enabled: true, XpRewardSettings: null } => "some customers pay no stars without XpRewardSettings",
            JsonStringDictionary<int> pay when pay.Dict.Any(item => item.Key == "" || item.Value < 1) =>
                "it has an item that is worth nothing",
            TaskTierConfig { HasTaskSlots: false } => "nobody comes: its TaskTypes need a SlotCount",
            TaskTierConfig tier when tier.TaskTypes?.CountBy(kind => kind.DifficultyType).Any(kind => kind.Value > 1) == true =>
                "two of its TaskTypes are of one DifficultyType, and only one brings customers",
            TaskSlotModel { CustomGemTargets: null } kind when kind.GemMin < 1 || kind.GemMax < kind.GemMin =>
                "customers wish for trifles: it needs a GemMin, and a GemMax that is no less",
            IntroTaskLevelData { StaticTasks: { } intros } when intros.Exists(intro => intro is { TaskNo: < 1 } or { SeasonPoint: < 1 }) =>
                "its tasks need a TaskNo and SeasonPoint",
            IntroTaskLevelData { StaticTasks: { } intros } when FindTaskWithoutReward(intros) is { } intro =>
                $"task {intro} must pay coins and XP",
            BalanceBoardTaskConfigModel { BoardTaskData.TaskList: var list } when list.Exists(task => task.TaskNo < 1) =>
                "a task without TaskNo never comes",
            BalanceBoardTaskConfigModel list when FindTaskWithoutReward(list.BoardTaskData.TaskList) is { } task =>
                $"task {task} must pay coins and XP",
            EndlessTreasureConfig trail when trail.EndlessOfferDataList is { Count: > 0 } != trail.FashionOfferDataList is { Count: > 0 } =>
                "there is no trail without EndlessOfferDataList and DaduvOfferDataList",
            EndlessTreasureConfig { EndlessOfferDataList.Count: > 0 } trail
                when new[] { EndlessTreasureLayout.CreateStandard(trail), EndlessTreasureLayout.CreateFashion(trail) }.Any(way =>
                    way.AreRepeatedStepsFree(trail.ResetStepAtInit)
                ) => "the steps that repeat for ever need one with a price",
            SpecialOfferPackage { Rewards.OwnContents.IsEmpty: true } => "it sells nothing",
            _ => null,
        };

    /// <summary>
    /// Serves both the intro tasks and the normal task list. A task fails if either reward is below
    /// 1, so 0 coins with 20 XP is enough, and the first failing TaskNo is returned. The arms that
    /// reject a TaskNo below 1 come earlier in the switch, so the message never has to name a task
    /// 0.
    /// </summary>
    private static int? FindTaskWithoutReward(List<BoardTaskItem> tasks) => tasks.Find(task => task.CoinReward < 1 || task.XP < 1)?.TaskNo;

    /// <summary>
    /// One large pattern in which any alternative is enough for true. Objects of other types match
    /// none of them and give false, so the switch can call it without testing the type. As the
    /// alternatives are joined by or, their order does not change the result. Each must therefore
    /// state for itself when a disabled object is to be left alone.
    /// </summary>
    private static bool HasNoPointSource(object config) =>
        config
            is RecurringEventConfigItem
                {
                    // Disable has to be false in this alternative and in the next, or events that
                    // are switched off would be reported for lists they do not need. The empty
                    // list matters only for the four events named here.
                    Disable: false,
                    ID: FeatureIDs.PinataParty or FeatureIDs.DateNight or FeatureIDs.ArtStudio or FeatureIDs.Rush,
                    BoardTaskEventPointEconomy.Count: 0
                }
                or RecurringEventConfigItem
                {
                    // PinataParty and DateNight appear here again because they need both lists. An
                    // event of either kind with a filled BoardTaskEventPointEconomy and an empty
                    // CurrencyRewardEconomy is caught by this alternative. The two season patterns
                    // after it differ in one point: an enabled season is reported for a multiplier
                    // of 0 even without phases, a disabled one only if it has phases.
                    Disable: false,
                    ID: FeatureIDs.PinataParty or FeatureIDs.DateNight or FeatureIDs.GalacticDream,
                    CurrencyRewardEconomy.Count: 0
                }
                or SeasonPassConfigItem { Enabled: true, JsonData.DefaultPointMultiplier: 0 }
                or SeasonPassConfigItem { JsonData: { Phases.Count: > 0, DefaultPointMultiplier: 0 } }
                /// <summary>
                /// The first half applies to all events in the brackets, so none of them is
                /// reported while its MainConfig is null or disabled. An event added inside the
                /// brackets gets this condition without repeating it. Inside, one empty list is
                /// enough for a HatTrickConfigItem or GuessWhoConfigItem.
                /// </summary>
                or (
                    RecurringEventWithExtras { MainConfig.Disable: false }
                    and (
                        HatTrickConfigItem { ExtraConfig.EnergyStickConfigList.Count: 0 }
                        or HatTrickConfigItem { ExtraConfig.SpawnerList.Count: 0 }
                        or GuessWhoConfigItem { GuessWho: null or { HammerProbability.Length: 0 } or { SpawnerList.Count: 0 } }
                        or GalacticDreamConfigItem { ExtraConfig.SpawnerList.Count: 0 }
                        or MiniBoardProgressionConfigItem
                        {
                            // Each not covers only the braces right after it, and the and joins
                            // the two. The event is reported if the spawners cannot give items and
                            // the tasks cannot either, so one working way is enough to pass. A
                            // null MiniBoardProgression satisfies both halves and is reported.
                            MiniBoardProgression: not {
                                    // Describes a working spawner setup: the flag and all three
                                    // lists are needed. If SpawnRewardProbabilityList alone is
                                    // empty, this half counts as not working and the result rests
                                    // on the tasks.
                                    UseSpawnerForItemGet: true,
                                    SpawnerList.Count: > 0,
                                    SpawnerItemProbabilityList.Count: > 0,
                                    SpawnRewardProbabilityList.Count: > 0
                                }
                                and not { UseTasksForItemGet: true, TaskRewardConfigList.Count: > 0 }
                        }
                    )
                );

    /// <summary>Returns a week that is outside the cycle, or has the same index as an earlier one.</summary>
    private static int? FindUnreachableWeek(FeatureCalendarConfig calendar)
    {
        // CycleWeeks from this rotation is the limit for event weeks and offer weeks alike.
        var rotation = calendar.WeeklyRotation;
        // The arm for a null WeeklyRotation stands above the one that calls this method, so the
        // switch never depends on this exit. It keeps the method from failing if it is called from
        // elsewhere.
        if (rotation == null)
            return null;
        // Only the indexes are needed. Their order stays that of the configuration, so "earlier"
        // below means earlier in the list.
        var eventWeeks = rotation.Weeks.ConvertAll(week => week.WeekIndex);
        // Without an OfferCalendar there are no offer weeks to test, and the empty list makes the
        // loop skip them. The switch reports the missing calendar further down.
        var offerWeeks = calendar.OfferCalendar?.Weeks.ConvertAll(week => week.WeekIndex) ?? [];
        // The cast gives the collection expression a type, which foreach needs. Events and offers
        // are separate lists, so the same index in both is no duplicate. The second loop pairs
        // each index with its position.
        foreach (var weeks in (List<int>[])[eventWeeks, offerWeeks])
        foreach (var (position, week) in weeks.Index())
        {
            // The highest valid index is CycleWeeks - 1, the same bound that the message prints.
            // In a cycle of 6 weeks the index 6 is the first one too high.
            var isOutsideCycle = week < 0 || week >= rotation.CycleWeeks;
            // A number that occurs once is found at its own position, so the comparison is false.
            // For 2, 0, 2 the last entry has position 2, IndexOf gives 0, and week 2 is returned.
            var isDuplicate = weeks.IndexOf(week) < position;
            // Stops at the first bad week, so several mistakes show up one at a time. The returned
            // index may be negative or 0, and callers must treat both as a finding.
            if (isOutsideCycle || isDuplicate)
                return week;
        }
        // Reached when all listed indexes are distinct within their list and inside the cycle. It
        // does not mean that every week of the cycle is filled.
        return null;
    }

    /// <summary>
    /// Goes through the seasonal offers of each part of each week and stops at the first one that
    /// has no entry in SeasonalDateRanges. The comparison is exact, so a name that differs in case
    /// counts as missing. Null, the default for a string, means that all have a range.
    /// </summary>
    private static string? FindOfferWithoutDates(OfferCalendarConfig calendar) =>
        calendar
            .Weeks.SelectMany(week => week.Parts)
            .SelectMany(part => part.SeasonalOfferIDs)
            .FirstOrDefault(id => !calendar.SeasonalDateRanges.Exists(range => range.OfferID == id));

    /// <summary>Names that are not offer lists are checked by <see cref="ContentReferenceChecks"/>.</summary>
    private static string? FindEmptyOfferList(OfferCalendarConfig calendar) =>
        calendar
            .Weeks.SelectMany(week => week.Parts)
            .SelectMany(part => part.DefaultOfferIDs)
            .FirstOrDefault(id =>
                ContentNames.OfferListNames.Contains(id) && FeatureCalendarResolver.ResolveOfferId(id, calendar, 0) == id
            );

    /// <summary>
    /// Finds a level that occurs twice in a list of goods or ranks. The item sets play no part, so
    /// two different items of level 4 are a duplicate too.
    /// </summary>
    private static int? FindDuplicateLevel(object config)
    {
        // Both types give their items as text in SetIDLevel, from which the level is parsed below.
        // The empty default keeps the method harmless for the other types that the switch passes
        // in.
        IEnumerable<string> items = config switch
        {
            HotSalesCatalogueConfig.BoardItemSetConfig goods => goods.Items.Select(item => item.SetIDLevel),
            HotSalesRankConfig.BoardItemSetConfig ranks => ranks.Items.Select(item => item.SetIDLevel),
            _ => [],
        };
        // ParseItemInfo runs once for each item, but only when the next line reads the groups.
        var levels = items.GroupBy(item => ItemKeyParser.ParseItemInfo(item).Level);
        // The key is a plain number, and the ?. makes it nullable, so null can stand for "no
        // duplicate". For the levels 1, 2, 2 the group of 2 has two members and 2 is returned.
        return levels.FirstOrDefault(level => level.Count() > 1)?.Key;
    }

    /// <summary>
    /// Guards the arms about seasons: a cycle whose start is impossible gets that message first,
    /// before its durations and gaps are judged. The switch skips it for a cycle without seasons.
    /// </summary>
    private static bool HasValidStartDate(SeasonalCycleConfig cycle) =>
        cycle
            is {
                // Year and month come first because DateTime.DaysInMonth accepts only 1 to 9999
                // and 1 to 12 and throws otherwise. Once they have passed, it supplies the last
                // valid day, so day 31 is refused for April, which has 30. An hour of 24 is
                // refused as well, since midnight is hour 0.
                AnchorYear: >= 1 and <= 9999,
                AnchorMonth: >= 1 and <= 12,
                StartHourUTC: >= 0 and < 24,
                StartMinuteUTC: >= 0 and < 60,
                StartSecondUTC: >= 0 and < 60
            }
        && cycle.AnchorDay >= 1
        && cycle.AnchorDay <= DateTime.DaysInMonth(cycle.AnchorYear, cycle.AnchorMonth);

    /// <summary>
    /// Compares the JackpotLevel of each jackpot slice with the levels in JackpotHitLevels and
    /// returns the first without a partner. Casting to int? before FirstOrDefault keeps "none
    /// found" apart from a real level 0.
    /// </summary>
    private static int? FindEmptyJackpot(PrizeWheelConfig wheels) =>
        wheels
            .SpinDataList.SelectMany(wheel => wheel.ItemDataList)
            .Where(slice => slice.IsJackpot() && !wheels.JackpotHitLevels.Exists(hit => hit.Level == slice.JackpotLevel))
            .Select(slice => (int?)slice.JackpotLevel)
            .FirstOrDefault();

    /// <summary>
    /// The arm that calls this wants exactly 1. A slice with JackpotLevel 2 and EnergyAmount 10
    /// gives 2, an unfilled slice gives 0, and both are reported. Amounts below 1 are not counted,
    /// and a new kind of reward has to be added to the array or its slices would count as empty.
    /// </summary>
    private static int CountRewardKinds(PrizeWheelItemData slice) =>
        new[] { slice.BoosterID, slice.JackpotLevel, slice.SpawnerSetID, slice.EnergyAmount, slice.GemAmount }.Count(kind => kind > 0);
}
