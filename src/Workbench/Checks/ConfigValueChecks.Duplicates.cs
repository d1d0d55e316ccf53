namespace Workbench;

// Finds list entries with the same name. The game uses only one of them, so a copied entry without a new name has no effect.
internal static partial class ConfigValueChecks
{
    private static IEnumerable<string> FindDuplicateEntries(IEnumerable<object> entries) =>
        from name in entries.CountBy(GetUniqueNameOfEntry)
        where name is { Key: not "", Value: > 1 }
        select $"{name.Key} is listed {name.Value} times, but only one entry is used";

    /// <summary>
    /// Returns an empty text for entries that need no name, and for offers, seasons, albums and board weeks, which have their own checks.
    /// </summary>
    private static string GetUniqueNameOfEntry(object entry) =>
        entry switch
        {
            ItemConfig item => item.SetIDLevel,
            CollectablesConfig.CollectableItemConfig currency => currency.SetIDLevel,
            ItemSetsConfig.ItemSetConfig set => $"set {set.SetID}",
            BubblesConfig.BubbleGroupConfig group => $"group {group.GroupID}",
            BubblesConfig.BubbleItemConfig price => $"level {price.Level}",
            HotSalesCatalogueConfig.BoardItemSetConfig goods => $"set {goods.ItemSetID}",
            HotSalesRankConfig.BoardItemSetConfig ranks => $"set {ranks.ItemSetID}",
            BoosterPriceConfig booster => $"booster {booster.ID}",
            ShelfSlotConfig slot => $"slot {slot.SlotID}",
            SingleMultiplierConfig option => $"multiplier {option.Multiplier}",
            PrizeWheelConfig.PrizeWheelJackpotConfig jackpot => $"jackpot {jackpot.Level}",
            ItemChainConfig chain => $"chain {chain.ChainIndex}",
            ItemChainLinkConfig link => $"link {link.LinkIndex}",
            TaskGenerationLevelConfig row => $"level {row.Level}",
            LevelXpConfig row => $"level {row.Level}",
            IntroTaskLevelData row => $"level {row.Level}",
            SingleSpecialTaskConfig story => $"special task {story.ID}",
            WeekdayRewardRules day => $"day {day.DayIndex}",
            TimeLimitedTasksForLevels bucket => $"the entry with MaxLevel {bucket.MaxLevel}",
            ItemCoinValue worth => $"{worth.ItemSet}_{worth.ItemLevel}",
            HatTrickRewardProbabilityConfig hats => $"level {hats.Level}",
            MiniBoardMergeReward merge => merge.SetIDLevel,
            RemainingCurrencyConversionData rest => rest.ItemSetIDLevel,
            NewCardProbabilityTable chances => $"the table for {chances.StarCount} stars",
            NormalCardPackConfig pack => $"the {pack.CardPackType} pack {pack.StarCount}",
            JokerCardPackConfig joker => $"joker {joker.Item.SetID}",
            ItemRewardConversionConfig pair => pair.FeatureItemSetIDLevel,
            RecurringEventConfigItem known => $"event {known.ID}",
            SeasonalOfferDateRange range => range.OfferID,
            _ => "",
        };
}
