/*
 * Reads the look and board of each event on first use and keeps them by event index, and replaces
 * level rewards when the status of a feature changes. LoadBoardData builds on GetEventData, while
 * GetBoardData only returns a board that is already loaded.
 */
namespace VevazAzovaz.BoardEvents;

// An event's look and board come with the game, in content/events. An event that this version has none for is never shown.
public partial class BoardEventHandler : IItemRewardConvertHandler
{
    private readonly Dictionary<int, EventData?> _eventDataMap = [];
    private readonly Dictionary<int, BoardEventBoardData> _boardDataMap = [];

    public EventData? GetEventData(int index)
    {
        // A null result is stored too, so missing content is not read again on each call.
        if (!_eventDataMap.TryGetValue(index, out var data))
            _eventDataMap[index] = data = BoardDataLoader.ReadEventData(index);
        return data;
    }

    public EventData? GetCurrentEventData() => GetCurrentBoardEventConfigItem() is { } item ? GetEventData(item.Index) : null;

    public BoardEventBoardData? GetBoardData(int index) => _boardDataMap.GetValueOrDefault(index);

    public BoardEventBoardData? LoadBoardData(int index)
    {
        if (GetBoardData(index) is { } loaded)
            return loaded;
        // The look is checked first, so without it no board is read or stored.
        if (GetEventData(index) is not { } eventData)
            return null;
        var board = _boardDataMap[index] = BoardDataLoader.ReadEventBoard(index);
        board.EventData = eventData;
        VeskSpawnerManager.Instance.InitBoardEvent(_remappedEventBoardConfig, board);
        return board;
    }

    /// <summary>
    /// Returns false if no board was loaded. The event's look stays cached, so a later load reads
    /// only the board again.
    /// </summary>
    public bool ReleaseBoardData(int index) => _boardDataMap.Remove(index);

    public void InitializeItemRewardConversion() => ItemRewardConvertHandler.TryAddConvertHandler(this);

    /// <summary>The levels pay a stand-in for the items of a feature that does not run.</summary>
    public void ItemRewardConvertUpdated(ItemRewardConvertEvent.FeatureStatusUpdated e)
    {
        var rewards = _runningEventBoardConfigItems
            .Values.SelectMany(item => item.Levels.LevelItems)
            .SelectMany(level => (level.RegularRewards ?? []).Concat(level.LevelUpReward?.Rewards ?? []));
        // The reward objects of the configuration are changed in place, so a later update starts
        // from the replaced items. Rewards without a backup item keep their set and level.
        foreach (var reward in rewards)
        {
            if (
                ItemRewardConvertHandler.TryGetBackupItem(
                    e.ItemRewardConvertType,
                    e.ConvertConfigs,
                    reward.ItemSet,
                    reward.ItemLevel,
                    out var backup
                )
            )
                (reward.ItemSet, reward.ItemLevel) = (backup.SetID, backup.Level);
        }
    }
}
