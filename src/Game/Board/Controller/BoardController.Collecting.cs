/*
 * Turns a clicked currency item into a credit in the wallet, or hands it to the feature that
 * counts it, and removes it from the board. Analytics reasons are split by where the item's value
 * came from. The flying pieces are created after the credit and carry only shares of the amount
 * for display. A refill of energy uses just the flight.
 */
namespace RibbonRoom;

// Currencies that lie on the board. They are credited at once; the pieces that fly only carry them to the counters.
public partial class BoardController : IEventReceiver<BoardEvents.EnergyRefilled>
{
    public void CollectCurrencyItem(ItemController item, BoardItemCollectable data)
    {
        EventBus<BoardEvents.CollectStarted>.Raise(new(data));
        // The position and amount are read before DestroyItem, since the flight and the sparks
        // need them afterwards.
        var (position, amount) = (item.Node.WorldPosition, data.GetRewardAmount());
        var sources = new CurrencySourceShares(data.ToItemInfo(), item.Entity.RewardHistoryEntity);
        sources.CalculateShares();
        ReportAction(DraggableItem.BoardActionType.Claim, item.Entity.BoardIndex, data.collectableType, data);
        DestroyItem(item);

        // The pattern fails if the set belongs to no counter currency. Nothing is credited then,
        // but the item is still removed and reported.
        if (CounterCurrency.FindByItemSetId(data.SetID) is var (currency, isEventEnergy))
        {
            // Energy keeps its plain reasons, while the reasons of other currencies get the tag of
            // the board's event.
            var reasons = sources
                .GetShares()
                .Select(source => (currency == CollectableType.Energy ? source.Reason : AppendEventTag(source.Reason), source.Amount));
            // A true result means that this credit completed a level.
            if (Wallet.Add(currency, amount, [.. reasons], isEventEnergy ? EventEntity : null))
            {
                Features.GeneratedTaskHandler?.OnLevelCompleted(User.Level);
                // The last star to land opens the chest. On an event's board it is not shown: it waits at home.
                if (!IsEventBoard)
                {
                    IsLevelUpPending = true;
                    SceneController.Instance?.ScreenNavigator.BlockInputUntilLevelUp();
                }
            }
        }
        EventBus<ReportEvents.ItemClaimed>.Raise(new(data.ToItemInfo()));
        Effects.Play("CollectSparks", position).ShowAboveTutorial();
        FlyCurrencyToCounter(GetFirstCollectableOfSet(data.SetID), position, data.AnimatedAmount, amount);
    }

    /// <summary>
    /// The wallet is not touched here; only the flight is shown.
    /// </summary>
    public void OnEvent(BoardEvents.EnergyRefilled e)
    {
        FlyCurrencyToCounter(GetFirstCollectableOfSet(e.SetID), e.Position, BoardData.TaskRewardCount, e.Amount);
    }

    /// <summary>An event's currency item is counted and removed in one save; only its picture still flies to the event's icon.</summary>
    public void CollectEventCurrency(ItemController item)
    {
        // An item that has left the board is ignored, so a second click cannot count it again.
        if (!item.IsOnBoard || Features.GetHandler<IItemCurrencyHandler>(item.Data.FeatureID) is not { } handler)
            return;
        var (data, place, from) = (item.Data, item.Entity.BoardIndex, item.Node.WorldPosition);
        // The handler counts the item while it is still on the board, before DestroyItem removes
        // it.
        handler.OnCurrencyItemClicked(item.ItemRuntimeData);
        DestroyItem(item);
        // Other handlers need only the count and the removal; the report and the flight need a
        // recurring event.
        if (handler is not RecurringEventHandlerBase recurringEvent)
            return;
        ReportAction(DraggableItem.BoardActionType.Claim, place, recurringEvent.GetReportName(), data);
        CurrencyItemFlight.FlyToIcon(recurringEvent, data, from);
    }

    /// <summary>
    /// There are never more pieces than units: an amount of 3 with a maximum of 5 asks for 3
    /// pieces, and an amount of 50 asks for 5.
    /// </summary>
    public void FlyCurrencyToCounter(BoardItemCollectable collectableData, Vector2 position, int maxPieces, int amount)
    {
        foreach (var piece in RewardPiece.SplitAmount(amount, Math.Min(maxPieces, amount), interval: BoardData.TaskCoinIncrementDelay))
            FlyingCollectable.Create(Node, position).InitializeForCurrency(this, collectableData, piece);
    }

    /// <summary>
    /// The set must have a collectable at level 1, or the cast or its use fails. Flying pieces show
    /// this item whatever the level of the collected one.
    /// </summary>
    private BoardItemCollectable GetFirstCollectableOfSet(int setID) => (BoardItemCollectable)FindItemData(setID, 1)!;

    /// <summary>
    /// With the event tag "week", the reason "merge" becomes "merge_week". A reason that already
    /// contains "_week" stays as it is, and so does any reason on a board without event data.
    /// </summary>
    private string AppendEventTag(string reason) =>
        BoardData.EventData is { } boardEvent && !reason.Contains("_" + boardEvent.EventTag) ? $"{reason}_{boardEvent.EventTag}" : reason;
}
