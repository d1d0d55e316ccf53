/*
 * Checks the sizes and positions that Layout gives to the children of a node: in a row with
 * preferred sizes, in a row whose label can shrink, and in a grid that shrinks its cells. The
 * tests build small trees of nodes and then call PlaceChildren or, for the row with the label, let
 * the engine run frames. The grid tests repeat this with a new grid for each number of cells,
 * because the best number of columns depends on the count and on the shape of the area.
 */
namespace Tests.EngineTests;

public sealed class LayoutTests : EngineTestBase
{
    /// <summary>
    /// A preferred size of 0 counts as not set, and the item keeps its own size in that direction.
    /// With (30, 0), an item of 10 x 20 becomes 30 x 20.
    /// </summary>
    private const float IgnoredPreferredSize = 0;

    private const float LayoutItemWidth = 10,
        LayoutItemHeight = 20,
        CellSize = 150,
        Spacing = 20;

    [Theory]
    [InlineData(30, 50, 30, 50)]
    [InlineData(30, IgnoredPreferredSize, 30, LayoutItemHeight)]
    [InlineData(IgnoredPreferredSize, 50, LayoutItemWidth, 50)]
    public void ALayoutItemUsesItsPreferredWidthAndHeightIfTheyAreSet(
        float preferredWidth,
        float preferredHeight,
        float expectedWidth,
        float expectedHeight
    )
    {
        var row = new Node("Row") { Size = new(300) };
        var item = new Node("Item", row) { Size = new(LayoutItemWidth, LayoutItemHeight) };
        item.AddComponent<LayoutItem>().PreferredSize = new(preferredWidth, preferredHeight);
        row.AddComponent<Layout>().PlaceChildren();
        AssertNear(new(expectedWidth, expectedHeight), item.Size);
    }

    [Theory]
    [InlineData("Maeve")]
    // Without shrinking, this name would be wider than the whole row.
    [InlineData("Maeve Fitzroy")]
    public void ANameShrinksIfNecessaryToFitBesideAPicture(string name)
    {
        var (label, picture) = PlaceNameAndPictureInRow(name);
        Assert.True(picture.Position.X > 0.5f, "The picture is not to the right of the name.");
        AssertNameAndPictureFitInRow(label, picture);
    }

    [Fact]
    public void APictureBesideAnEmptyLabelIsInTheMiddleOfTheRow()
    {
        var (label, picture) = PlaceNameAndPictureInRow(name: "");
        // Position 0 is the middle of the row. The spacing must disappear together with the label,
        // since 20 units of it to the left of the picture would move the picture by 10.
        Assert.Equal(0, MathF.Round(picture.Position.X));
        AssertNameAndPictureFitInRow(label, picture);
    }

    private const float RowWidth = 300;

    private (Label Label, Node Picture) PlaceNameAndPictureInRow(string name)
    {
        var row = new Node("Row") { Size = new(RowWidth, 100) };
        var label = new Node("Name", row).AddComponent<Label>(component => (component.FitWidth, component.Text) = (true, name));
        var picture = new Node("Picture", row) { Size = new(100) };
        row.AddComponent<Layout>(component => (component.ShrinkingLabel, component.Spacing) = (label, new(Spacing)));
        // PlaceChildren is not called here, so the label and the layout need frames to update
        // before their results are read.
        Engine.RunFrames(2);
        return (label, picture);
    }

    private static void AssertNameAndPictureFitInRow(Label label, Node picture)
    {
        // The spacing and the picture take 20 + 100 of the 300 units, which leaves at most 180 for
        // the name. The additional 0.5 tolerates rounding.
        Assert.InRange(label.Node.Size.X + Spacing + picture.Size.X, 0, RowWidth + 0.5f);
        // The position is that of the picture's middle. At (300 - 100) / 2 = 100, its right edge
        // is at 150, exactly on the edge of the row.
        Assert.InRange(picture.Position.X, 0, (RowWidth - picture.Size.X) / 2 + 0.5f);
    }

    [Theory]
    [InlineData(880, 240)]
    [InlineData(300, 900)]
    [InlineData(90, 60)]
    public void AShrinkingGridFitsAnyNumberOfCellsIntoItsArea(float width, float height)
    {
        for (var count = 1; count <= MaxTestedCellCount; count++)
        {
            var cells = PlaceCellsInShrinkingGrid(width, height, count);
            // The slightly larger area tolerates rounding errors of cells that touch the edge.
            var area = cells[0].Parent!.Rect.Expand(0.1f);
            foreach (var cell in cells)
            {
                // Subtracting the pivot's share of the size gives the lowest corner: a cell of 100
                // at position 0 with a pivot of 0.5 starts at -50. If this corner and the opposite
                // one are in the area, the whole cell is.
                var corner = cell.Position - cell.Size * cell.Pivot;
                Assert.True(area.Contains(corner) && area.Contains(corner + cell.Size), $"{count}: {corner} {cell.Size}");
                Assert.InRange(cell.Size.X, 1, CellSize);
            }
        }
    }

    [Theory]
    // In full size, five cells and the spacing between them are 830 wide.
    [InlineData(880, 240, 5)]
    // Two cells would be 320 wide.
    [InlineData(300, 900, 1)]
    public void CellsThatFitBesideEachOtherInFullSizeDoNotShrink(float width, float height, int maxCellsInOneLine)
    {
        for (var count = 1; count <= maxCellsInOneLine; count++)
        {
            var cells = PlaceCellsInShrinkingGrid(width, height, count);
            // A second line would mean that the grid wrapped its cells although they had enough
            // room beside each other.
            Assert.Single(CountCellsInEachLine(cells));
            Assert.Equal(CellSize, cells[0].Size.X);
        }
    }

    [Theory]
    [InlineData(880, 240)]
    [InlineData(300, 900)]
    [InlineData(90, 60)]
    public void TheLinesOfAShrinkingGridHaveSimilarNumbersOfCells(float width, float height)
    {
        for (var count = 1; count <= MaxTestedCellCount; count++)
        {
            var cellsInLines = CountCellsInEachLine(PlaceCellsInShrinkingGrid(width, height, count));
            // If the last line had more gaps, all cells would fit into a grid with one column less.
            var maxGapsInLastLine = cellsInLines.Count - 1;
            // Nine cells in lines of 4, 4 and 1 would have 3 gaps, but only 2 are allowed with
            // three lines, because three columns would hold the same cells in as many lines.
            Assert.InRange(cellsInLines.Max() - cellsInLines.Min(), 0, maxGapsInLastLine);
        }
    }

    private const int MaxTestedCellCount = 12;

    private static List<Node> PlaceCellsInShrinkingGrid(float width, float height, int count)
    {
        var grid = new Node("Grid") { Size = new(width, height) };
        var layout = grid.AddComponent<Layout>();
        (layout.Kind, layout.Cell, layout.Spacing, layout.ShrinksToFit) = (LayoutKind.Grid, new(CellSize), new(Spacing), true);
        // ToList creates the nodes immediately. Without it, the grid would still have no children
        // when PlaceChildren runs.
        var cells = Enumerable.Range(0, count).Select(_ => new Node("Cell", grid)).ToList();
        layout.PlaceChildren();
        return cells;
    }

    /// <summary>
    /// Cells belong to the same line if their heights are equal after rounding, so tiny differences
    /// do not split a line.
    /// </summary>
    private static List<int> CountCellsInEachLine(List<Node> cells) =>
        [.. cells.GroupBy(cell => MathF.Round(cell.Position.Y)).Select(line => line.Count())];
}
