/*
 * Checks one configuration object at a time and puts values that would misbehave in the game into
 * plain messages. FindFirstErrorInConfig is a type switch that returns one message or null. Its
 * harder conditions live in helpers, which hand back a yes or no, or the offending number or name
 * for the arm to put into its text. FindRewardErrors and FindMisplacedBoardWeekItems take another
 * route: both turn the object into reward entries through GetRewardEntries and can yield several
 * messages. The methods keep no state between calls, but the arm for packages looks boosters up in
 * CurrentGame.MainBoardData, so that has to be available first.
 */
namespace Workbench;

// Finds errors within a single configuration object.
internal static partial class ConfigValueChecks
{
    /// <summary>
    /// Used for the limit on EventWeekPartConfig, where StartDay and DurationDays together may
    /// reach 2 * 7 = 14 at most. With StartDay 5 and DurationDays 10 the sum is 15, so the arm
    /// matches and its message says that the events end after 14 - 5 = 9 days, not 10. A sum of
    /// exactly 14 passes.
    /// </summary>
    private const int DaysInWeek = 7;

    /// <summary>
    /// Arms are tried from top to bottom and the first match wins, so an object with two mistakes
    /// shows only the upper one. Some arms lean on earlier ones: the arm for a null WeeklyRotation
    /// must stay above those that write WeeklyRotation!, which would otherwise throw. Arms that
    /// start with _ run their helper on objects of any type, and the helper answers null or false
    /// for types it does not handle. An empty SlotGemPrices becomes a single 0 through
    /// DefaultIfEmpty, so it is reported, whereas Min alone would throw. Null means that no arm
    /// matched.
    /// </summary>
    private static string? FindFirstErrorInConfig(object config) =>
        config switch
        {
            PackageConfig { PriceCent: < 1 } => "PriceCent must be at least 1",
            PackageConfig entry
                when entry.ConfiguredContents.Boosters.FirstOrDefault(sold =>
                    CurrentGame.MainBoardData.GetBoosterData(sold.BoosterID) == null
                )
                    is { } sold => $"there is no booster {sold.BoosterID}",
            ShelfSlotConfig { IsPriceValid: false } => "a slot of Type 2 needs a GemCost of at least 1",
            ShelfSlotConfig { Type: ShelfSlotPriceType.Free, GemCost: > 0 } =>
                "Type 0 makes the slot free, but it has a GemCost: use Type 2 to sell it for gems",
            EnergyRefillPriceConfig refill when refill.GetPrice(paidRefillCount: 100) < 1 =>
                "refills become free after some purchases: raise InitialCost or Multiplier",
            GemSafeRules safe when safe.GemRewardConsecutive.Count == 0 != (safe.MinMaxGems.Count == 0) =>
                "the safe needs both GemRewardConsecutive and MinMaxGems",
            DailySuppliesItemConfig slot when slot.GetAllRewards().Count() != 1 => "a slot must sell exactly one reward",
            HotSalesConfig { Disable: false, Slots.Count: > 0, HasItemsToSell: false } =>
                "the sale needs at least one entry in Slots, and items in CatalogueConfig",
            HotSalesConfig { GemRefreshCap: > 0, RefreshGemPrice: < 1 } =>
                "players can refresh the sale for free: RefreshGemPrice must be at least 1",
            _ when FindDuplicateItemLevel(config) is { } level => $"Items has two entries for level {level}",
            CheckInCalendarConfig { ChestConfigList.Count: 0 } or CheckInCalendarConfig { DailyRewardDataList.Count: 0 } =>
                "the calendar needs DailyRewardDataList and ChestConfigList: to switch it off, set \"Disabled\": true in qr_calendar_config",
            SeasonPassConfig { SeasonPasses.Count: 0 } =>
                "without a season, players lose their unclaimed rewards: to end a season and give them out, set \"Enabled\": false",
            DailyRewardUnlimitedEnergy { Duration: > 24 * 60 } energy =>
                $"it gives unlimited energy for {energy.Duration / 60} hours: Duration is in minutes",
            CheckInCalendarConfig.CalendarChestConfig { HasCompleteRewardTables: false } =>
                "the chest never opens: it needs tables for count, kinds, minutes, gems, energy, booster, item set and level",
            CheckInCalendarConfig.CalendarChestConfig chest when CalendarChestRewardPicker.CanGiveEmptyReward(chest.ChestData) =>
                "the chest can turn out empty: each Value in its tables must be at least 1",
            RewardedAdsDayRangeConfig ads when ads.RewardedAdEnergyRewardList.Exists(energy => energy < 1) =>
                "each number in RewardedAdEnergyRewardList must be at least 1, or an ad gives no energy",
            PrizeWheelConfig wheels when FindUndefinedJackpotLevel(wheels) is { } jackpot =>
                $"a slice of the wheel leads to jackpot {jackpot}, which is not in JackpotHitLevels",
            PrizeWheelSliceData slice when CountRewardKinds(slice) != 1 => "a slice of the wheel must have exactly one kind of reward",
            TaskCurrencyReward { CurrencyType: not (CurrencyType.COIN or CurrencyType.GEM) } => "a timed task can give only coins and gems",
            TimeLimitedTasksForPlayerLevels bucket when bucket.TaskRewards.Length != bucket.TaskGoals.Length =>
                $"TaskGoals has {bucket.TaskGoals.Length} entries, but TaskRewards has {bucket.TaskRewards.Length}: each task needs one reward",
            ItemChainVersionConfig { ArchiveLevel: > 0, ArchiveReward: null } =>
                "players who trade in these items get nothing: add an ArchiveReward",
            RecurringEventMainConfig { ID: > 0 and not FeatureIDs.MiniBoardProgression, Disable: false, Rewards.Count: 0 } =>
                "an event needs at least one entry in Rewards",
            RecurringEventMainConfig track
                when track.CurrencyRewardEconomy.Exists(points => points < 1)
                    || track.BoardTaskEventPointEconomy is { Count: > 0 } customers && customers.Values.Max() < 1 =>
                "players cannot earn points: CurrencyRewardEconomy and BoardTaskEventPointEconomy must give at least 1",
            RecurringEventMainConfig { ID: FeatureIDs.Rush } rush
                when rush.Rewards.Exists(step => step.SupRewards.Exists(prize => prize.NeededPoint < 1)) =>
                "each reward in SupRewards needs a NeededPoint of at least 1",
            // Either all steps of an event need points, or none does.
            RecurringEventMainConfig track when track.Rewards.Select(step => step.NeededPoint > 0).Distinct().Count() > 1 =>
                $"step {track.Rewards.FindIndex(step => step.NeededPoint < 1) + 1} needs a NeededPoint of at least 1",
            _ when IsEventWithoutPointSource(config) =>
                "players cannot earn points or items in this event: a list or value that gives them is missing",
            SeasonTrackConfig { SuperPassActive: true, SuperPointMultiplier: <= 0 } =>
                "players with the super pass earn no points: SuperPointMultiplier must be above 0",
            SeasonTrackConfig season
                when new[] { season.BonusBankTotalGem, season.BonusBankPerPhasePoint, season.BonusBankPhaseGainedGem } is var bank
                    && bank.Contains(0)
                    && bank.Sum() > 0 =>
                "the bonus bank never fills: BonusBankTotalGem, BonusBankPerPhasePoint and BonusBankPhaseGainedGem must all be above 0, or all 0",
            CardPackConfig { UseReplace: true, UseGemForReplace: true } packs when packs.SlotGemPrices.DefaultIfEmpty().Min() < 1 =>
                "players can exchange cards for free: SlotGemPrices needs prices of at least 1",
            BoardWeekConfig { Disabled: false, UseDefaultEnergies: false, SpecialEnergyInitialCount: < 1 } =>
                "players start without energy: SpecialEnergyInitialCount must be at least 1",
            DailyChallengeConfig parties
                when parties.WeekConfigs.Any() && parties.DayConfigs.SelectMany(day => day.GetAllTasks()).Any(job => job.WeeklyPoint < 1) =>
                "each task needs a WeeklyPoint of at least 1",
            ChestConfig chest when chest.ChargeTime > 0 != chest.GemSkipAmount > 0 =>
                "a chest needs both ChargeTime and GemSkipAmount, or neither if it opens at once",
            LevelUpReward chest
                when chest.MaxCoinCount < chest.MinCoinCount
                    || chest.MaxGemCount < chest.MinGemCount
                    || chest.MaxEnergyCount < chest.MinEnergyCount =>
                "a maximum of the chest is below its minimum: compare MinCoinCount and MaxCoinCount, and the same for gems and energy",
            PerishableSpawnerConfig { SpawnedItems.Count: 0 } box when !box.UseIndexedSpawn || box.IndexedSpawnedItems.Count == 0 =>
                "the spawner gives no items: fill SpawnedItems",
            MiniBoardRoomsAndItemsConfig house when house.ConversionDataList.Exists(left => left.ItemSetIDLevel == "") =>
                "an entry of ConversionDataList has no ItemSetIDLevel",
            PickBoxConfig box when box.GetPossibleItemsOfEachChoice(1).Any(table => table is not { Count: > 0 }) =>
                "the box needs three choices: fill SpawnedItems1, SpawnedItems2 and SpawnedItems3",
            ScheduledEventConfig { IsBoardEvent: false, EventID: < 1 } => "EventID is missing",
            SeasonTrackConfig { ArePhasesNumberedWithoutGaps: false } => "PhaseID must count up from 1 without gaps",
            SeasonTrackConfig season when season.Phases.Find(phase => phase.TotalPoint < 1) is { } phase =>
                $"phase {phase.PhaseID} needs a TotalPoint of at least 1",
            FeatureCalendarConfig { WeeklyRotation: null } =>
                "without WeeklyRotation there are no events and no offers: add it, or start with \"$base\": \"default_feature_calendar_config\"",
            FeatureCalendarConfig calendar when FindIndexOfUnreachableWeek(calendar) is { } lost =>
                $"WeekIndex {lost} is outside the cycle or used twice: each week needs its own number from 0 to {calendar.WeeklyRotation!.CycleWeeks - 1}",
            FeatureCalendarConfig { DefaultBoardEventIndexes: [var first, ..] } calendar
                when !calendar.WeeklyRotation!.Weeks.Exists(week => week.FullWeekEvents?.Exists(slot => slot.IsBoardEvent) == true) =>
                $"board week {first} never starts: no entry of FullWeekEvents has \"IsBoardEvent\": true. If this is intended, empty DefaultBoardEventIndexes",
            SeasonalCycleConfig { Seasons.Count: > 0 } cycle when !HasValidStartDate(cycle) =>
                "the start of the first season is not a valid date and time: check AnchorYear, AnchorMonth, AnchorDay and StartHourUTC",
            SeasonalCycleConfig { Seasons.Count: > 0 } and ({ SeasonDurationDays: < 1 } or { SeasonsPerCycle: < 1 }) =>
                "SeasonDurationDays and SeasonsPerCycle must be at least 1",
            SeasonalCycleConfig { Seasons.Count: > 0 } cycle
                when TimeSpan.FromSeconds(cycle.EndGapSeconds).TotalDays >= cycle.SeasonDurationDays =>
                $"EndGapSeconds is as long as a season: the gap is part of its {cycle.SeasonDurationDays} days, so it must be shorter",
            SeasonalCycleConfig cycle when cycle.Seasons.ElementAtOrDefault(cycle.SeasonsPerCycle) is { } lost =>
                $"{lost.ContentLabel} is never used: SeasonsPerCycle is {cycle.SeasonsPerCycle}, but there are {cycle.Seasons.Count} Seasons",
            SeasonalCycleConfig { Seasons.Count: > 0 } cycle when cycle.AnchorYear > DateTime.UtcNow.Year + 1 =>
                $"there is no season before {cycle.AnchorYear}: check AnchorYear",
            EventWeekPartConfig part when part.StartDay + part.DurationDays > 2 * DaysInWeek =>
                $"these events end after {2 * DaysInWeek - part.StartDay} days, not {part.DurationDays}: an event cannot run beyond the end of the next week",
            YearlyPeriod { StartMonth: < 1 or > 12 }
            or YearlyPeriod { EndMonth: < 1 or > 12 }
            or YearlyPeriod { StartDay: < 1 or > 31 }
            or YearlyPeriod { EndDay: < 1 or > 31 } => "the start or end is not a valid date: months are 1 to 12, days 1 to 31",
            FeatureCalendarConfig { SeasonPassCycle: null }
            or FeatureCalendarConfig { CardCollectionCycle: null }
            or FeatureCalendarConfig { OfferCalendar: null } =>
                "SeasonPassCycle, CardCollectionCycle or OfferCalendar is missing: write {} to leave it out on purpose, or start with \"$base\"",
            OfferCalendarConfig offers when FindOfferWithoutDates(offers) is { } offer =>
                $"the offer {offer} never appears: it has no dates in SeasonalDateRanges",
            OfferCalendarConfig offers when FindEmptyOfferGroup(offers) is { } list => $"{list} refers to a list of offers that is empty",
            GeneratedTaskConfig { Enabled: true, BoardTaskLevelConfigList: null or [] } =>
                "players get no tasks: BoardTaskLevelConfigList is missing or empty",
            GeneratedTaskConfig { Enabled: true, ItemCoin: null or { Dict.Count: 0 } } =>
                "tasks give only half of their coins: ItemCoin is missing or empty",
            GeneratedTaskConfig { Enabled: true, XpRewardSettings: null } => "some tasks give no XP: XpRewardSettings is missing",
            JsonDictionaryWithStringKeys<int> pay when pay.Dict.Any(item => item.Key == "" || item.Value < 1) =>
                "each entry needs an item and a value of at least 1",
            TaskTierConfig { HasTaskSlots: false } => "players get no tasks: an entry of TaskTypes needs a SlotCount of at least 1",
            TaskTierConfig tier when tier.TaskTypes?.CountBy(kind => kind.DifficultyType).Any(kind => kind.Value > 1) == true =>
                "two entries of TaskTypes have the same DifficultyType, but only one is used",
            TaskSlotConfig { CustomGemPrices: null } kind when kind.GemMin < 1 || kind.GemMax < kind.GemMin =>
                "tasks ask for items that are too easy: GemMin must be at least 1, and GemMax not below it",
            IntroTaskLevelData { StaticTasks: { } intros } when intros.Exists(intro => intro is { TaskNo: < 1 } or { SeasonPoint: < 1 }) =>
                "each entry of StaticTasks needs a TaskNo and a SeasonPoint of at least 1",
            IntroTaskLevelData { StaticTasks: { } intros } when FindTaskNumberWithoutReward(intros) is { } intro =>
                $"task {intro} must give coins and XP",
            BoardTasksConfig { BoardTaskData.TaskList: var list } when list.Exists(task => task.TaskNo < 1) =>
                "a task never appears: it needs a TaskNo of at least 1",
            BoardTasksConfig list when FindTaskNumberWithoutReward(list.BoardTaskData.TaskList) is { } task =>
                $"task {task} must give coins and XP",
            EndlessTreasureConfig trail when trail.EndlessOfferDataList is { Count: > 0 } != trail.FashionOfferDataList is { Count: > 0 } =>
                "the treasure trail needs both EndlessOfferDataList and DaduvOfferDataList",
            EndlessTreasureConfig { EndlessOfferDataList.Count: > 0 } trail
                when new[] { EndlessTreasureTrail.CreateStandardTrail(trail), EndlessTreasureTrail.CreateFashionTrail(trail) }.Any(way =>
                    way.EndsAfterLastStep(trail.ResetStepAtInit)
                ) => "the steps that repeat at the end are all free: one of them needs a price",
            SpecialOfferPackageConfig { Rewards.ConfiguredContents.IsEmpty: true } => "the package is empty: fill Rewards",
            _ => null,
        };

