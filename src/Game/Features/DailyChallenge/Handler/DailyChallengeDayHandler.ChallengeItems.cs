namespace RibbonRoom;

// The challenge's own items, which exist in the game only on its day.
public sealed partial class DailyChallengeDayHandler : IFeatureWithItemSets
{
    public InsertionOrderDictionary<int, BoardItemSetData> GetItemSetsById() => Content.ItemSets;

    public void AddSpawnerConfigs(ItemConfigRegistry spawners) => spawners.AddItemConfigs(DayConfig);
}
