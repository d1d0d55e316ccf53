/*
 * Adapts the energy refill interval to the board that was just initialized, and passes currency
 * changes on to the features. FeatureManager delivers the notifications, and the sign of the
 * amount decides whether a change counts as spending or collecting.
 */
namespace RibbonRoom;

// Updates the energy refill interval when a board is initialized, and notifies features when the player spends or collects currency.
public sealed partial class GameRoot : IEventReceiver<BoardEvents.BoardInitialized>, IEventReceiver<PlayerDataEvents.CurrencyChanged>
{
    private BoardData? _currentEventBoardData;

    public void OnEvent(BoardEvents.BoardInitialized e)
    {
        // Initializing the main board does not clear this field, so it keeps the data of the last
        // event board.
        if (e.BoardData.EventData != null)
            _currentEventBoardData = e.BoardData;
        // An event board without its own energy uses the interval of the main board.
        EnergyRefillIntervalMs = e.BoardData.UsesEventEnergy()
            ? e.BoardData.EventData!.GetEnergyRefillIntervalMs()
            : MainBoardData.GetEnergyRefillIntervalMs();
        InitializeNextMidnightTimes(PlayerSave.User);
    }

    public void OnEvent(PlayerDataEvents.CurrencyChanged e)
    {
        // Spending has a negative amount and is passed on with its sign: using 5 energy calls
        // OnEnergySpent(-5). Other combinations, such as gained energy or spent coins, match no
        // case and notify nobody here.
        switch ((CollectableType)e.CurrencyId, e.AmountChange)
        {
            case (CollectableType.Energy, < 0):
                NotifyPlayerActionHandlers(nameof(IPlayerActionHandler.OnEnergySpent), feature => feature.OnEnergySpent(e.AmountChange));
                break;
            case (CollectableType.Gem, < 0):
                NotifyPlayerActionHandlers(nameof(IPlayerActionHandler.OnGemsSpent), feature => feature.OnGemsSpent(e.AmountChange));
                break;
            case (CollectableType.Coin, > 0):
                FeatureManager.NotifyFeatures<IEventWithCoinsAsPoints>(nameof(IEventWithCoinsAsPoints.OnCurrencyCollected), feature =>
                    feature.OnCurrencyCollected(e.AmountChange, e.Reason)
                );
                NotifyPlayerActionHandlers(nameof(IPlayerActionHandler.OnCoinsCollected), feature =>
                    feature.OnCoinsCollected(e.AmountChange)
                );
                break;
        }
    }

    private void NotifyPlayerActionHandlers(string methodName, Action<IPlayerActionHandler> notify) =>
        FeatureManager.NotifyFeatures(methodName, notify);
}
