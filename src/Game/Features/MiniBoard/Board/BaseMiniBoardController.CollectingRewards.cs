/*
 * Pays out collectable items and presents, and takes single items out of crates. Each method reads
 * what it needs from the tapped item before removing it from the board. Collecting and opening
 * then call PlaceWaitingRewards, because the removal has freed a cell. A crate stays on the board
 * until its capacity reaches 0.
 */
namespace RibbonRoom;

// Grants rewards when the player taps a selected item. The rewards are saved immediately; the flying pieces are only an animation.
public partial class BaseMiniBoardController
{
    private const float PieceIntervalSeconds = 0.06f;

    private int _flyingRewardCount;

    /// <summary>True while a collected reward is still flying to its counter.</summary>
    public bool HasFlyingRewards => _flyingRewardCount > 0;

    private void CollectCurrency(MiniBoardItemController item, BoardItemCollectable data)
    {
        var currency = (CollectableType)data.SetID;
        var amount = data.GetRewardAmount();
        var from = item.Node.WorldPosition;
        RemoveItem(item);
        Wallet.Add(currency, amount, Handler.RewardReason);
        Save();
        Effects.Play("CollectSparks", from, EffectsParent);
        // At least one piece is asked for, but never more pieces than units: an amount of 3 with
        // an AnimatedAmount of 10 flies as 3 pieces, and with 0 as 1.
        var pieceCount = Math.Min(Math.Max(1, data.AnimatedAmount), amount);
        var pieces = RewardPiece.SplitAmount(amount, pieceCount, interval: PieceIntervalSeconds);
        // The count goes up before the pieces start, so that the landing callback cannot lower it
        // first.
        _flyingRewardCount++;
        var landings = new LandingCounter(() => _flyingRewardCount--);
        MasterController.Instance.RewardFlights.FlyCurrencyPieces(currency, pieces, from, landings);
        landings.FinishAddingFlights();
        PlaceWaitingRewards();
    }

    private void OpenPresent(MiniBoardItemController item, GameMainReward present)
    {
        var from = item.Node.WorldPosition;
        RemoveItem(item);
        Effects.Play("BoxBurst", from, EffectsParent);
        present.GrantReward(Handler.RewardReason).FlyToCounters();
        PlaceWaitingRewards();
    }

    private void SpawnFromCrate(MiniBoardItemController crate)
    {
        var crateEntity = crate.Entity;
        var freePositions = GetFreePositionsNear(crateEntity.BoardIndex);
        // With no free cell the method ends before the capacity is lowered, so the tap costs
        // nothing.
        if (freePositions.Count == 0)
        {
            crate.ShowWarning(ItemController.WarningType.BOARD_FULL);
            return;
        }
        crateEntity.CurrentCapacity = Math.Max(0, crateEntity.CurrentCapacity - 1);
        SoundEffects.Play(SoundController.Sounds.BoardItemSpawn);
        var from = crate.Node.WorldPosition;
        // An empty crate is removed before its last item is added: if the game saved an empty crate, it would be full again after loading.
        if (crateEntity.CurrentCapacity <= 0)
            RemoveEmptyCrate(crate);
        // The capacity passed on is what remains after this item: a crate with 3 passes 2, and the
        // last item passes 0. The entity is still held here, even if the crate has just been
        // removed.
        var drawn = Handler.PickCrateItem(crateEntity.SetID, (int)crateEntity.CurrentCapacity);
        if (drawn != null)
        {
            var kind = ItemKeyParser.ParseItemInfo(drawn.SetIDLevel);
            var newItem = new MiniBoardItemEntity(kind, boardIndex: default, drawn.Reward) { IsJelly = drawn.IsLocked };
            // The free cells were listed while the crate still stood on its own, so this item does
            // not compete with the one that an empty crate leaves there.
            OnItemCreated(FlyNewItemTo(freePositions[0], newItem, from));
        }
        Save();
    }

    private void RemoveEmptyCrate(MiniBoardItemController crate)
    {
        var crateSetID = crate.Entity.SetID;
        var position = GetPosition(crate.Entity.BoardIndex)!;
        var from = crate.Node.WorldPosition;
        RemoveItem(crate);
        Effects.Play("BoxBurst", from, EffectsParent);
        SoundEffects.Play(SoundController.Sounds.PerishableSpawnerDestroy);
        var leftItem = Handler.GetItemLeftByCrate(crateSetID);
        // A crate may leave nothing behind: if the board has no data for the item, the cell stays
        // free. No warning is wanted for that.
        if (Data.GetExactItemData(leftItem.SetID, leftItem.Level, skipWarning: true) != null)
            FlyNewItemTo(position, new(leftItem), from);
    }
}