    /// <summary>
    /// Both the coins and the XP must be at least 1, so a task with 50 coins and 0 XP is returned.
    /// Find stops at the first such task and gives null if there is none, which the ?. passes on as
    /// "no error". The switch tests for a TaskNo below 1 in an earlier arm, so the number in the
    /// message is one that a reader can look up.
    /// </summary>
    private static int? FindTaskNumberWithoutReward(List<CustomerTask> tasks) =>
        tasks.Find(task => task.CoinReward < 1 || task.XP < 1)?.TaskNo;

    /// <summary>
    /// The order of these arms carries the logic. Each arm that answers false for something
    /// switched off or absent stands above the arms that would answer true for the same object, so
    /// moving it down would bring reports about disabled events. A season is special: with Enabled
    /// false it is skipped only if it has no phases, so a disabled season that still lists phases
    /// is reported when its DefaultPointMultiplier is 0.
    /// </summary>
    private static bool IsEventWithoutPointSource(object config) =>
        config switch
        {
            RecurringEventMainConfig { Disable: true } => false,
            RecurringEventMainConfig
            {
                // Two arms are needed because the events differ in the lists they depend on.
                // ArtStudio and Rush are tested only for this list, GalacticDream only for
                // CurrencyRewardEconomy, and PinataParty and DateNight for both, so for these two
                // a single empty list is enough to be reported. The pattern matches an empty list,
                // but not a null one.
                BoardTaskEventPointEconomy.Count: 0,
                ID: FeatureIDs.PinataParty or FeatureIDs.DateNight or FeatureIDs.ArtStudio or FeatureIDs.Rush
            } => true,
            RecurringEventMainConfig
            {
                // An event that is listed in both arms gets here only if its
                // BoardTaskEventPointEconomy did not match above. A DateNight with three entries
                // there and none here is therefore still reported.
                CurrencyRewardEconomy.Count: 0,
                ID: FeatureIDs.PinataParty or FeatureIDs.DateNight or FeatureIDs.GalacticDream
            } => true,
            SeasonConfig { Enabled: false, JsonData.Phases: null or [] } => false,
            SeasonConfig { JsonData.DefaultPointMultiplier: 0 } => true,
            RecurringEventConfigBase { MainConfig: null or { Disable: true } } => false,
            HatTrickConfig { ExtraConfig.EnergyStickConfigList.Count: 0 } => true,
            HatTrickConfig { ExtraConfig.SpawnerList.Count: 0 } => true,
            GuessWhoConfig { GuessWho: null or { HammerProbability.Length: 0 } or { SpawnerList.Count: 0 } } => true,
            GalacticDreamConfig { ExtraConfig.SpawnerList.Count: 0 } => true,
            MiniBoardProgressionConfig miniBoard => !CanSpawnersGiveMiniBoardItems(miniBoard) && !CanTasksGiveMiniBoardItems(miniBoard),
            _ => false,
        };

