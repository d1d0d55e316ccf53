using static RibbonRoom.ReportEvent;

namespace RibbonRoom;

/// <summary>The play on an event's own board.</summary>
internal sealed class BoardWeekReports : ReportTable
{
    public BoardWeekReports()
    {
        Visit(Row<EventClick>("event_click").Of(e => e.BoardEntity), e => (e.EventName, e.EventCount, e.ItemTaskIndex));
        Visit(Row<EventEnter>("event_enter").Of(e => e.BoardEntity), e => (e.EventName, e.EventCount, e.ItemTaskIndex));

        Row<EnergyGet>("boardevent_energy_get")
            .Of(e => e.BoardEntity)
            .If(e => e.EventEntity is not null)
            // What waited for its week arrives on any board.
            .Text("boardevent_name", e => BoardWeekHandler.TagOf(e.EventEntity!.Index))
            .Whole("boardevent_level", e => e.EventEntity!.Step)
            .Text("boardevent_level_balance", e => GetBoardEventLevelBalance(e.EventEntity!))
            .Whole("boardevent_energy_balance", e => e.EventEntity!.GetSpecialEnergy())
            .Text("trigger", e => e.Trigger)
            .Real("amount", e => e.Amount)
            .Player(PlayerReportValues.CommonEnergyFirst)
            .Season();

        Task(Row<BoardEventItemTaskShown>("boardevent_task_shown").Of(e => e.BoardEntity), e => (e.BoardTaskItem, e.EventEntity))
            .Text("item_id", e => TaskReports.GoalsOf(e.BoardTaskItem))
            .Text("additional_rewards", e => TaskReports.ExtraRewardOf(e.BoardTaskItem));
        Task(Row<BoardEventItemTaskDone>("boardevent_task_done").Of(e => e.BoardEntity), e => (e.BoardTaskItem, e.EventEntity))
            .Text("additional_rewards", e => TaskReports.ExtraRewardOf(e.BoardTaskItem))
            .Text("item_id", e => TaskReports.GoalsOf(e.BoardTaskItem));
        Row<BoardEventCurrencyGet>("boardevent_currency_get")
            .Common()
            .Text("boardevent_params", e => EventTag == "" ? "" : Progress(e.BoardTaskItem, e.EventEntity))
            .Season();

        Row<EventBoardLevelComplete>("board_event_level_complete")
            .If(_ => EventTag != "")
            .Common()
            .Season()
            .Whole("boardevent_level", e => e.EventEntity.Step)
            .Whole("boardevent_level_balance", e => e.EventEntity.Progress)
            .Text("boardevent_name", _ => EventTag)
            .Whole("boardevent_energy_balance", e => e.EventEntity.SpecialEnergy)
            .Whole("level_gem_spend", e => e.EventEntity.LevelGemSpend)
            .Whole("level_gem_get", e => e.EventEntity.LevelGemGet)
            .Whole("total_energy_spent", e => e.EventEntity.LevelEnergySpend)
            .Then(e => e.EventEntity.ResetLevelGainAndSpends());
    }

    /// <summary>The points in the present level, and what it takes; -1 where nobody knows.</summary>
    public static string GetBoardEventLevelBalance(EventEntity board) => $"{board.Progress}_{LevelTotal(board)}";

    private static int LevelTotal(EventEntity board) =>
        CurrentGame.Features?.BoardWeekHandler.Find(board.Index)?.Levels is { LevelItems.Count: > 0 } levels
            ? levels.GetCurrentLevelData(board).TotalXP
            : -1;

    private static string Progress(BoardTaskItem task, EventEntity board) =>
        $"{EventTag}_{task.XP}_{board.Progress + task.XP}_{LevelTotal(board)}_{board.Step}";

    private static void Visit<T>(Report<T> row, Func<T, (string Name, int Count, int TaskIndex)> board)
        where T : struct, IEvent =>
        row.Text("event_name", e => board(e).Name)
            .Whole("event_count", e => board(e).Count)
            .Whole("event_item_task_index", e => board(e).TaskIndex)
            .Common()
            .Season();

    private static Report<T> Task<T>(Report<T> row, Func<T, (BoardTaskItem Task, EventEntity Board)> done)
        where T : struct, IEvent =>
        row.Player("level level_balance meta_task_max coin_balance gem_balance energy_balance item_task_max meta_level")
            .Whole("boardevent_task_index", e => done(e).Task.TaskNo)
            .Whole("boardevent_currency_reward", e => done(e).Task.XP)
            .Whole("boardevent_level", e => done(e).Board.Step)
            .Text("boardevent_level_balance", e => GetBoardEventLevelBalance(done(e).Board))
            .Whole("boardevent_energy_balance", e => done(e).Board.GetSpecialEnergy())
            .Text("boardevent_name", _ => EventTag);
}
