/*
 * Renders a contact sheet of pictures without opening a window. Each pattern is resolved to sprite
 * names from the project's art folder and the packs, the names are cut into rows, and the rows
 * become a tree of nodes that is captured as one PNG. One cell is one world unit, so grid
 * positions, the captured area and the pixel size all follow from the row and column counts.
 */
namespace Workbench;

internal static class ArtContactSheet
{
    /// <summary>
    /// Fractions of a cell: the background leaves a thin gap between neighbours, and the picture
    /// leaves a margin of background around it.
    /// </summary>
    private const float CellBackgroundSize = 0.985f,
        PictureSize = 0.885f;

    private const int MaxPicturesInRow = 12;

    [Command(
        "sheet PATTERN... [-o FILE] [--cell 150]",
        "Draws pictures on board cells, one row for each pattern. Example: ./dev sheet 'items/11_*' 'items/12_*'",
        "PATTERN  A path in the folder \"art\" without extension; * stands for any text",
        "-o FILE  The picture to write; otherwise shots/sheet.png",
        "--cell 150  The size of a cell in pixels"
    )]
    public static int Run(CommandArguments arguments)
    {
        using var game = new HeadlessGame();
        ContentPacks.ActivateLocalPackFolders(ContentPackWriter.PackFolders);
        // A pattern with 30 matches takes three rows of 12, 12 and 6; the next pattern starts a
        // new row.
        var rows = arguments.PositionalArguments.SelectMany(pattern => FindPictureNames(pattern).Chunk(MaxPicturesInRow)).ToList();
        var columns = rows.Max(row => row.Length);
        var sheet = CreatePictureGrid(rows, columns);
        var cellPixels = (int)arguments.GetOptionNumber("--cell", 150);
        // Rows grow downwards from y = 0, so 2 rows of 3 columns cover x from 0 to 3 and y from -2
        // to 0.
        var areaInCells = new Rect(0, -rows.Count, columns, rows.Count);
        var picture = Renderer.CaptureImage(sheet, areaInCells, columns * cellPixels, rows.Count * cellPixels);
        Console.WriteLine(HeadlessEngine.WriteFile(arguments.FindOptionValue("-o") ?? "shots/sheet.png", picture.ToPng()));
        return 0;
    }

    private static Node CreatePictureGrid(List<string[]> rows, int columns)
    {
        var sheet = new Node("Sheet");
        for (var y = 0; y < rows.Count; y++)
        {
            for (var x = 0; x < columns; x++)
            {
                var isLightCell = (x + y) % 2 == 0;
                AddPicture(sheet, isLightCell ? "cell-light" : "cell-dark", x, y, CellBackgroundSize);
                // Shorter rows still get their background cells, which keeps the board
                // rectangular.
                if (x < rows[y].Length)
                    AddPicture(sheet, rows[y][x], x, y, PictureSize);
            }
        }
        return sheet;
    }

    private static List<string> FindPictureNames(string pattern)
    {
        // Folders without the pattern's subfolder are dropped first, because Directory.GetFiles
        // throws on a missing directory. Sorting by length before text puts "items/11_2" ahead of
        // "items/11_10".
        var names = ContentPackWriter
            .PackFolders.Select(pack => Path.Combine(pack, "art"))
            .Prepend(Assets.ArtFolder)
            .Where(folder => Directory.Exists(Path.Combine(folder, Path.GetDirectoryName(pattern)!)))
            .SelectMany(folder => Directory.GetFiles(folder, pattern + ".svg"), (folder, path) => Path.GetRelativePath(folder, path))
            .Select(path => Path.ChangeExtension(path, null).Replace('\\', '/'))
            .OrderBy(path => path.Length)
            .ThenBy(path => path, StringComparer.Ordinal)
            .ToList();
        return names.Count > 0 ? names : throw new FileNotFoundException($"There is no picture '{pattern}' in the folder art");
    }

    /// <summary>
    /// Adds half a cell to reach the centre: column 0, row 0 lies at (0.5, -0.5).
    /// </summary>
    private static void AddPicture(Node sheet, string sprite, int x, int y, float size) =>
        new Node(sprite, sheet)
        {
            // The size is in screen units and then scaled to world units, because the borders of sliced sprites are in screen units.
            Size = new Vector2(size * Screen.ScreenUnitsPerWorldUnit),
            Scale = VisualEffects.ScreenToWorldScale,
            Position = new Vector2(x + 0.5f, -y - 0.5f),
        }
            .AddComponent<Picture>()
            .Sprite = Sprite.Get(sprite);
}
