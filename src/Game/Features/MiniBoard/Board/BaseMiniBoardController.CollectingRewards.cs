namespace RibbonRoom;

// What a second tap pays. It is in the record at once; the pieces only carry it to the counters.
public partial class BaseMiniBoardController
{
    private const float PieceIntervalSeconds = 0.06f;

    private int _flyingRewardCount;

    /// <summary>Something that she has collected in here is still on its way to a counter.</summary>
    public bool HasFlyingRewards => _flyingRewardCount > 0;

    private void CollectCurrency(MiniBoardItemController item, BoardItemCollectable data)
    {
        var (currency, amount, from) = ((CollectableType)data.SetID, data.GetRewardAmount(), item.Node.WorldPosition);
        RemoveItem(item);
        Wallet.Add(currency, amount, Handler.RewardReason);
        Save();
        Effects.Play("CollectSparks", from, EffectsParent);
        var pieces = RewardPiece.SplitAmount(amount, Math.Min(Math.Max(1, data.AnimatedAmount), amount), interval: PieceIntervalSeconds);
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
        var (entity, place) = (crate.Entity, crate.Entity.BoardIndex);
        if (GetFreePositionsNear(place) is not [var target, ..])
        {
            crate.ShowWarning(ItemController.WarningType.BOARD_FULL);
            return;
        }
        entity.CurrentCapacity = Math.Max(0, entity.CurrentCapacity - 1);
        SoundEffects.Play(SoundController.Sounds.BoardItemSpawn);
        var from = crate.Node.WorldPosition;
        if (entity.CurrentCapacity <= 0)
        {
            // It goes before its last thing comes, so that no save holds an empty crate, which would be full again.
            RemoveItem(crate);
            Effects.Play("BoxBurst", from, EffectsParent);
            SoundEffects.Play(SoundController.Sounds.PerishableSpawnerDestroy);
            if (
                Handler.GetItemLeftByCrate(entity.SetID) is var remains
                && Data.GetExactItemData(remains.SetID, remains.Level, skipWarning: true) != null
            )
                FlyNewItemTo(GetPosition(place)!, new(remains), from);
        }
        if (Handler.PickCrateItem(entity.SetID, (int)entity.CurrentCapacity) is { } drawn)
            OnItemCreated(
                FlyNewItemTo(
                    target,
                    new(ItemKeyParser.ParseItemInfo(drawn.SetIDLevel), boardIndex: default, drawn.Reward) { IsJelly = drawn.IsLocked },
                    from
                )
            );
        Save();
    }
}
