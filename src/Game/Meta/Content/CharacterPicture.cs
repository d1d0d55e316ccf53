namespace RibbonRoom;

/// <summary>A still of a character: her skins, and the first frame of a clip.</summary>
public sealed record CharacterPicture(IReadOnlyList<string> Skins, string Clip)
{
    public const string FigureName = "makeover";

    private static readonly Rect Portrait = new(140, 30, 320, 320);

    public void ShowOn(Figure figure)
    {
        figure.Data = FigureData.Get(FigureName);
        figure.SetSkins(Skins);
        figure.Play(Clip).MixDuration = 0;
        figure.Frozen = true;
    }

    /// <summary>Head and shoulders, on no background.</summary>
    public Sprite Photograph(int pixels) =>
        Sprite.Photograph(FigureData.Get(FigureName), $"{string.Join(' ', Skins)} {Clip} {Portrait} {pixels}", () => Take(pixels));

    private Sprite Take(int pixels)
    {
        var sitter = new Node("Sitter") { Size = Vector2.One };
        var figure = sitter.Add<Figure>();
        figure.Crop = Portrait;
        ShowOn(figure);
        var photo = Renderer.Capture(sitter, sitter.Rect, pixels, pixels);
        sitter.Destroy();
        return photo;
    }
}
