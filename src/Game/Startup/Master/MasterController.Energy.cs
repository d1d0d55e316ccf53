namespace RibbonRoom;

// Energy comes back unit by unit while a board is shown, and all at once for the time it was not.
public sealed partial class MasterController
{
    /// <summary>Milliseconds from one unit to the next, on the board that was built last.</summary>
    public long CurrentBoardUpdateStepMs { get; private set; }

    public EventData? GetEventData(int index) => MasterFeatureHandler.BoardWeekHandler?.GetEventData(index);

    /// <summary>Grants what fell due while the player was away; at a board's start only once for that board.</summary>
    public void ProcessOfflineEnergyGain(UserEntity user, bool isBoardInit = false)
    {
        if (SceneController.Instance?.BoardController is not { } board || (isBoardInit && board.BoardInitEnergyProcessed))
            return;
        if (isBoardInit)
            board.SetBoardInitEnergiesProcessed();
        var units =
            board.IsEventBoard && board.BoardData.HasOwnEnergy()
                ? ProcessEventEnergyGain(board.EventEntity)
                : ProcessOfflineEnergyGainDefaultBoard(user);
        LogManager.Log($"Offline Change Energy amount: {units} isBoardInit: {isBoardInit} isEvent : {board.IsEventBoard}");
    }

    private int ProcessOfflineEnergyGainDefaultBoard(UserEntity user)
    {
        var gain = OfflineEnergy.Until(
            DateUtils.CurrentMillisecond(),
            user.NextEnergyUpdatesAt,
            MainBoardData.GetEnergyUpdateNextMs(),
            MainBoardData.GetMaxUserEnergy() - user.Energy
        );
        user.NextEnergyUpdatesAt = gain.NextDueAt;
        if (gain.Units == 0)
            return 0;
        LogManager.Log("offline energy gained: " + gain.Units);
        Wallet.Regain(gain.Units);
        return gain.Units;
    }

    private int ProcessEventEnergyGain(EventEntity? record)
    {
        if (record == null || GetSpecialEnergyData(record) is not { } data)
            return 0;
        var gain = OfflineEnergy.Until(
            DateUtils.CurrentMillisecond(),
            record.NextEnergyUpdatesAt,
            data.GetEnergyUpdateNextMs(),
            data.MaxUserEnergy - record.GetSpecialEnergy()
        );
        record.NextEnergyUpdatesAt = gain.NextDueAt;
        if (gain.Units == 0)
            return 0;
        LogManager.Log($"offline special energy gained for event id{record.Index} : {gain.Units}");
        Wallet.Regain(gain.Units, record);
        return gain.Units;
    }

    private void UpdateEnergies()
    {
        if (_boardEntity == null || SceneController.Instance?.BoardController is not { BoardInitEnergyProcessed: true } board)
            return;
        var time = DateUtils.CurrentMillisecond();
        if (board.BoardData.HasOwnEnergy())
            ProcessEventEnergies(_boardEntity, time);
        else
            ProcessDefaultEnergy(_boardEntity.User, time);
    }

    // While energy is full the due time stays in the past, so the first unit spent comes back at once.
    private void ProcessDefaultEnergy(UserEntity user, long time)
    {
        if (time < user.NextEnergyUpdatesAt || user.Energy >= MainBoardData.GetMaxUserEnergy())
            return;
        user.NextEnergyUpdatesAt = time + CurrentBoardUpdateStepMs;
        Wallet.Regain(1);
    }

    private void ProcessEventEnergies(BoardEntity boardEntity, long time)
    {
        foreach (var record in boardEntity.BoardEventEntities ?? [])
        {
            if (record == null || time < record.NextEnergyUpdatesAt)
                continue;
            if (GetSpecialEnergyData(record) is not { } data || record.GetSpecialEnergy() >= data.MaxUserEnergy)
                continue;
            record.NextEnergyUpdatesAt = time + CurrentBoardUpdateStepMs;
            Wallet.Regain(1, record);
        }
    }

    /// <summary>The event's data, as long as it runs on an energy of its own.</summary>
    private EventData? GetSpecialEnergyData(EventEntity record) =>
        !record.IsFinishPopupShown && GetEventData(record.Index) is { UseDefaultEnergies: false } data ? data : null;
}
