namespace RibbonRoom;

public partial class ItemController
{
    public AnimationLoop SellDisappearLoop = null!;

    public bool IsSellable()
    {
        if (Data is BoardItemNonSpawnable)
            return true;
        if ((!Board.IsEventBoard && User.Level < 2) || Entity.IsInactiveItem() || Data is BoardItemPlaceholder)
            return false;
        if (UnavailableFeatureItems.Find(Entity.SetID) != null)
            return false;
        if (Data is BoardItemPerishableSpawner && ItemSetIDs.IsHamper(Data.SetID))
            return true;
        if (ItemRuntimeData.ItemPrice <= 0)
            return false;
        if (Data is BoardItemProgressive or BoardItemChargeable || Data.IsDailyChallengeFeature())
            return false;
        if (Data is BoardItemChestSpawner)
            return Data.SetID == ItemSetIDs.OldChest;
        if (Data.IsNormalAutoPerishableSpawner())
            return IsSpareSpawner();

        var chain = Board.BoardData.GetExactItemSet(Entity.SetID)!;
        if (ItemChainManager.GetDefaultSetIDFromArchivedID(chain.SetID) == ItemSetIDs.Gifts)
            return IsSpareGift(chain);
        return !chain.Items.Exists(item => item.IsNormalAutoPerishableSpawner()) || IsSpareSpawner();
    }

    public void Sell()
    {
        if (Board.IsStepActive(TutorialIndex.StoreItem))
        {
            Board.Revert(this);
            return;
        }
        Settle();
        GetCell().Deselect();
        EventBus<BoardEvent.SellItemTrial>.Raise(new(this));
    }

    private bool IsSpareSpawner() => !Board.IsEventBoard && Board.Features.ItemChainManager.IsSpawnerSellable(Entity.SetID, Entity.Level);

    /// <summary>The parts of the gift box may go only once the player has had a whole one.</summary>
    private bool IsSpareGift(BoardItemSetData chain)
    {
        if (Board.IsEventBoard && Data is BoardItemDefault)
            return true;
        var spawners = chain.Items.FindAll(item => item.IsNormalAutoPerishableSpawner() && item.Level >= chain.RemoveLevel);
        if (spawners.Count == 0 || spawners.Exists(spawner => CountOnBoard(spawner.Level, chain.SetID) > 0))
            return true;
        if (
            Board
                .GetInventoryEntity()
                .InventoryItems.Exists(stored =>
                    stored.SetID == Entity.SetID && Board.FindItemData(stored.SetID, stored.Level)?.IsNormalAutoPerishableSpawner() == true
                )
        )
            return true;
        return !Board.IsEventBoard && Board.ItemCollection?.IsNewItem(spawners[0].ToItemInfo()) != true;
    }

    private int CountOnBoard(int level, int setID) =>
        Board.EventEntity?.GetActiveBoardItemCount(level, setID) ?? Board.BoardEntity.GetActiveBoardItemCount(level, setID);
}
