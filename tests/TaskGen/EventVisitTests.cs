/*
 * Checks that generated tasks of the main board survive a visit to an event board. The test lets
 * the slots fill, puts one on cooldown, lets the time pass during the event, and expects one new
 * task after the return.
 */
using Tests.BoardWeeksTests;
using Tests.TasksTests;

namespace Tests.TaskGenTests;

public class EventVisitTests
{
    [Fact]
    public void A_visit_to_an_event_leaves_the_generated_tasks_alone_and_their_cooldowns_running()
    {
        using var game = new EventPlay();
        game.Tasks.ActiveTasks.Clear();
        game.Board.Save();
        game.Restart();
        game.RunFrames(30, 0.1f);
        game.Settle();
        // Without a backup task, the slot of the served task stays empty and gets a cooldown.
        game.Tasks.BackupTaskCount = 0;
        game.Serve(game.Cards.First(card => card.BoardTaskItem.UsesTaskSlot));
        var kept = SlotTasks();
        Assert.Single(game.Tasks.SlotCooldowns);

        game.GoHome();
        game.Enter();
        game.ShiftClock(600);
        game.Deliver();
        Assert.All(game.Cards, card => Assert.Equal(BoardTaskType.Default, card.BoardTaskType));
        Assert.Equal(kept, SlotTasks());

        game.Tap("HomeButton");
        game.RunUntil(() => SceneController.Instance?.BoardController is { IsEventBoard: false, IsInitialized: true } && game.AcceptsInput);
        game.RunFrames(40, 0.1f);
        game.Settle();
        // Except compares task numbers, so exactly one task is new and the kept ones are not
        // counted.
        Assert.Single(SlotTasks().Except(kept));
        Assert.Equal(kept.Count + 1, game.Cards.Count(card => card.BoardTaskItem.UsesTaskSlot));

        List<int> SlotTasks() =>
            [.. game.Master.BoardEntity.BoardTask.ActiveTasks.Where(task => task.UsesTaskSlot).Select(task => task.TaskNo)];
    }
}