    /// <summary>
    /// True only if the switch for spawners is on and all three lists have entries, so one empty
    /// list closes this way of getting items. A null MiniBoardProgression fails the pattern and
    /// gives false. That alone is no error: the caller reports the event only if
    /// CanTasksGiveMiniBoardItems is false as well.
    /// </summary>
    private static bool CanSpawnersGiveMiniBoardItems(MiniBoardProgressionConfig config) =>
        config.MiniBoardProgression
            is {
                UseSpawnerForItemGet: true,
                SpawnerList.Count: > 0,
                SpawnerItemProbabilityList.Count: > 0,
                SpawnRewardProbabilityList.Count: > 0
            };

    /// <summary>
    /// The second way to get items, which needs its own flag and at least one task reward. Filled
    /// lists do not count while the flag is false. An event that uses only tasks passes through
    /// this method even if its spawner lists are empty.
    /// </summary>
    private static bool CanTasksGiveMiniBoardItems(MiniBoardProgressionConfig config) =>
        config.MiniBoardProgression is { UseTasksForItemGet: true, TaskRewardConfigList.Count: > 0 };

    /// <summary>
    /// Returns the index of a week that never comes, because it is outside the cycle or an earlier week has the same index.
    /// </summary>
    private static int? FindIndexOfUnreachableWeek(FeatureCalendarConfig calendar)
    {
        // The rotation supplies CycleWeeks, which bounds the weeks of the offers as well as those
        // of the events.
        var rotation = calendar.WeeklyRotation;
        // The switch has already returned the message about a missing WeeklyRotation before it
        // calls this method, so null here just means that there is no cycle to compare with.
        if (rotation == null)
            return null;
        // ConvertAll keeps the order of the weeks, which the search for duplicates below depends
        // on.
        var eventWeeks = rotation.Weeks.ConvertAll(week => week.WeekIndex);
        // A calendar without offers counts as an empty list here. The missing OfferCalendar gets
        // its own message from a later arm of the switch, so it must not stop the check of the
        // event weeks.
        var offerWeeks = calendar.OfferCalendar?.Weeks.ConvertAll(week => week.WeekIndex) ?? [];
        // The two lists are searched one after the other and never merged, because week 2 may
        // rightly appear once among the events and once among the offers. Event weeks come first,
        // so their mistake is the one reported if both lists have one.
        foreach (var weeks in (List<int>[])[eventWeeks, offerWeeks])
        foreach (var (position, week) in weeks.Index())
        {
            // Indexes count from 0, so a cycle of 4 weeks accepts 0 to 3, and 4 is already
            // outside. With CycleWeeks at 0 the first week in either list is reported.
            var isOutsideCycle = week < 0 || week >= rotation.CycleWeeks;
            // IndexOf finds the first place of the number, so only a repetition has a position
            // above it. For the indexes 0, 1, 1 the last one stands at position 2, while IndexOf
            // gives 1, and 1 is returned. The first holder of the number is not flagged.
            var isDuplicate = weeks.IndexOf(week) < position;
            // The result is the number of the week and not its position in the list. It can be 0,
            // for example if two weeks have the index 0, so callers must test for null and not for
            // a value above 0.
            if (isOutsideCycle || isDuplicate)
                return week;
        }
        // Gaps are not looked for: with a cycle of 4, the weeks 0 and 2 alone also end here.
        return null;
    }

