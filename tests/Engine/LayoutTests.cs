/*
 * Checks what a Layout does to the nodes below it: the size an item ends with, how a label gives
 * way to a picture, and how a grid scales its cells down. Each test builds its own small tree and
 * sets up the components first. It then lets the layout run, by a direct PlaceChildren call or by
 * whole frames, and reads sizes and positions back from the nodes.
 */
namespace Tests.EngineTests;

public sealed class LayoutTests : EngineTestBase
{
    private const float ItemWidth = 10,
        ItemHeight = 20,
        CellSize = 150,
        Spacing = 20;

    /// <summary>A preferred width or height of 0 is not set.</summary>
    [Theory]
    [InlineData(30, 50, 30, 50)]
    [InlineData(30, 0, 30, ItemHeight)]
    [InlineData(0, 50, ItemWidth, 50)]
    public void ALayoutItemGetsItsPreferredWidthAndHeightWhereTheyAreSet(
        float preferredWidth,
        float preferredHeight,
        float expectedWidth,
        float expectedHeight
    )
    {
        var row = new Node("Row") { Size = new(300) };
        // The item's own size is what an unset side falls back to: a preferred (30, 0) ends as 30
        // x 20.
        var item = new Node("Item", row) { Size = new(ItemWidth, ItemHeight) };
        item.AddComponent<LayoutItem>().PreferredSize = new(preferredWidth, preferredHeight);
        row.AddComponent<Layout>().PlaceChildren();
        AssertNear(new(expectedWidth, expectedHeight), item.Size);
    }

    /// <summary>Without a name, the picture is alone in the middle.</summary>
    [Theory]
    [InlineData("", 0)]
    [InlineData("Maeve", 1)]
    [InlineData("Maeve Fitzroy", 1)]
    public void ANameShrinksToTheSpaceBesideAPicture(string name, int sideOfPicture)
    {
        var row = new Node("Row") { Size = new(300, 100) };
        var label = new Node("Name", row).AddComponent<Label>(component => (component.FitWidth, component.Text) = (true, name));
        var picture = new Node("Picture", row) { Size = new(100) };
        // The picture's 100 and the gap of 20 leave the label at most 180 of the row's 300.
        var layout = row.AddComponent<Layout>(component => (component.ShrinkingLabel, component.Spacing) = (label, new(Spacing)));
        Engine.RunFrames(2);
        Assert.Equal(sideOfPicture, MathF.Sign(MathF.Round(picture.Position.X)));
        Assert.InRange(label.Node.Size.X + Spacing + picture.Size.X, 0, 300.5f);
        Assert.InRange(picture.Position.X, 0, 100.5f);
    }

    /// <param name="maxCellsInOneLine">How many cells fit beside each other in the full size.</param>
    [Theory]
    [InlineData(880, 240, 5)]
    [InlineData(300, 900, 1)]
    [InlineData(90, 60, 0)]
    public void AShrinkingGridFitsAnyNumberOfCellsIntoItsArea(float width, float height, int maxCellsInOneLine)
    {
        // With cells of 150 and gaps of 20, five need 5 * 150 + 4 * 20 = 830 and fit into 880,
        // while six need 1000. In 300 two would need 320, and in 90 not even one fits.
        for (var count = 1; count <= 12; count++)
        {
            var grid = new Node("Grid") { Size = new(width, height) };
            var layout = grid.AddComponent<Layout>();
            (layout.Kind, layout.Cell, layout.Spacing, layout.ShrinksToFit) = (LayoutKind.Grid, new(CellSize), new(Spacing), true);
            // ToList creates the nodes here, once; a lazy query would still have made none when
            // the children are placed.
            var cells = Enumerable.Range(0, count).Select(_ => new Node("Cell", grid)).ToList();
            layout.PlaceChildren();

            var area = grid.Rect.Expand(0.1f);
            foreach (var cell in cells)
            {
                var corner = cell.Position - cell.Size * cell.Pivot;
                Assert.True(area.Contains(corner) && area.Contains(corner + cell.Size), $"{count}: {corner} {cell.Size}");
                Assert.InRange(cell.Size.X, 1, CellSize);
            }
            var lines = cells.GroupBy(cell => MathF.Round(cell.Position.Y)).Select(line => line.Count()).ToList();
            if (count <= maxCellsInOneLine)
                Assert.Equal((1, CellSize), (lines.Count, cells[0].Size.X));
            // With n lines the longest may have up to n - 1 cells more than the shortest: 7 cells
            // pass as 4 and 3, but not as 5 and 2.
            Assert.InRange(lines.Max() - lines.Min(), 0, lines.Count - 1);
        }
    }
}
