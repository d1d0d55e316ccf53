namespace Groundwork;

/// <summary>The tags that labels read. Each function changes the text it is given, and answers it as well.</summary>
public static class TextUtils
{
    public static string WrapInTag(ref string src, string tag) => src = $"<{tag}>{src}</{tag}>";

    public static string WrapInSizeTag(ref string src, float percentage) => WrapInTag(ref src, $"size={percentage}%");

    public static string WrapInColorTag(ref string src, Color color) => src = $"<color={color.ToHex()[..7]}>{src}</color>";
}
