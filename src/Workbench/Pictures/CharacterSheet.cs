namespace Workbench;

/// <summary>Makeover characters side by side: as they arrive, and finished with their first, second and third options.</summary>
internal static class CharacterSheet
{
    private const int Width = 250,
        Height = 660;

    [Command("looks LEVEL... [-o FILE]", "Makeover characters as they arrive and with each of their three options.")]
    public static int Run(Arguments arguments)
    {
        using var bench = new HeadlessEngine();
        var data = Wardrobe.Load().Expand(MetaTaskPlan.Load());
        var pictures = arguments.Plain.Select(int.Parse).SelectMany(level => PicturesOf(data, level)).ToList();
        var (columns, rows) = (Math.Min(pictures.Count, 8), (pictures.Count + 7) / 8);
        var sheet = new Node("Looks") { Size = new(columns * Width, rows * Height), Scale = Effects.WorldScale };
        var paper = sheet.Add<Picture>();
        (paper.Solid, paper.Color) = (true, Color.Parse("#FCDCC6"));
        foreach (var (index, picture) in pictures.Index())
        {
            var place = new Vector2((index % 8 + 0.5f) * Width, -(index / 8 + 0.5f) * Height) + sheet.Size * new Vector2(-0.5f, 0.5f);
            picture.ShowOn(new Node("Look", sheet) { Size = new(Width, Height), Position = place }.Add<Figure>());
        }

        var world = new Rect(-sheet.Size / 2 * sheet.Scale, sheet.Size * sheet.Scale);
        File.WriteAllBytes(arguments.Text("-o") ?? "looks.png", Renderer.Capture(sheet, world, columns * Width, rows * Height).ToPng());
        return 0;
    }

    private static IEnumerable<CharacterPicture> PicturesOf(MetaData data, int level)
    {
        var character = data.GetCharacterData(level) ?? throw new PlayException($"There is no character of level {level}");
        var tasks = data.MetaTaskItemList.FindAll(task => task.Level == level);
        yield return character.GetPicture(Outfit.Untouched, Postures.Unhappy);
        for (var option = 0; option < 3; option++)
            yield return character.GetPicture(Outfit.After(tasks, option), Postures.Happy);
    }
}
