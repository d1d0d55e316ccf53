namespace VevazAzovaz.TimedFeatures;

/// <summary>The events played on boards of their own. None runs in this version.</summary>
public partial class BoardEventHandler
{
    public EventBoardConfigItem? GetEventBoardConfigItem(int index) => null;

    public EventBoardConfigItem? GetCurrentBoardEventConfigItem() => null;

    public EventData? GetEventData(int index) => null;

    public EventEntity? GetRunningEventEntity() => null;

    public void SetFinishWaitingEvent(EventBoardConfigItem config) => Live.ShownBoard?.EventEntity?.IsEventFinished = true;
}