    /// <summary>
    /// Looks only at SeasonalOfferIDs, since these are the offers tied to entries of
    /// SeasonalDateRanges; DefaultOfferIDs have their own check in FindEmptyOfferGroup. One range
    /// with the same OfferID is enough, whatever its dates are. Returns the first name without a
    /// range, or null if every one has it.
    /// </summary>
    private static string? FindOfferWithoutDates(OfferCalendarConfig calendar) =>
        calendar
            .Weeks.SelectMany(week => week.Parts)
            .SelectMany(part => part.SeasonalOfferIDs)
            .FirstOrDefault(id => !calendar.SeasonalDateRanges.Exists(range => range.OfferID == id));

    /// <summary>Returns the name of an offer group that the calendar uses, but that contains no offers.</summary>
    private static string? FindEmptyOfferGroup(OfferCalendarConfig calendar) =>
        calendar
            .Weeks.SelectMany(week => week.Parts)
            .SelectMany(part => part.DefaultOfferIDs)
            .FirstOrDefault(id =>
                KnownContentNames.OfferGroupNames.Contains(id) && FeatureCalendar.GetOfferIdOrPickFromGroup(id, calendar, 0) == id
            );

    /// <summary>
    /// Only the level is compared, not the item set. Two entries for different sets on level 3
    /// therefore count as duplicates, because a list is expected to hold one entry for each level.
    /// </summary>
    private static int? FindDuplicateItemLevel(object config)
    {
        // The two nested types share a name but are separate, so each needs its own arm although
        // both read SetIDLevel. Any other object gives an empty sequence and ends as null, which
        // lets the switch call this method for every configuration object that reaches its arm.
        IEnumerable<string> items = config switch
        {
            HotSalesCatalogueConfig.BoardItemSetConfig goods => goods.Items.Select(item => item.SetIDLevel),
            HotSalesRankConfig.BoardItemSetConfig ranks => ranks.Items.Select(item => item.SetIDLevel),
            _ => [],
        };
        // Nothing is parsed on this line, since GroupBy waits until the result is read. Groups
        // come in the order in which their levels first appear.
        var levels = items.GroupBy(item => ItemKeyConverter.ParseItemInfo(item).Level);
        // For the levels 3, 5, 5, 3 the group of level 3 comes first and has two members, so 3 is
        // returned although the pair of fives is complete earlier. Without a group of two or more,
        // the ?. turns the missing group into null.
        return levels.FirstOrDefault(level => level.Count() > 1)?.Key;
    }

