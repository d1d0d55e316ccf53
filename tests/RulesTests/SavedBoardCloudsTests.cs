/*
 * Checks that reaching a level opens only the clouds of that level. The saved positions are first
 * rebuilt from the board data, then SavedBoardClouds tries each of them for level 3, while level 4
 * serves as the control group.
 */
namespace RulesTests;

public sealed class SavedBoardCloudsTests : RulesTestBase
{
    [Fact]
    public void OnlyTheCloudOfThisLevelOpensAndItsItemsAppear()
    {
        const int OpenedLevel = 3,
            LaterLevel = 4;
        SavedBoardRepair repair = new(Player, Player, Board);
        // The positions from the base constructor must go first, or the repair would find them
        // instead of creating new ones.
        Player.Positions.Clear();
        for (int x = 0; x < Board.ColumnCount; x++)
        for (int y = 0; y < Board.RowCount; y++)
            repair.GetOrCreateSavedPosition(new(x, y));
        // Both lists are taken while the cells are still locked, because FindCovered no longer
        // finds a cell after it opens.
        var opened = FindCovered(OpenedLevel);
        var later = FindCovered(LaterLevel);

        SavedBoardClouds clouds = new(Board);
        var uncovered = Player.Positions.FindAll(position => clouds.TryUncoverItem(position, OpenedLevel));

        Assert.NotEmpty(uncovered);
        Assert.All(uncovered, position => Assert.Equal(position.Index, position.Item!.BoardIndex));
        // A cell without an item opens too, but TryUncoverItem does not report it.
        Assert.Equal(opened.FindAll(position => position.Item != null), uncovered);
        Assert.All(opened, position => Assert.False(position.Cell.IsLocked));
        Assert.NotEmpty(later);
        Assert.Equal(later, FindCovered(LaterLevel));

        static List<BoardPositionEntity> FindCovered(int level) =>
            Player.Positions.FindAll(position => position.Cell is { IsLocked: true } cell && cell.UnlockLevel == level);
    }
}
