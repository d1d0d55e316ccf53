namespace RibbonRoom;

// Events that are passed on to a service, and the first steps on a new board.
public sealed partial class MasterController : IEventReceiver<BoardEvent.InitializeBoard>, IEventReceiver<EntityUpdateEvent.CurrencyUpdate>
{
    private BoardData? _currentEventBoardData;

    /// <summary>Features ask for the player as they start, so a new one's record is known before them.</summary>
    public void TakeNewPlayer(BoardEntity record)
    {
        if (_boardEntity != null)
            return;
        SetBoardEntity(record);
        if (ConfigClient.IsTester())
            record.GetTesterEntity().InitializeSession();
    }

    public void OnEvent(BoardEvent.InitializeBoard e)
    {
        if (e.BoardData.EventData != null)
            _currentEventBoardData = e.BoardData;
        CurrentBoardUpdateStepMs = e.BoardData.HasOwnEnergy()
            ? e.BoardData.EventData!.GetEnergyUpdateNextMs()
            : MainBoardData.GetEnergyUpdateNextMs();
        SetFirstMidnights(BoardEntity.User);
    }

    public void OnEvent(EntityUpdateEvent.CurrencyUpdate e)
    {
        switch ((CollectableType)e.SetID, e.ChangeAmount)
        {
            case (CollectableType.Energy, < 0):
                TellOfProgress(nameof(ITaskProgressHandler.SpendEnergy), feature => feature.SpendEnergy(e.ChangeAmount));
                break;
            case (CollectableType.Gem, < 0):
                TellOfProgress(nameof(ITaskProgressHandler.SpendGem), feature => feature.SpendGem(e.ChangeAmount));
                break;
            case (CollectableType.Coin, > 0):
                MasterFeatureHandler.Tell<ICoinCurrencyHandler>(nameof(ICoinCurrencyHandler.CollectableCollect), feature =>
                    feature.CollectableCollect(e.ChangeAmount, e.Trigger)
                );
                TellOfProgress(nameof(ITaskProgressHandler.CollectCoin), feature => feature.CollectCoin(e.ChangeAmount));
                break;
        }
    }

    private void TellOfProgress(string what, Action<ITaskProgressHandler> tell) => MasterFeatureHandler.Tell(what, tell);
}
