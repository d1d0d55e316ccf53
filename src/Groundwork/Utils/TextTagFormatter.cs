namespace Groundwork;

/// <summary>Adds formatting tags for labels. Each method changes the passed text and also returns it.</summary>
public static class TextTagFormatter
{
    public static string WrapTextInTag(ref string text, string tag) => text = $"<{tag}>{text}</{tag}>";

    public static string WrapInSizeTag(ref string text, float percentage) => WrapTextInTag(ref text, $"size={percentage}%");

    public static string WrapInColorTag(ref string text, Color color) => text = $"<color={color.ToHex()[..7]}>{text}</color>";
}
