/*
 * Turns two kinds of bus event into controller state and calls on features. When a board is
 * initialized, its refill interval is set and the next midnights are prepared. When a currency
 * changes, its type and sign decide which handlers are told. SetSaveOfNewPlayer supplies a save
 * only where none is set yet.
 */
namespace RibbonRoom;

// Forwards events to services, and prepares a new board.
public sealed partial class MasterController
    : IEventReceiver<BoardEvents.BoardInitialized>,
        IEventReceiver<PlayerDataEvents.CurrencyChanged>
{
    /// <summary>
    /// Keeps the last event board even after the main board is shown again. The level-up code reads
    /// its EventTag.
    /// </summary>
    private BoardData? _currentEventBoardData;

    /// <summary>Sets a new player's save. Call this before the features start, because they use the save when they start.</summary>
    public void SetSaveOfNewPlayer(BoardEntity boardEntity)
    {
        if (_boardEntity != null)
            return;
        SetBoardEntity(boardEntity);
        if (ConfigClient.IsTester())
            boardEntity.GetTesterCountersEntity().StartSessionCounters();
    }

    public void OnEvent(BoardEvents.BoardInitialized e)
    {
        if (e.BoardData.EventData != null)
            _currentEventBoardData = e.BoardData;
        // A board with separate energy must have EventData. An event board without separate energy
        // uses the main board's interval.
        EnergyRefillIntervalMs = e.BoardData.HasSeparateEnergy()
            ? e.BoardData.EventData!.GetEnergyRefillIntervalMs()
            : MainBoardData.GetEnergyRefillIntervalMs();
        InitializeNextMidnights(BoardEntity.User);
    }

    public void OnEvent(PlayerDataEvents.CurrencyChanged e)
    {
        // The sign separates spending from gaining. An Energy change of -5 reaches OnEnergySpent
        // as -5, still negative, while Energy +5 or Coin -20 matches no case and is ignored.
        switch ((CollectableType)e.SetID, e.ChangeAmount)
        {
            case (CollectableType.Energy, < 0):
                NotifyPlayerActionHandlers(nameof(IPlayerActionHandler.OnEnergySpent), feature => feature.OnEnergySpent(e.ChangeAmount));
                break;
            case (CollectableType.Gem, < 0):
                NotifyPlayerActionHandlers(nameof(IPlayerActionHandler.OnGemsSpent), feature => feature.OnGemsSpent(e.ChangeAmount));
                break;
            case (CollectableType.Coin, > 0):
                FeatureManager.NotifyFeatures<ICoinCurrencyHandler>(nameof(ICoinCurrencyHandler.OnCurrencyCollected), feature =>
                    feature.OnCurrencyCollected(e.ChangeAmount, e.Reason)
                );
                NotifyPlayerActionHandlers(nameof(IPlayerActionHandler.OnCoinsCollected), feature =>
                    feature.OnCoinsCollected(e.ChangeAmount)
                );
                break;
        }
    }

    private void NotifyPlayerActionHandlers(string methodName, Action<IPlayerActionHandler> notify) =>
        FeatureManager.NotifyFeatures(methodName, notify);
}