    /// <summary>
    /// Decides whether the anchor fields form a real moment, without building a DateTime that would
    /// throw on bad input. The switch calls it only for cycles that have seasons, so an empty cycle
    /// may leave its anchor unset.
    /// </summary>
    private static bool HasValidStartDate(SeasonalCycleConfig cycle) =>
        cycle
            is {
                // These ranges must be tested before the day. DateTime.DaysInMonth throws for a
                // year outside 1 to 9999 or a month outside 1 to 12, and && keeps it from being
                // called until both have passed. The last day then depends on the year: 29
                // February is accepted for 2024 and refused for 2023, where the month has 28 days.
                AnchorYear: >= 1 and <= 9999,
                AnchorMonth: >= 1 and <= 12,
                StartHourUTC: >= 0 and < 24,
                StartMinuteUTC: >= 0 and < 60,
                StartSecondUTC: >= 0 and < 60
            }
        && cycle.AnchorDay >= 1
        && cycle.AnchorDay <= DateTime.DaysInMonth(cycle.AnchorYear, cycle.AnchorMonth);

    /// <summary>
    /// Collects the jackpot slices of all wheels and returns the first level that no entry of
    /// JackpotHitLevels defines. The cast to int? matters: without it FirstOrDefault would give 0
    /// when all levels are defined, and the switch would take that 0 for an error.
    /// </summary>
    private static int? FindUndefinedJackpotLevel(PrizeWheelConfig wheels) =>
        wheels
            .SpinDataList.SelectMany(wheel => wheel.ItemDataList)
            .Where(slice => slice.IsJackpot() && !wheels.JackpotHitLevels.Exists(hit => hit.Level == slice.JackpotLevel))
            .Select(slice => (int?)slice.JackpotLevel)
            .FirstOrDefault();

