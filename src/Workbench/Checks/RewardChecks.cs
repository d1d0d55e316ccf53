using System.Collections;
using Newtonsoft.Json.Serialization;

namespace Workbench;

/// <summary>What a record promises, asks or sells that the game can't do. The game itself leaves such a thing out.</summary>
internal static class RewardChecks
{
    private const int DaysInWeek = 7;

    private static readonly IContractResolver Contracts = new DefaultContractResolver();

    /// <summary>The faults of a record and of all that it holds, each with its place.</summary>
    /// <param name="isOfAWeek">A board week pays or sells it, and may do so with its own things.</param>
    public static IEnumerable<string> Faults(object? record, string place, bool isOfAWeek = false)
    {
        if (record is null)
            return [];
        isOfAWeek |=
            record is EventBoardConfigItem || record is PackageEntry { Goods.Items.Count: > 0 } package && ShopChecks.IsOfAWeek(package.ID);
        List<string> inner =
        [
            .. Contracts.ResolveContract(record.GetType()) switch
            {
                JsonObjectContract members => members
                    .Properties.Where(member => member is { Ignored: false, Readable: true, Writable: true })
                    .SelectMany(member => Faults(member.ValueProvider!.GetValue(record), $"{place}.{member.PropertyName}", isOfAWeek)),
                JsonDictionaryContract => ((IDictionary)record)
                    .Keys.Cast<object>()
                    .SelectMany(key => Faults(((IDictionary)record)[key], $"{place}.{key}", isOfAWeek)),
                JsonArrayContract => ((IEnumerable)record)
                    .Cast<object>()
                    .SelectMany((entry, i) => Faults(entry, $"{place}[{i}]", isOfAWeek)),
                _ => [],
            },
        ];
        // A prize is blamed where it stands, and not once more by the reward around it.
        return inner.Concat(
            (inner.Count == 0 && record is IReward reward ? FaultsOf(reward) : [])
                .Append(FaultOf(record))
                .Concat(inner.Count == 0 && !isOfAWeek ? FaultsOfStrangers(record) : [])
                .OfType<string>()
                .Select(fault => $"{place}: {fault}")
        );
    }

    private static IEnumerable<string> FaultsOf(IReward reward)
    {
        var parts = reward.Parts().ToList();
        if (
            parts.Count == 0
            && reward
                is not (
                    SupReward { EventCurrencyReward: not null }
                    or RecurringRewardData { EventCurrencyReward: not null }
                    or PrizeWheelItemData { JackpotLevel: > 0 }
                )
        )
            yield return "a reward of nothing";
        foreach (var part in parts)
            if (part.FindFault() is { } fault && !IsForOthers(part, reward))
                yield return $"{part.Describe()}: {fault}";
    }

    /// <summary>Elsewhere a board week's things leave an empty card, and bring nothing.</summary>
    private static IEnumerable<string> FaultsOfStrangers(object record) =>
        from part in record switch
        {
            IReward reward => reward.Parts(),
            BundleItemExtra item => [Prize.Item(item.SetID, item.LevelID, item.Amount)],
            _ => [],
        }
        where EventChecks.Owns(part)
        select $"{part.Describe()}: it can be had only on the board of its week";

    /// <summary>Items are known to <see cref="BalanceChecks"/>, also those of a feature, and an event pays its own currency.</summary>
    private static bool IsForOthers(Prize part, IReward reward) =>
        part.Amount > 0 && (part.Kind == GameRewardType.Item || reward is EventCurrencyReward);

