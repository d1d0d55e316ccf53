namespace RibbonRoom;

// What a second tap pays. It is in the record at once; the pieces only carry it to the counters.
public partial class BaseMiniBoardController
{
    /// <summary>How many pieces are still on their way to a counter.</summary>
    public int AnimatedItemCount { get; private set; }

    protected void FlyToCounter(CollectableType currency, int amount, int pieces, Vector2 from)
    {
        var meta = !Live.IsBoardShown;
        var target = MasterController.Instance.Flights.AnimationEndTargets.GetCounter(currency, meta);
        if (RewardLayer.Area is not { } sheet || !target.IsAlive())
        {
            CurrencyArrival.Credit(currency, amount, meta);
            return;
        }
        foreach (var piece in RewardPiece.Split(amount, Math.Min(Math.Max(1, pieces), amount), 0, 0.06f))
        {
            AnimatedItemCount++;
            Flier
                .Create<PieceFlier>(sheet, from, () => AnimatedItemCount--)
                .Initialize(currency, piece.Amount, target!, piece.Delay, () =>
                {
                    CurrencyArrival.Credit(currency, piece.Amount, meta);
                    SoundRaiser.Raise(CurrencyArrival.SoundOf(currency));
                    if (piece.IsLast)
                        CurrencyArrival.AnnounceLastPiece(currency, meta);
                });
        }
    }

    private void Collect(MiniBoardItemController item, BoardItemCollectable data)
    {
        var (currency, amount, from) = ((CollectableType)data.SetID, data.RewardAmount(), item.Node.WorldPosition);
        Remove(item);
        Purse.Gain(currency, amount, Handler.RewardTrigger);
        Save();
        Effects.Play("CollectSparks", from, EffectParent);
        FlyToCounter(currency, amount, data.AnimatedAmount, from);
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