    /// <summary>
    /// Counts the fields that hold a value above 0, so zero and negative values both mean "not
    /// set". The switch accepts a count of exactly 1: a slice with 50 gems and a booster gives 2
    /// and is reported, and so is a slice with nothing, which gives 0.
    /// </summary>
    private static int CountRewardKinds(PrizeWheelSliceData slice) =>
        new[] { slice.BoosterID, slice.JackpotLevel, slice.SpawnerSetID, slice.EnergyAmount, slice.GemAmount }.Count(kind => kind > 0);

    /// <summary>
    /// Brings different objects into one form, so that the checks of rewards need not know their
    /// types. A PackageItem becomes a list of one entry. An object that holds no reward gives an
    /// empty list, which looks the same as an empty reward, so callers that care must test the type
    /// themselves.
    /// </summary>
    private static List<RewardEntry> GetRewardEntries(object config) =>
        config switch
        {
            IReward reward => [.. reward.GetAllRewards()],
            PackageItem item => [RewardEntry.CreateForItem(item.SetID, item.LevelID, item.Amount)],
            _ => [],
        };

    /// <summary>
    /// Yields its messages lazily, so nothing is checked until a caller enumerates the result.
    /// Unlike the switch above, it goes on after the first mistake and reports each faulty entry.
    /// </summary>
    private static IEnumerable<string> FindRewardErrors(object config)
    {
        // Kept in a list because the entries are read several times below: for the count, for the
        // rewards themselves and for their chests.
        var entries = GetRewardEntries(config);
        // The test for IReward separates a reward without contents from an object that is no
        // reward at all, since both have no entries. Rewards that grant only event currency or a
        // jackpot have no entries either in some cases, so they are exempt.
        if (entries.Count == 0 && config is IReward && !GrantsEventCurrencyOrJackpot(config))
            yield return "the reward is empty";
        // The contents of chests are appended after the direct rewards, one level deep. An entry
        // that is no chest may have null as ChestContents, which adds nothing.
        foreach (var entry in entries.Concat(entries.SelectMany(entry => entry.ChestContents ?? [])))
        {
            var error = entry.FindError();
            // An error is dropped if IsRewardCheckedElsewhere accepts the entry. An item with Id
            // 12, ItemLevel 3 and Amount 1 is left out even if FindError objects to it, while the
            // same item with Amount 0 is reported here.
            if (error != null && !IsRewardCheckedElsewhere(entry, config))
                yield return $"{entry.GetDebugDescription()}: {error}";
        }
    }

