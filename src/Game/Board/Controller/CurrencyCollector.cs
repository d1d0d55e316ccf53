/*
 * Turns a clicked currency item into a saved amount. Both collecting methods first note what they
 * need from the item, then remove it and add its value in one save change, and only afterwards
 * update the view, reports and effects. Ordinary currency goes to the wallet and may complete a
 * player level, while event currency is handed to the handler of its event. Most effects and
 * reports of ordinary currency run with their errors logged, so a failure there does not stop the
 * rest.
 */
namespace RibbonRoom;

/// <summary>Collects currency items from the board. The amount is added immediately; the flying icons are only an animation.</summary>
public sealed class CurrencyCollector(BoardSession session, BoardActionReports reports, ItemPlacer placer, Node boardNode)
{
    public void CollectCurrencyItem(ItemController item, CollectableBoardItem currencyData)
    {
        EventBus<BoardEvents.CurrencyItemCollected>.Raise(new(currencyData));
        // Position, amount and sources are read while the item is still on the board, because the
        // steps after its removal need them.
        var position = item.Node.WorldPosition;
        var amount = currencyData.GetRewardAmount();
        var sources = CreateCurrencySourceBreakdown(item);
        Log.RunAndLogErrors(() =>
            reports.ReportItemAction(
                ItemPointerInput.BoardActionType.Claim,
                item.Entity.BoardIndex,
                currencyData.collectableType,
                currencyData
            )
        );
        // The result is true only if the added currency completes a level. A set that matches no
        // currency kind gives false.
        var isLevelCompleted = CurrentGame.ChangeSaveOrRestore(() =>
        {
            item.GetBoardPosition().SavedPosition.RemoveItemAndItemUnderCloud();
            return CurrencyKind.FindById(currencyData.SetID) is { } currency && AddCurrency(currency, amount, sources);
        });

        placer.ShowItemRemoval(item);
        if (isLevelCompleted)
            Log.RunAndLogErrors(PrepareLevelUp);
        EventBus<AnalyticsEvents.CurrencyItemCollected>.Raise(new(currencyData.ToItemInfo()));
        Log.RunAndLogErrors(() => VisualEffects.Play("CollectSparks", position).ShowAboveTutorial());
        // The flying icons use the level one item of the set, whatever level was collected, but
        // carry the full amount.
        FlyCurrencyToCounter(GetLevelOneCurrencyItem(currencyData.SetID), position, currencyData.AnimatedAmount, amount);
    }

    private static CurrencySourceBreakdown CreateCurrencySourceBreakdown(ItemController currencyItem)
    {
        var sources = new CurrencySourceBreakdown(currencyItem.Data.ToItemInfo(), currencyItem.Entity.RewardHistoryEntity);
        sources.DivideAmountAmongSources();
        return sources;
    }

    /// <returns>True if the added experience completes the level.</returns>
    private bool AddCurrency(CurrencyKind currency, int currencyAmount, CurrencySourceBreakdown sources)
    {
        // Reasons for energy stay untagged. For other currencies the event tag is added, so that
        // analytics can tell event income apart.
        var isEnergy = currency.CollectableType == CollectableType.Energy;
        var reasons = sources
            .GetSourceAmounts()
            .Select(source => (isEnergy ? source.Reason : AddEventTagToReasonForAnalytics(source.Reason), source.Amount));
        // The event's entity is passed only for event energy; for other currencies the wallet gets
        // null.
        return session.PlayerSave.Wallet.Add(
            currency.CollectableType,
            currencyAmount,
            [.. reasons],
            currency.IsEventEnergy ? session.EventEntity : null
        );
    }

    private void PrepareLevelUp()
    {
        // Runs on event boards too, unlike the steps below.
        CurrentGame.GeneratedTasks?.OnPlayerLevelCompleted(session.User.Level);

        // On an event board, the level-up popup opens only after the player has returned to the home screen.
        if (session.IsEventBoard)
            return;

        // The level-up popup opens when the last flying star has reached the experience counter.
        session.HasLastRewardCompletedLevel = true;
        // Keeps the player from acting on the board between completing the level and the level-up.
        BoardSceneController.Instance?.ScreenNavigator.BlockInputUntilLevelUp();
    }

    /// <summary>Collects an item that is the currency of an event. The currency is added and the item removed in the same save.</summary>
    public void CollectEventCurrency(ItemController item)
    {
        if (!item.IsOnBoard)
            return;
        // Without a handler for the item's feature, nothing is changed and the item stays on the
        // board.
        var handler = session.Features.GetHandler<IEventWithCurrencyItems>(item.Data.FeatureID);
        if (handler == null)
            return;
        // Noted before the removal, because the report and the flight happen after it.
        var data = item.Data;
        var coordinate = item.Entity.BoardIndex;
        var worldPosition = item.Node.WorldPosition;
        CurrentGame.ChangeSaveOrRestore(() =>
        {
            item.GetBoardPosition().SavedPosition.RemoveItemAndItemUnderCloud();
            handler.OnCurrencyItemClicked(item.Entity);
        });
        placer.ShowItemRemoval(item);
        // With other kinds of handlers the currency is already collected here, but there is no
        // report and no flight.
        if (handler is not RecurringEventHandlerBase recurringEvent)
            return;
        reports.ReportItemAction(ItemPointerInput.BoardActionType.Claim, coordinate, recurringEvent.GetFeatureNameForAnalytics(), data);
        EventItemFlight.FlyToIcon(recurringEvent, data, worldPosition);
    }

    public void FlyCurrencyToCounter(CollectableBoardItem collectableData, Vector2 startPosition, int maxPieceCount, int currencyAmount)
    {
        // Limits the pieces to one per unit of currency. With a maximum of 5, an amount of 3 asks
        // for 3 pieces and an amount of 50 asks for 5.
        foreach (
            var piece in FlyingRewardPiece.SplitIntoPieces(
                currencyAmount,
                Math.Min(maxPieceCount, currencyAmount),
                intervalSeconds: session.BoardData.TaskCoinIncrementDelay
            )
        )
            FlyingBoardReward.Create(boardNode, startPosition).InitializeForCurrency(session, collectableData, piece);
    }

    /// <summary>
    /// The cast throws if level one of the set is another kind of item.
    /// </summary>
    public CollectableBoardItem GetLevelOneCurrencyItem(int itemSetId) => (CollectableBoardItem)session.FindItemData(itemSetId, 1)!;

    private string AddEventTagToReasonForAnalytics(string reason)
    {
        // With the tag "spring", the reason "merge" becomes "merge_spring", while "merge_spring"
        // stays as it is. Without event data the reason is unchanged.
        var eventTag = session.BoardData.EventData?.EventTag;
        var needsTag = session.BoardData.EventData != null && !reason.Contains("_" + eventTag);
        return needsTag ? $"{reason}_{eventTag}" : reason;
    }
}
