/*
 * Draws chosen characters into one PNG, with a cell for each appearance. Run loads the makeover
 * data, GetAppearances supplies four appearances for each number on the command line, and
 * CreateAppearanceGrid turns them into a node tree that the renderer captures. The headless game
 * exists before the data is loaded and is disposed only after the file is written.
 */
namespace Workbench;

/// <summary>Draws makeover characters side by side: before the makeover, and after it with their first, second and third options.</summary>
internal static class CharacterAppearanceContactSheet
{
    private const int CellWidth = 250,
        CellHeight = 660,
        MaxColumns = 8;

    [Command(
        "looks LEVEL... [-o FILE]",
        "Draws makeover characters as they first appear, and with each of their three options.",
        "LEVEL  The number of a character",
        "-o FILE  The picture to write; otherwise looks.png"
    )]
    public static int Run(CommandArguments arguments)
    {
        using var game = new HeadlessGame();
        var data = MakeoverDataBuilder.Load().CreateMakeoverData(MakeoverTaskPlan.Load());
        // ToList runs the lazy GetAppearances here, so an unknown number throws before anything is
        // drawn. The cells follow the order of the arguments.
        var appearances = arguments.PositionalArguments.Select(int.Parse).SelectMany(level => GetAppearances(data, level)).ToList();
        var columns = Math.Min(appearances.Count, MaxColumns);
        // Rounds up: three characters give 12 appearances, so (12 + 7) / 8 = 2 rows.
        var rows = (appearances.Count + MaxColumns - 1) / MaxColumns;
        var sheet = CreateAppearanceGrid(appearances, new Vector2(columns * CellWidth, rows * CellHeight));
        // The captured area is centered on the origin, like the sheet, and has to include its
        // scale.
        var area = new Rect(-sheet.Size / 2 * sheet.Scale, sheet.Size * sheet.Scale);
        var image = Renderer.CaptureImage(sheet, area, columns * CellWidth, rows * CellHeight);
        File.WriteAllBytes(arguments.FindOptionValue("-o") ?? "looks.png", image.ToPng());
        return 0;
    }

    private static Node CreateAppearanceGrid(List<CharacterAppearance> appearances, Vector2 size)
    {
        var sheet = new Node("Looks") { Size = size, Scale = VisualEffects.ScreenToWorldScale };
        var background = sheet.AddComponent<Picture>();
        background.Solid = true;
        background.Color = Color.Parse("#FCDCC6");
        var topLeft = sheet.Size * new Vector2(-0.5f, 0.5f);
        foreach (var (index, appearance) in appearances.Index())
        {
            // Y points up, so lower rows have a more negative y. Index 9 is column 1 in row 1,
            // which gives (375, -990) from the top left corner.
            var cellCenter = new Vector2((index % MaxColumns + 0.5f) * CellWidth, -(index / MaxColumns + 0.5f) * CellHeight);
            var cell = new Node("Look", sheet) { Size = new(CellWidth, CellHeight), Position = topLeft + cellCenter };
            appearance.ShowOnFigure(cell.AddComponent<Figure>());
        }
        return sheet;
    }

    private static IEnumerable<CharacterAppearance> GetAppearances(MakeoverData data, int characterLevel)
    {
        var character = data.FindCharacterVisuals(characterLevel)
            ?? throw new HeadlessGameException($"There is no character with the number {characterLevel}");
        // Only this character's tasks shape the outfits below.
        var tasks = data.TaskVisuals.FindAll(task => task.CharacterLevel == characterLevel);
        yield return character.GetAppearance(Outfit.BeforeMakeover, Postures.Unhappy);
        for (var option = 0; option < 3; option++)
            yield return character.GetAppearance(Outfit.CreateForCompletedTasks(tasks, option), Postures.Happy);
    }
}
