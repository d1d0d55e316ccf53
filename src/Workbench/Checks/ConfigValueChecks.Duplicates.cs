/*
 * Gives each list entry a name that depends on its type, counts equal names and reports those that
 * occur more than once. Entries arrive as plain objects, so one method serves lists of different
 * types, and GetNameForDuplicateCheck alone decides which fields form the name. A type without a
 * case there gets an empty name and is never reported, so a new type needs its own case to be
 * checked. Names are compared within the passed sequence only, and some types share a form such as
 * "level 3", so different lists should not be mixed in one call.
 */
namespace Workbench;

// Finds list entries with the same name. The game uses only one of them.
internal static partial class ConfigValueChecks
{
    /// <summary>
    /// Sets 7, 7 and 8 give a single text, "set 7 is listed 2 times", since there is one text per
    /// name and not per entry. Names made of two fields must agree in both: 5_1 and 5_2 are
    /// different items. The empty key is excluded because all entries without a name share it and
    /// would otherwise count as duplicates.
    /// </summary>
    private static IEnumerable<string> FindDuplicateListEntries(IEnumerable<object> entries) =>
        from name in entries.CountBy(GetNameForDuplicateCheck)
        where name is { Key: not "", Value: > 1 }
        select $"{name.Key} is listed {name.Value} times, but only one entry is used";

    /// <summary>
    /// Returns the name that must be unique in its list. It is empty for entries that need no name, and for offers, seasons, albums and
    /// board weeks, which have their own checks.
    /// </summary>
    private static string GetNameForDuplicateCheck(object entry) =>
        entry switch
        {
            ItemConfig item => item.SetIDLevel,
            CollectablesConfig.CollectableItemConfig currency => currency.SetIDLevel,
            ItemSetsConfig.ItemSetConfig set => $"set {set.SetID}",
            BubblesConfig.BubbleGroupConfig group => $"group {group.GroupID}",
            BubblesConfig.BubbleItemConfig price => $"level {price.Level}",
            HotSalesCatalogueConfig.BoardItemSetConfig set => $"set {set.ItemSetID}",
            HotSalesRankConfig.BoardItemSetConfig set => $"set {set.ItemSetID}",
            BoosterPriceConfig booster => $"booster {booster.ID}",
            ShelfSlotConfig slot => $"slot {slot.SlotID}",
            SingleMultiplierConfig option => $"multiplier {option.Multiplier}",
            PrizeWheelConfig.PrizeWheelJackpotConfig jackpot => $"jackpot {jackpot.Level}",
            ItemChainConfig chain => $"chain {chain.ChainIndex}",
            ItemChainVersionConfig link => $"link {link.LinkIndex}",
            TaskGenerationLevelConfig row => $"level {row.Level}",
            LevelXpConfig row => $"level {row.Level}",
            IntroTaskLevelData row => $"level {row.Level}",
            SingleSpecialTaskConfig specialTask => $"special task {specialTask.ID}",
            WeekdayRewardRules day => $"day {day.DayIndex}",
            TimeLimitedTasksForPlayerLevels bucket => $"the entry with MaxLevel {bucket.MaxLevel}",
            ItemValueInCoins item => $"{item.ItemSet}_{item.ItemLevel}",
            HatTrickRewardProbabilityConfig row => $"level {row.Level}",
            MiniBoardMergeReward merge => merge.SetIDLevel,
            RemainingCurrencyConversionData currency => currency.ItemSetIDLevel,
            NewCardProbabilityTable table => $"the table for {table.StarCount} stars",
            NormalCardPackConfig pack => $"the {pack.CardPackType} pack {pack.StarCount}",
            JokerCardPackConfig joker => $"joker {joker.Item.SetID}",
            ItemRewardConversionConfig item => item.FeatureItemSetIDLevel,
            RecurringEventMainConfig recurringEvent => $"event {recurringEvent.ID}",
            SeasonalOfferDateRange range => range.OfferID,
            _ => "",
        };
}
