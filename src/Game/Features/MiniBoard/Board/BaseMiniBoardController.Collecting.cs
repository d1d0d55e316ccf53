namespace RibbonRoom;

// What a second tap pays. It is in the record at once; the pieces only carry it to the counters.
public partial class BaseMiniBoardController
{
    private const float PieceInterval = 0.06f;

    private int _flights;

    /// <summary>Something that she has collected in here is still on its way to a counter.</summary>
    public bool IsPaying => _flights > 0;

    private void Collect(MiniBoardItemController item, BoardItemCollectable data)
    {
        var (currency, amount, from) = ((CollectableType)data.SetID, data.RewardAmount(), item.Node.WorldPosition);
        Remove(item);
        Wallet.Gain(currency, amount, Handler.RewardTrigger);
        Save();
        Effects.Play("CollectSparks", from, EffectParent);
        var pieces = RewardPiece.Split(amount, Math.Min(Math.Max(1, data.AnimatedAmount), amount), interval: PieceInterval);
        _flights++;
        var landings = new LandingCounter(() => _flights--);
        MasterController.Instance.Flights.FlyPieces(currency, pieces, from, landings);
        landings.Launched();
        PlaceWaitingRewards();
    }

    private void Open(MiniBoardItemController item, GameMainReward present)
    {
        var from = item.Node.WorldPosition;
        Remove(item);
        Effects.Play("BoxBurst", from, EffectParent);
        present.Pay(Handler.RewardTrigger).Fly();
        PlaceWaitingRewards();
    }

    private void TakeOutOf(MiniBoardItemController crate)
    {
        var (entity, place) = (crate.Entity, crate.Entity.BoardIndex);
        if (FreeNear(place) is not [var target, ..])
        {
            crate.ThrowWarning(ItemController.WarningType.BOARD_FULL);
            return;
        }
        entity.CurrentCapacity = Math.Max(0, entity.CurrentCapacity - 1);
        SoundRaiser.Raise(SoundController.Sounds.BoardItemSpawn);
        var from = crate.Node.WorldPosition;
        if (entity.CurrentCapacity <= 0)
        {
            // It goes before its last thing comes, so that no save holds an empty crate, which would be full again.
            Remove(crate);
            Effects.Play("BoxBurst", from, EffectParent);
            SoundRaiser.Raise(SoundController.Sounds.PerishableSpawnerDestroy);
            if (
                Handler.GetPerishedSpawn(entity.SetID) is var remains
                && Data.GetExactItemData(remains.SetID, remains.Level, skipWarning: true) != null
            )
                ThrowTo(GetPosition(place)!, new(remains), from);
        }
        if (Handler.DrawFrom(entity.SetID, (int)entity.CurrentCapacity) is { } drawn)
            OnItemCreated(
                ThrowTo(
                    target,
                    new(StringUtils.ParseSetIDAndLevelItemInfo(drawn.SetIDLevel), boardIndex: default, drawn.Reward)
                    {
                        IsJelly = drawn.IsLocked,
                    },
                    from
                )
            );
        Save();
    }
}
