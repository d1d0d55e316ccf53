namespace RibbonRoom;

// Currencies that lie on the board. They are credited at once; the pieces that fly only carry them to the counters.
public partial class BoardController : IEventReceiver<BoardEvent.EnergyRefillSuccess>
{
    public void Collect(ItemController item, BoardItemCollectable data)
    {
        EventBus<BoardEvent.Collecting>.Raise(new(data));
        var (position, amount) = (item.Node.WorldPosition, data.RewardAmount());
        var sources = new WeightedCurrency(data.ToItemInfo(), item.Entity.RewardHistoryEntity);
        sources.CalculateWeights();
        ReportAction(DraggableItem.BoardActionType.Claim, item.Entity.BoardIndex, data.collectableType, data);
        DestroyItem(item);

        if (CounterCurrency.Of(data.SetID) is var (currency, isEventEnergy))
        {
            var reasons = sources
                .GetEntryList()
                .Select(source =>
                    (currency == CollectableType.Energy ? source.Trigger : WithEventTag(source.Trigger), source.WeightAmount)
                );
            if (Wallet.Gain(currency, amount, [.. reasons], isEventEnergy ? EventEntity : null))
            {
                Features.BoardTaskHandler?.OnLevelComplete(User.Level);
                // The last star to land opens the chest. On an event's board it is not shown: it waits at home.
                if (!IsEventBoard)
                {
                    IsLevelUp = true;
                    SceneController.Instance?.ScreenNavigator.HoldUntilLevelUp();
                }
            }
        }
        EventBus<ReportEvent.ItemClaim>.Raise(new(data.ToItemInfo()));
        Effects.Play("CollectSparks", position).AboveTutorial();
        SpawnAnimatedCollectable(FirstOfSet(data.SetID), position, data.AnimatedAmount, amount);
    }

    public void OnEvent(BoardEvent.EnergyRefillSuccess e)
    {
        SpawnAnimatedCollectable(FirstOfSet(e.SetID), e.Position, BoardData.TaskRewardCount, e.Amount);
    }

    /// <summary>An event's currency item is counted and removed in one save; only its picture still flies to the event's icon.</summary>
    public void CollectEventCurrency(ItemController item)
    {
        if (!item.IsOnBoard || Features.GetHandler<IBoardItemCurrencyHandler>(item.Data.FeatureID) is not { } handler)
            return;
        var (data, place, from) = (item.Data, item.Entity.BoardIndex, item.Node.WorldPosition);
        handler.CurrencyClicked(item.ItemRuntimeData);
        DestroyItem(item);
        if (handler is not RecurringEventHandlerBase recurringEvent)
            return;
        ReportAction(DraggableItem.BoardActionType.Claim, place, recurringEvent.GetReportName(), data);
        CurrencyAnimatedController.Start(recurringEvent, data, from);
    }

    public void SpawnAnimatedCollectable(BoardItemCollectable collectableData, Vector2 position, int count, int toCollect)
    {
        foreach (var piece in RewardPiece.Split(toCollect, Math.Min(count, toCollect), interval: BoardData.TaskCoinIncrementDelay))
            AnimatedCollectableController.Create(Node, position).InitializeCurrency(this, collectableData, piece);
    }

    private BoardItemCollectable FirstOfSet(int setID) => (BoardItemCollectable)FindItemData(setID, 1)!;

    private string WithEventTag(string trigger) =>
        BoardData.EventData is { } boardEvent && !trigger.Contains("_" + boardEvent.EventTag)
            ? $"{trigger}_{boardEvent.EventTag}"
            : trigger;
}
