/*
 * Checks that a stay on an event board neither changes the generated tasks of the main board nor
 * stops their cooldowns. The test fills the slots, starts one cooldown, moves the clock while the
 * event board is open, and compares task numbers before, during and after the stay.
 */
using Tests.BoardWeeksTests;
using Tests.TasksTests;

namespace Tests.TaskGenTests;

public class GeneratedTasksDuringEventTests
{
    [Fact]
    public void GeneratedTasksStayAndTheirCooldownsContinueWhileThePlayerIsOnAnEventBoard()
    {
        using var game = new BoardWeekTestGame();
        FillTaskSlots();
        StartCooldownInOneSlot();
        // This is a copy of the numbers, taken while one slot is empty, so the later list must
        // have one more.
        var tasksBefore = GetTasksInSlots();

        game.GoHome();
        game.OpenEventBoard();
        const int LongerThanAnyCooldown = 600;
        game.ShiftClock(LongerThanAnyCooldown);
        game.CompleteFirstTask();
        Assert.All(game.TaskCards, card => Assert.Equal(BoardTaskType.Default, card.BoardTaskType));
        // The cooldown is over by now, yet the empty slot is not filled before the return.
        Assert.Equal(tasksBefore, GetTasksInSlots());

        game.ReturnToMainBoard();
        game.RunFrames(40, 0.1f);
        game.WaitForIdleTaskStrip();
        // The cooldown has ended on the event board.
        Assert.Single(GetTasksInSlots().Except(tasksBefore));
        Assert.Equal(tasksBefore.Count + 1, game.TaskCards.Count(card => card.CustomerTask.UsesGeneratedTaskSlot));

        void FillTaskSlots()
        {
            game.SavedTasks.ActiveTasks.Clear();
            game.Board.SavePlayerData();
            game.Restart();
            game.RunFrames(30, 0.1f);
            game.WaitForIdleTaskStrip();
        }

        void StartCooldownInOneSlot()
        {
            // Without a backup task, the slot gets a cooldown.
            game.SavedTasks.BackupTaskCount = 0;
            game.CompleteTask(game.TaskCards.First(card => card.CustomerTask.UsesGeneratedTaskSlot));
            Assert.Single(game.SavedTasks.SlotCooldowns);
        }

        // Reads the main save instead of the board in use, so that it gives the main board's tasks
        // during the event too.
        List<int> GetTasksInSlots() =>
            [.. game.GameRoot.PlayerSave.BoardTask.ActiveTasks.Where(task => task.UsesGeneratedTaskSlot).Select(task => task.TaskNo)];
    }
}
