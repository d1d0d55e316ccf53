namespace Groundwork;

/// <summary>Adds formatting tags for labels. Each method changes the passed text and also returns it.</summary>
public static class TextTagFormatter
{
    public static string WrapInTag(ref string src, string tag) => src = $"<{tag}>{src}</{tag}>";

    public static string WrapInSizeTag(ref string src, float percentage) => WrapInTag(ref src, $"size={percentage}%");

    public static string WrapInColorTag(ref string src, Color color) => src = $"<color={color.ToHex()[..7]}>{src}</color>";
}