    private static string? FaultOf(object record) =>
        record switch
        {
            PackageEntry { PriceCent: < 1 } => "it has no price",
            PackageEntry entry
                when entry.Goods.Boosters.FirstOrDefault(sold => Live.MainBoard.GetBoosterItemData(sold.BoosterID) == null) is { } sold =>
                $"there is no booster {sold.BoosterID}",
            ShelfSlotConfig { HasPrice: false } or StarStoreChestConfig { StarPrice: < 1 } => "it has no price",
            BalanceEnergyRefillCostModel refill when EnergyPopup.GetRefillPrice(refill, paidRefills: 100) < 1 =>
                "a refill costs nothing, sooner or later",
            DailySuppliesItemConfig slot when slot.Parts().Count() != 1 => "a slot sells one thing",
            HotSalesConfig { Disable: false, IsDefault: false, HasGoods: false } => "a sale needs slots, and things to sell",
            _ when FindTwin(record) is { } level => $"it has two rows for level {level}",
            BalanceCalendarConfigModel { IsDefault: false } gifts
                when gifts.ChestConfigList.Count == 0 || gifts.DailyRewardDataList.Count == 0 =>
                "without gifts and chests there is no calendar",
            PrizeWheelItemData slice when KindsOn(slice) != 1 => "a slice of the wheel holds one kind of thing",
            TaskCurrencyReward { CurrencyType: not (CurrencyType.COIN or CurrencyType.GEM) } =>
                "a customer in a hurry pays only coins and gems",
            TaskCurrencyReward { Quantity: < 1 } => "no amount",
            BoardTaskGoal { Quantity: < 1 } => "it asks for nothing",
            TimeLimitedTaskBucket bucket when bucket.TaskRewards.Length < bucket.TaskGoals.Length => "each task needs its pay",
            ItemLinkConfig { ArchiveLevel: > 0, ArchiveReward: null } => "who trades it in gets nothing",
            RecurringEventConfigItem { ID: > 0 and not FeatureIDs.MiniBoardProgression, Disable: false, Rewards.Count: 0 } =>
                "an event needs steps",
            // Events without points have none on any step.
            RecurringEventConfigItem track when track.Rewards.Select(step => step.NeededPoint > 0).Distinct().Count() > 1 =>
                $"step {track.Rewards.FindIndex(step => step.NeededPoint < 1) + 1} needs no points",
            _ when HasNoIncome(record) => "nothing can be earned in it",
            SeasonPassJsonData { IsInOrder: false } => "its phases need the numbers from 1 on, each once",
            SeasonPassJsonData season when season.Phases.Find(phase => phase.TotalPoint < 1) is { } phase =>
                $"phase {phase.PhaseID} needs no points",
            FeatureCalendarConfig { WeeklyRotation: null } =>
                "without WeeklyRotation no event and no offer ever comes: name all, or begin with \"$base\": \"default_feature_calendar_config\"",
            FeatureCalendarConfig calendar when FindLostWeek(calendar) is { } lost =>
                $"a week {lost} never comes: the cycle has one each from 0 to {calendar.WeeklyRotation!.CycleWeeks - 1}",
            FeatureCalendarConfig { DefaultBoardEventIndexes: [var first, ..] } calendar
                when !calendar.WeeklyRotation!.Weeks.Exists(week => week.FullWeekEvents?.Exists(slot => slot.IsBoardEvent) == true) =>
                $"board week {first} never comes: no FullWeekEvents of its Weeks hold an IsBoardEvent. If that is meant so, empty DefaultBoardEventIndexes",
            SeasonalCycleConfig { Seasons.Count: > 0 } cycle when !BeginsOnADate(cycle) =>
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
            OfferCalendarConfig offers when FindOfferWithoutDates(offers) is { } offer =>
                $"{offer} never comes: it has no dates in SeasonalDateRanges",
            OfferCalendarConfig offers when FindEmptyList(offers) is { } list => $"{list} stands for a list of offers, which is empty",
            DynamicBoardTaskConfig { Enabled: true, BoardTaskLevelConfigList: null or [] } => "without a table of levels nobody comes",
            BalanceEndlessConfigModel { IsDefault: false } trail
                when new[] { EndlessLayout.Standard(trail), EndlessLayout.Fashion(trail) }.Any(way =>
                    way.IsFreeForEver(trail.ResetStepAtInit)
                ) => "the steps that repeat for ever need one with a price",
            SpecialOfferPackage { Rewards.Goods.IsEmpty: true } => "it sells nothing",
            DailyChallengeDayConfig { BigReward: null } => "a day needs its big reward",
            CardAlbumConfig { Reward: null } or CardCategoryConfig { Reward: null } => "it pays nothing",
            StarterPackConfigModel { StarterPackDurationSecond: < 1 } => "it is never for sale",
            PerishableConfig { Capacity: < 1 } => "it gives nothing",
            _ => null,
        };

