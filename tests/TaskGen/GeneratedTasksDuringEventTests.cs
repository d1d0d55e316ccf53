using Tests.BoardWeeksTests;
using Tests.TasksTests;

namespace Tests.TaskGenTests;

public class GeneratedTasksDuringEventTests
{
    [Fact]
    public void GeneratedTasksStayAndTheirCooldownsContinueWhileThePlayerIsOnAnEventBoard()
    {
        using var game = new BoardWeekTestGame();
        game.SavedTasks.ActiveTasks.Clear();
        game.Board.SavePlayerData();
        game.Restart();
        game.RunFrames(30, 0.1f);
        game.WaitForIdleTaskStrip();
        // Without a backup task, the completed task leaves a cooldown.
        game.SavedTasks.BackupTaskCount = 0;
        game.CompleteTask(game.TaskCards.First(card => card.CustomerTask.UsesGeneratedTaskSlot));
        var tasksBefore = SlotTasks();
        Assert.Single(game.SavedTasks.SlotCooldowns);

        game.GoHome();
        game.OpenEventBoard();
        const int LongerThanAnyCooldown = 600;
        game.ShiftClock(LongerThanAnyCooldown);
        game.CompleteFirstTask();
        Assert.All(game.TaskCards, card => Assert.Equal(BoardTaskType.Default, card.BoardTaskType));
        Assert.Equal(tasksBefore, SlotTasks());

        game.Tap("HomeButton");
        game.RunUntil(() => SceneController.Instance?.BoardController is { IsEventBoard: false, IsInitialized: true } && game.AcceptsInput);
        game.RunFrames(40, 0.1f);
        game.WaitForIdleTaskStrip();
        // The cooldown has ended meanwhile, so a new task has come.
        Assert.Single(SlotTasks().Except(tasksBefore));
        Assert.Equal(tasksBefore.Count + 1, game.TaskCards.Count(card => card.CustomerTask.UsesGeneratedTaskSlot));

        List<int> SlotTasks() =>
            [.. game.Master.BoardEntity.BoardTask.ActiveTasks.Where(task => task.UsesGeneratedTaskSlot).Select(task => task.TaskNo)];
    }
}
