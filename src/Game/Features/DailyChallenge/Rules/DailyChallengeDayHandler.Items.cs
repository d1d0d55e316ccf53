namespace RibbonRoom;

// The party's own items are known only on its day.
public sealed partial class DailyChallengeDayHandler : IBoardItemHandler
{
    public SerializableDictionary<int, BoardItemSetData> GetBoardItemDictionary() => Concept.ItemSets;

    public void AddSpawnerRecords(SpawnerManager spawners) => spawners.Add(Config);
}
