namespace RibbonRoom;

// The party's own items are known only on its day.
public sealed partial class DailyChallengeDayHandler : IItemSetHandler
{
    public SerializableDictionary<int, BoardItemSetData> GetItemSetsById() => Concept.ItemSets;

    public void AddSpawnerConfigs(ItemConfigRegistry spawners) => spawners.AddConfigs(Config);
}
