namespace RibbonRoom;

/// <summary>A still picture of a character, made of her skins and the first frame of a clip.</summary>
public sealed record CharacterAppearance(IReadOnlyList<string> Skins, string PoseClipName)
{
    public const string CharacterFigureName = "makeover";
}
