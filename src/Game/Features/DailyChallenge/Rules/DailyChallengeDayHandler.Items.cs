namespace RibbonRoom;

// The challenge's own items exist in the game only on its day.
public sealed partial class DailyChallengeDayHandler : IItemSetHandler
{
    public SerializableDictionary<int, BoardItemSetData> GetItemSetsById() => Concept.ItemSets;

    public void AddSpawnerConfigs(ItemConfigRegistry spawners) => spawners.AddConfigs(Config);
}
