/*
 * Takes the concept's own items from the player when the day is finished and lists them in
 * PackedThings, from which RestoreRemovedItems hands them out again.
 */
namespace RibbonRoom;

// A party takes its things along, and brings them back if only a wrong clock has ended it.
public partial class DailyChallengeDayEntity
{
    public List<ItemInfo> PackedThings = [];

    public void FinishAndRemoveItems()
    {
        // Set before the early return, so that a day also counts as finished if its concept is
        // missing or has no item sets.
        IsFinishedCompletely = true;
        if (DailyChallengeConcept.Find(ConceptID)?.ItemSets is not { Count: > 0 } sets)
            return;
        var player = CurrentGame.Player!;
        // Must be filled before the loop below, which empties the places read here.
        PackedThings =
        [
            .. player
                .Positions.Select(position => position.Item)
                .Concat(player.Inventory.InventoryItems)
                .OfType<ItemEntity>()
                .Select(item => item.ToItemInfo())
                .Concat(player.User.ActiveRewards.Select(reward => new ItemInfo(reward.SetID, reward.Level)))
                .Where(item => sets.ContainsKey(item.SetID)),
        ];
        foreach (int setID in sets.Keys)
        {
            player.User.RemoveWonItems(setID);
            player.Inventory.RemoveFromInventory(setID);
            // If an event board or no board is shown, the player's positions are cleared directly.
            if (CurrentGame.ShownBoard is { IsEventBoard: false } board)
                board.DestroyItems(item => item.Entity.SetID == setID);
            else
                foreach (var position in player.Positions.Where(position => position.Item?.SetID == setID))
                    position.Clear();
        }
        EventBusRaiser.RaiseUpdateRewardsArea();
    }

    /// <summary>They come back among the won ones.</summary>
    public void RestoreRemovedItems()
    {
        PackedThings.ForEach(item => CurrentGame.Player!.User.AddWonItem(item.SetID, item.Level, "daily_challenge"));
        // Keeps a second call from handing out the same items again.
        PackedThings.Clear();
    }
}
