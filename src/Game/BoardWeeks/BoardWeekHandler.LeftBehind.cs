namespace RibbonRoom;

// Another event may have taken the place of the one that she played last.
public partial class BoardWeekHandler
{
    /// <summary>Ended turns that still owe their farewell, and that neither calendar nor configuration names any more.</summary>
    private List<EventBoardConfigItem> FindLeftBehind(EventBoardConfig config)
    {
        List<EventBoardConfigItem> leftBehind = [];
        foreach (var record in (_boardEntity.BoardEventEntities ?? []).OfType<EventEntity>())
        {
            if (_allEvents!.Exists(item => item.Index == record.Index))
                continue;
            var owing = new[] { record.EarlierTurn, record }.OfType<EventEntity>().Where(IsOwing).ToList();
            if (owing.Count > 0 && GetEventData(record.Index) != null)
                leftBehind.Add(ItemFor(record, config));
            else
                owing.ForEach(PayWithoutFarewell);
        }
        return leftBehind;
    }

    private static bool IsOwing(EventEntity turn) => turn.IsInitialized && turn.IsTimeUp() && turn.OwesFarewell();

    /// <summary>While she hears the farewell, all numbers are those of the present event.</summary>
    private static EventBoardConfigItem ItemFor(EventEntity record, EventBoardConfig config)
    {
        var item = RecordCopy.Of(config.Events.Find(item => !item.Disabled) ?? config.Events.FirstOrDefault() ?? new());
        Schedule([item], TurnOf(record)!.Value);
        return item;
    }

    /// <summary>Words and pictures of the event have gone with its pack. What is hers comes all the same.</summary>
    private static void PayWithoutFarewell(EventEntity turn)
    {
        turn.ClaimOpenChest(null);
        (turn.IsEventFinished, turn.IsFinishPopupShown) = (true, true);
        turn.PayLeftovers().ShowWhenFree(new() { Title = "key_offer_gifts_arrive" }).Forget();
    }
}
