namespace VevazAzovaz.TimedFeatures;

// The party's own items are known only on its day.
public sealed partial class DailyChallengeDayHandler : IBoardItemHandler
{
    public SerializableDictionary<int, BoardItemSetData> GetBoardItemDictionary() => Concept.ItemSets;

    public void AddSpawnerRecords(VeskSpawnerManager spawners) => spawners.ReadDailyChallengeConfig(Config, Live.MainBoard);

    private void DestroyBoardItems()
    {
        var player = Live.Player!;
        foreach (int setID in Concept.ItemSets.Keys)
        {
            player.User.RemoveActiveRewards(setID);
            player.Inventory.RemoveFromInventory(setID);
            if (Live.ShownBoard is { IsEventBoard: false })
                EventBus<BoardEvent.DestroyFromBoard>.Raise(new(setID, 0));
            else
                foreach (var position in player.Positions.Where(position => position.Item?.SetID == setID))
                    position.Clear();
        }
        EventBusRaiser.RewardAreaUIUpdate();
    }
}
