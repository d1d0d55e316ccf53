namespace RibbonRoom;

// Coins, gems and the like are the player's own, wherever they lie as the board closes.
public partial class EventEntity
{
    public bool HasLeftovers() => FindLeftovers().Any();

    /// <summary>Ends the turn, and pays once what was still open or lay there.</summary>
    public GrantedRewards Settle()
    {
        ClaimOpenChest(null);
        IsEventFinished = true;
        return TakeLeftovers().Pay($"{BoardWeekHandler.TagOf(Index)}_unclaimedrewards");
    }

    /// <summary>
    /// Her currencies from the board, the bag and the won items, for what a tap would have paid. What she has never freed was not hers yet.
    /// </summary>
    public List<RewardEntry> TakeLeftovers()
    {
        var leftovers = FindLeftovers().AddUp();
        Positions.FindAll(position => WorthOf(position.ActiveItem().ToItemInfo()) != null).ForEach(position => position.Item = null);
        Inventory.InventoryItems.RemoveAll(item => WorthOf(item.ToItemInfo()) != null);
        ActiveRewards.RemoveAll(won => WorthOf(won.ToItemInfo()) != null);
        return leftovers;
    }

    private IEnumerable<RewardEntry> FindLeftovers() =>
        Positions
            .Select(position => position.ActiveItem().ToItemInfo())
            .Concat(Inventory.InventoryItems.Select(item => item.ToItemInfo()))
            .Concat(ActiveRewards.Select(won => won.ToItemInfo()))
            .Select(WorthOf)
            .OfType<RewardEntry>();

    /// <summary>The main board doesn't know the event's own energy, which is worth nothing outside.</summary>
    private static RewardEntry? WorthOf(ItemInfo kind) =>
        CurrentGame.MainBoard.GetExactItemData(kind, skipWarning: true) is BoardItemCollectable piece
            ? RewardEntry.Currency(kind.SetID, piece.RewardAmount())
            : null;
}
