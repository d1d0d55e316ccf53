namespace Workbench;

// Finds list entries with the same name. The game uses only one of them, so a copied entry without a new name has no effect.
internal static partial class ConfigValueChecks
{
    private static IEnumerable<string> FindDuplicateEntries(IEnumerable<object> entries) =>
        from name in entries.CountBy(GetEntryName)
        where name is { Key: not "", Value: > 1 }
        select $"{name.Key} is listed {name.Value} times, but only one entry is used";

    /// <summary>
    /// Returns an empty text for entries that need no name, and for offers, seasons, albums and board weeks, which have their own checks.
    /// </summary>
    private static string GetEntryName(object entry) =>
        entry switch
        {
            ItemConfig item => item.SetIDLevel,
            BalanceCollectableConfigModel.BalanceCollectableItemModel currency => currency.SetIDLevel,
            BalanceItemSetConfigModel.BalanceItemSetModel set => $"set {set.SetID}",
            BalanceBubbleConfigModel.BalanceBubbleGroupModel group => $"group {group.GroupID}",
            BalanceBubbleConfigModel.BalanceBubbleItemModel price => $"level {price.Level}",
            HotSalesCatalogueConfig.BoardItemSetConfig goods => $"set {goods.ItemSetID}",
            HotSalesRankConfig.BoardItemSetConfig ranks => $"set {ranks.ItemSetID}",
            BoosterElementModel booster => $"booster {booster.ID}",
            ShelfSlotConfig slot => $"slot {slot.SlotID}",
            EnergyMultiplierOptions option => $"multiplier {option.Multiplier}",
            PrizeWheelConfig.PrizeWheelJackpotConfig jackpot => $"jackpot {jackpot.Level}",
            ItemChainConfig chain => $"chain {chain.ChainIndex}",
            ItemLinkConfig link => $"link {link.LinkIndex}",
            TaskGenerationLevelModel row => $"level {row.Level}",
            LevelXpConfig row => $"level {row.Level}",
            IntroTaskLevelData row => $"level {row.Level}",
            SpecialTaskConfigItem story => $"special task {story.ID}",
            WeekdayRewardRules day => $"day {day.DayIndex}",
            TimeLimitedTaskLevelRange bucket => $"the entry with MaxLevel {bucket.MaxLevel}",
            ItemCoinValue worth => $"{worth.ItemSet}_{worth.ItemLevel}",
            HatTrickRewardProbabilityConfig hats => $"level {hats.Level}",
            MiniBoardMergeReward merge => merge.SetIDLevel,
            RecurringConversionData rest => rest.ItemSetIDLevel,
            CardRewardProbability chances => $"the table for {chances.StarCount} stars",
            NormalCardPack pack => $"the {pack.CardPackType} pack {pack.StarCount}",
            JokerCardPack joker => $"joker {joker.Item.SetID}",
            ItemRewardConvertConfig pair => pair.FeatureItemSetIDLevel,
            RecurringEventConfigItem known => $"event {known.ID}",
            SeasonalOfferDateRange range => range.OfferID,
            _ => "",
        };
}
