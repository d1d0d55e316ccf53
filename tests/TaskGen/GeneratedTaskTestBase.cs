/*
 * Runs a headless game for tests of generated tasks and gives them a prepared board. StartAtLevel
 * comes first: it edits the level, items and tasks, saves them and restarts, so that the game
 * builds its board and fills the slots from this save. The properties read the current game at
 * each access, so they stay valid after a restart, while a task kept in a variable may not.
 */
using Tests.TasksTests;
using static Tests.ItemCodes;

namespace Tests.TaskGenTests;

public abstract class GeneratedTaskTestBase(bool developer = false) : IDisposable
{
    protected readonly HeadlessGame Game = new(isDeveloper: developer);

    protected GeneratedTaskHandler Handler => CurrentGame.GeneratedTasks!;

    protected SavedTasksEntity SavedTasks => Game.Board.SavedBoard.Tasks;

    protected List<CustomerTask> TasksInSlots => SavedTasks.ActiveTasks.FindAll(task => task.UsesGeneratedTaskSlot);

    public virtual void Dispose()
    {
        Game.Dispose();
        GC.SuppressFinalize(this);
    }

    /// <summary>Also puts the first spawner on the board, and waits until all task slots are filled.</summary>
    protected void StartAtLevel(int playerLevel, params string[] itemsOnBoard)
    {
        Game.Start();
        (Game.User.Level, Game.User.Energy) = (playerLevel, 50);
        Game.SkipIntroductionPopups();
        Game.Board.PlayerSave.Positions.ForEach(position => position.Cell.IsLocked = false);
        // The pattern also matches empty positions, so everything but the level 4 spawner is
        // removed.
        Game.Board.PlayerSave.Positions.FindAll(position => position.Item is not { SetID: MakeupBagSetId, Level: 4 })
            .ForEach(position => position.RemoveItemAndItemUnderCloud());
        // The items take the positions from index 0 on, in the order of the arguments.
        foreach (var (index, item) in itemsOnBoard.Index())
        {
            var position = Game.Board.PlayerSave.Positions[index];
            position.Item = ItemEntityFactory.Create(ItemKeyConverter.ParseItemInfo(item), "extra", position.Index);
        }
        SavedTasks.ActiveTasks.Clear();
        Game.Board.SavePlayerData();
        RestartOnBoard();
    }

    protected void RestartOnBoard(double secondsLater = 0)
    {
        Game.Restart(secondsLater);
        Game.RunFrames(30, 0.1f);
        Game.WaitForIdleTaskStrip();
    }

    protected void CompleteTask(CustomerTask task) => Game.CompleteTask(Game.TaskCards.Single(card => card.CustomerTask == task));

    /// <summary>
    /// Both sides are sorted, so the order of the cards does not matter, but a missing, surplus or
    /// doubled card fails.
    /// </summary>
    protected void AssertEveryTaskHasACard() =>
        Assert.Equal(
            SavedTasks.ActiveTasks.Select(task => task.TaskNo).Order(),
            Game.TaskCards.Select(card => card.CustomerTask.TaskNo).Order()
        );
}