    /// <summary>
    /// Names the objects whose gain lies in a field of their own, so that FindRewardErrors does not
    /// call them empty. It asks only whether an EventCurrencyReward is present, not how much it
    /// gives. A new kind of reward that grants something outside GetAllRewards has to be added
    /// here.
    /// </summary>
    private static bool GrantsEventCurrencyOrJackpot(object config) =>
        config
            is SmallRewardWithinStep { EventCurrencyReward: not null }
                or RecurringEventStepData { EventCurrencyReward: not null }
                or PrizeWheelSliceData { JackpotLevel: > 0 };

    /// <summary>Finds items of a board week in the configuration of other boards. They would have no effect there.</summary>
    private static IEnumerable<string> FindMisplacedBoardWeekItems(object config) =>
        from part in GetRewardEntries(config)
        where BoardWeekAndEventChecks.IsBoardWeekItem(part)
        select $"{part.GetDebugDescription()}: this item exists only on the board of its board week";

    /// <summary>
    /// True for items, which <see cref="ContentReferenceChecks"/> checks, and for the currency of an event, which the event can always
    /// grant.
    /// </summary>
    private static bool IsRewardCheckedElsewhere(RewardEntry reward, object config) =>
        reward is { Kind: RewardKind.Item, Id: > 0, ItemLevel: > 0, Amount: > 0 } || (config is EventCurrencyReward && reward.Amount > 0);
}