    private static bool HasNoIncome(object record) =>
        record
            is RecurringEventConfigItem
                {
                    Disable: false,
                    ID: FeatureIDs.PinataParty or FeatureIDs.DateNight or FeatureIDs.ArtStudio or FeatureIDs.Rush,
                    BoardTaskEventPointEconomy.Count: 0
                }
                or RecurringEventConfigItem
                {
                    Disable: false,
                    ID: FeatureIDs.PinataParty or FeatureIDs.DateNight or FeatureIDs.GalacticDream,
                    CurrencyRewardEconomy.Count: 0
                }
                or SeasonPassJsonData { DefaultPointMultiplier: 0 }
                or (
                    RecurringEventWithExtras { MainConfig.Disable: false }
                    and (
                        HatTrickConfigItem { ExtraConfig.EnergyStickConfigList.Count: 0 }
                        or HatTrickConfigItem { ExtraConfig.SpawnerList.Count: 0 }
                        or GuessWhoConfigItem { GuessWho: null or { HammerProbability.Length: 0 } or { SpawnerList.Count: 0 } }
                        or GalacticDreamConfigItem { ExtraConfig.SpawnerList.Count: 0 }
                        or MiniBoardProgressionConfigItem
                        {
                            MiniBoardProgression: not {
                                    UseSpawnerForItemGet: true,
                                    SpawnerList.Count: > 0,
                                    SpawnerItemProbabilityList.Count: > 0,
                                    SpawnRewardProbabilityList.Count: > 0
                                }
                                and not { UseTasksForItemGet: true, TaskRewardConfigList.Count: > 0 }
                        }
                    )
                );

    /// <summary>One that the cycle does not reach, or that another stands for.</summary>
    private static int? FindLostWeek(FeatureCalendarConfig calendar)
    {
        if (calendar.WeeklyRotation is not { } cycle)
            return null;
        List<int> events = cycle.Weeks.ConvertAll(week => week.WeekIndex),
            offers = calendar.OfferCalendar?.Weeks.ConvertAll(week => week.WeekIndex) ?? [];
        return new[] { events, offers }
            .SelectMany(weeks => weeks.Where((week, place) => week < 0 || week >= cycle.CycleWeeks || weeks.IndexOf(week) < place))
            .Select(week => (int?)week)
            .FirstOrDefault();
    }

    private static string? FindOfferWithoutDates(OfferCalendarConfig calendar) =>
        calendar
            .Weeks.SelectMany(week => week.Parts)
            .SelectMany(part => part.SeasonalOfferIDs)
            .FirstOrDefault(id => !calendar.SeasonalDateRanges.Exists(range => range.OfferID == id));

    /// <summary>One that is no list's name is looked up by <see cref="NameChecks"/>.</summary>
    private static string? FindEmptyList(OfferCalendarConfig calendar) =>
        calendar
            .Weeks.SelectMany(week => week.Parts)
            .SelectMany(part => part.DefaultOfferIDs)
            .FirstOrDefault(id =>
                KnownNames.ListsOfOffers.Contains(id) && FeatureCalendarResolver.ResolveOfferToken(id, calendar, 0) == id
            );

    private static int? FindTwin(object record)
    {
        IEnumerable<string> items = record switch
        {
            HotSalesCatalogueConfig.BoardItemSetConfig goods => goods.Items.Select(item => item.SetIDLevel),
            HotSalesRankConfig.BoardItemSetConfig ranks => ranks.Items.Select(item => item.SetIDLevel),
            _ => [],
        };
        var levels = items.GroupBy(item => StringUtils.ParseSetIDAndLevelItemInfo(item).Level);
        return levels.FirstOrDefault(level => level.Count() > 1)?.Key;
    }

    private static bool BeginsOnADate(SeasonalCycleConfig cycle) =>
        cycle
            is {
                AnchorYear: >= 1 and <= 9999,
                AnchorMonth: >= 1 and <= 12,
                StartHourUTC: >= 0 and < 24,
                StartMinuteUTC: >= 0 and < 60,
                StartSecondUTC: >= 0 and < 60
            }
        && cycle.AnchorDay >= 1
        && cycle.AnchorDay <= DateTime.DaysInMonth(cycle.AnchorYear, cycle.AnchorMonth);

    private static int KindsOn(PrizeWheelItemData slice) =>
        new[] { slice.BoosterID, slice.JackpotLevel, slice.SpawnerSetID, slice.EnergyAmount, slice.GemAmount }.Count(kind => kind > 0);
}
