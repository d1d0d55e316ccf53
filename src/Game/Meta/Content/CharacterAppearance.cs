namespace RibbonRoom;

/// <summary>A still picture of a character, made of her skins and the first frame of a clip.</summary>
public sealed record CharacterAppearance(IReadOnlyList<string> Skins, string PoseClipName)
{
    public const string CharacterFigureName = "makeover";

    private static readonly Rect PortraitAreaInFigure = new(140, 30, 320, 320);

    public void ShowOnFigure(Figure figure)
    {
        figure.Data = FigureData.Get(CharacterFigureName);
        figure.SetSkins(Skins);
        figure.PlayClip(PoseClipName).PoseBlendSeconds = 0;
        figure.IsFrozen = true;
    }

    /// <summary>Returns the character's head and shoulders on a transparent background.</summary>
    public Sprite GetPortrait(int pixelsPerSide) =>
        Sprite.GetFigureSnapshot(
            FigureData.Get(CharacterFigureName),
            $"{string.Join(' ', Skins)} {PoseClipName} {PortraitAreaInFigure} {pixelsPerSide}",
            () => RenderPortrait(pixelsPerSide)
        );

    private Sprite RenderPortrait(int pixelsPerSide)
    {
        var figureNode = new Node("Sitter") { Size = Vector2.One };
        var figure = figureNode.AddComponent<Figure>();
        figure.Crop = PortraitAreaInFigure;
        ShowOnFigure(figure);
        var portrait = Renderer.CaptureImage(figureNode, figureNode.Rect, pixelsPerSide, pixelsPerSide);
        figureNode.Destroy();
        return portrait;
    }
}
