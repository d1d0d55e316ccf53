/*
 * Puts each requested character on one picture in four looks, unhappy before the makeover and
 * happy with each option. Run collects the looks from GetPictures, places one figure per look on a
 * colored sheet and writes the captured sheet as PNG. Cells fill rows of eight from the top left.
 */
namespace Workbench;

/// <summary>Makeover characters side by side: as they arrive, and finished with their first, second and third options.</summary>
internal static class CharacterSheet
{
    private const int CellWidth = 250,
        CellHeight = 660;

    [Command("looks LEVEL... [-o FILE]", "Makeover characters as they arrive and with each of their three options.")]
    public static int Run(CommandArguments arguments)
    {
        using var bench = new HeadlessEngine();
        var data = MakeoverContent.Load().CreateMetaData(MetaTaskPlan.Load());
        var pictures = arguments.PositionalWords.Select(int.Parse).SelectMany(level => GetPictures(data, level)).ToList();
        // Adding 7 before the integer division rounds up: two characters give 8 pictures and one
        // row, three give 12 and two rows.
        var (columns, rows) = (Math.Min(pictures.Count, 8), (pictures.Count + 7) / 8);
        var sheet = new Node("Looks") { Size = new(columns * CellWidth, rows * CellHeight), Scale = Effects.ScreenToWorldScale };
        var paper = sheet.AddComponent<Picture>();
        (paper.Solid, paper.Color) = (true, Color.Parse("#FCDCC6"));
        foreach (var (index, picture) in pictures.Index())
        {
            // Moves the cell from the top left corner to the sheet's centered coordinates. With 12
            // pictures, index 11 is at (875, -990) + (-1000, 660) = (-125, -330).
            var place =
                new Vector2((index % 8 + 0.5f) * CellWidth, -(index / 8 + 0.5f) * CellHeight) + sheet.Size * new Vector2(-0.5f, 0.5f);
            picture.ShowOn(new Node("Look", sheet) { Size = new(CellWidth, CellHeight), Position = place }.AddComponent<Figure>());
        }

        var world = new Rect(-sheet.Size / 2 * sheet.Scale, sheet.Size * sheet.Scale);
        File.WriteAllBytes(
            arguments.GetText("-o") ?? "looks.png",
            Renderer.CaptureImage(sheet, world, columns * CellWidth, rows * CellHeight).ToPng()
        );
        return 0;
    }

    private static IEnumerable<CharacterPicture> GetPictures(MetaData data, int level)
    {
        // This is an iterator, so the exception comes when Run enumerates it, not when it is
        // called.
        var character = data.FindCharacterVisuals(level) ?? throw new PlayException($"There is no character of level {level}");
        var tasks = data.TaskVisuals.FindAll(task => task.Level == level);
        yield return character.GetPicture(Outfit.BeforeMakeover, Postures.Unhappy);
        for (var option = 0; option < 3; option++)
            yield return character.GetPicture(Outfit.CreateAfterTasks(tasks, option), Postures.Happy);
    }
}
