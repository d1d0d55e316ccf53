/*
 * Puts a character's skins and pose on a figure as a still picture, renders such stills to
 * portrait sprites, and fills a room figure with a character's room. GetPortrait gives
 * FigureSnapshots a key and RenderPortrait as the way to make the picture. The key holds
 * everything that changes the picture: skins, pose clip, crop and size.
 */
namespace RibbonRoom;

/// <summary>Draws characters and their rooms.</summary>
public static class CharacterDrawing
{
    private static readonly Rect PortraitAreaInFigure = new(140, 30, 320, 320);

    public static void ShowOnFigure(this CharacterAppearance appearance, Figure figure)
    {
        // The data comes first, as the skins and the clip are names within it.
        figure.Data = FigureData.Get(CharacterAppearance.CharacterFigureName);
        figure.SetSkins(appearance.Skins);
        // Without a blend time of 0, the freeze below could hold the figure halfway into its pose.
        figure.PlayClip(appearance.PoseClipName).PoseBlendSeconds = 0;
        figure.IsFrozen = true;
    }

    /// <summary>Returns the character's head and shoulders on a transparent background.</summary>
    public static Sprite GetPortrait(this CharacterAppearance appearance, int pixelsPerSide) =>
        FigureSnapshots.GetOrTake(
            FigureData.Get(CharacterAppearance.CharacterFigureName),
            $"{string.Join(' ', appearance.Skins)} {appearance.PoseClipName} {PortraitAreaInFigure} {pixelsPerSide}",
            () => RenderPortrait(appearance, pixelsPerSide)
        );

    private static Sprite RenderPortrait(CharacterAppearance appearance, int pixelsPerSide)
    {
        // A square node, as the whole of its Rect is captured into a square image.
        var figureNode = new Node("Sitter") { Size = Vector2.One };
        var figure = figureNode.AddComponent<Figure>();
        figure.Crop = PortraitAreaInFigure;
        appearance.ShowOnFigure(figure);
        var portrait = Renderer.CaptureImage(figureNode, figureNode.Rect, pixelsPerSide, pixelsPerSide);
        figureNode.Destroy();
        return portrait;
    }

    public static void ShowRoom(this CharacterVisuals character, Figure room)
    {
        // A room that is already shown is left alone, so its idle clip doesn't start over.
        if (!character.HasRoom || room.Data?.Name == character.RoomFigureName)
            return;
        room.Data = FigureData.Get(character.RoomFigureName!);
        room.PlayClip("idle", loop: true);
    }
}
